/*
 * Checks that a remembered value is found again by name and is gone for the next user.
 */
import { expect, it } from 'vitest'
import { remembered } from './remembered'
import { store } from '.'

it('belongs to one user', () => {
  store.setUser({ id: 'u1', name: '魏然' })
  remembered('coupons').value = [1]
  expect(remembered('coupons').value).toEqual([1])
  store.logout()
  store.setUser({ id: 'u2', name: '林晓' })
  expect(remembered('coupons').value).toBeNull()
})
