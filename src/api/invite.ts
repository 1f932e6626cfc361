/*
 * Reads the user's invite data, binds an invite code and asks for a suggestion.
 */
import { get, post } from './call'

export const inviteAPI = {
  me: () => get('/invite/me'),
  bind: (code: string, channel?: string) => post('/invite/bind', { code, channel }),
  suggest: (clipboard = '') => post('/invite/suggest', { clipboard }),
}
