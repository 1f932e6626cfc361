/*
 * Deletes one account and checks what is left: the person, their consultations and their session
 * are gone, while everybody else's consultations stay as they were.
 */
import { expect, it } from 'vitest'
import { people } from '../core'
import { consultations } from '../model/consultations'
import { backend } from '../testing'

const { call, send, signIn } = backend()

it('deletes an account with all that it held, and nobody else’s', async () => {
  await signIn('13800000002')
  expect((await send('/user/delete-account/u1001', undefined, 'DELETE')).status).toBe(403)
  await signIn('13800000001')
  // Taken before the deletion, to compare with afterwards.
  const others = consultations.all().filter((one) => one.doctor_id !== 'u1001')
  expect(await call('/user/delete-account/u1001', undefined, 'DELETE')).toEqual({ success: true })
  expect(people.get('u1001')).toBeUndefined()
  expect(consultations.all()).toEqual(others)
  // The old session no longer counts, hence 401 and not 403.
  expect((await send('/feedback/list/u1001')).status).toBe(401)
  expect((await send('/__control/session', { phone: '13800000001' })).status).not.toBe(200)
})
