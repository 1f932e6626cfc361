/*
 * Fetches a replay in which the AI plays the trainee's role in a consultation, with its messages,
 * closing notes and analysis.
 */
import { noVipPrompt, post, type Id } from './call'

export interface DemoReplayMessage {
  /** The AI in the trainee's role, or whoever sits opposite. */
  role: 'student' | 'counterpart'
  content: string
  /** Taken over from the trainee's own talk. */
  seeded?: boolean
  coach_note?: string
}

export interface DemoReplayRecord {
  /**
   * While this is "running" the messages and the analysis may still be incomplete or absent.
   */
  status: 'running' | 'done'
  messages?: DemoReplayMessage[]
  closing_notes?: string[]
  analysis?: { strengths?: string[]; gaps?: string[] }
  rounds_basis?: { base?: number; difficulty?: string; factor?: number }
  target_rounds?: number
  scenario_name?: string
  student_role?: string
  counterpart_role?: string
}

export interface DemoReplayReply {
  replay?: DemoReplayRecord | null
}

export const demoReplayAPI = {
  // May answer with a null `replay`, so check it before reading the status.
  prepare: (consultation_id: Id) =>
    post<DemoReplayReply>('/consultation/demo-replay/prepare', { consultation_id }, noVipPrompt),
  existing: (consultation_id: Id) => post('/consultation/demo-replay/existing', { consultation_id }),
  regenerate: (consultation_id: Id) =>
    post<DemoReplayReply>('/consultation/demo-replay/regenerate', { consultation_id }, noVipPrompt),
}
