/*
 * Posts usage events, stamped with the current time unless the caller gives one.
 */
import { noSessionPrompt, post } from './call'

export interface TrackEvent {
  event?: string
  ts?: number
  extra?: object
}

export const trackAPI = {
  track: ({ event, ts = Date.now(), extra = {} }: TrackEvent = {}) =>
    post('/track', { event, ts, extra }, noSessionPrompt),
}
