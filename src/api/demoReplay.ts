import { noVipPrompt, post, type Id } from './call'

export const demoReplayAPI = {
  prepare: (consultation_id: Id) =>
    post('/consultation/demo-replay/prepare', { consultation_id }, noVipPrompt),
  existing: (consultation_id: Id) => post('/consultation/demo-replay/existing', { consultation_id }),
  regenerate: (consultation_id: Id) =>
    post('/consultation/demo-replay/regenerate', { consultation_id }, noVipPrompt),
}
