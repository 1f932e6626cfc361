import { store } from '.'

/** Remembers who is here now; the returned test says whether it is still the same user. */
export function userTicket() {
  const id = store.userId
  return () => store.userId === id
}
