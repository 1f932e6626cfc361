/*
 * Fetches the home popups and reports a user's action on one.
 */
import { at, get, post, type Id } from './call'

export const homePopupAPI = {
  list: () => get('/home-popups'),
  event: (id: Id, action: string) => post(at`/home-popups/${id}/event`, { action }),
}
