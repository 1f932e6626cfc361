/*
 * Checks that `useSubmitLock` sends once per key, returns the reply and reports failures in the
 * right place. The toast is replaced by a mock, so its calls show what the user would have been
 * told.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { inSetup } from './testing'
import { showToast } from './toast'
import { useSubmitLock } from './useSubmitLock'

// Vitest hoists this above the imports, so `useSubmitLock` receives the mock as well.
vi.mock('./toast', () => ({ showToast: vi.fn() }))
// `void` matters: Vitest would take a function returned from the hook, here the mock itself, as a
// cleanup to call after the test.
beforeEach(() => void vi.mocked(showToast).mockReset())

it('sends once however often it is tapped, and gives the reply', async () => {
  const { result: lock } = inSetup(useSubmitLock)
  const call = vi.fn(async () => ({ success: true, id: 7 }))
  // The first call takes the key synchronously, so the second, in the same tick, already finds it
  // and gives undefined.
  const taps = [lock.send('pay', call, '支付失败'), lock.send('pay', call, '支付失败')]
  expect(lock.busy('pay')).toBe(true)
  expect(await Promise.all(taps)).toEqual([{ success: true, id: 7 }, undefined])
  expect([call.mock.calls.length, lock.busy('pay')]).toEqual([1, false])
  // A reply of undefined becomes true, so that it can be told from a failure.
  expect(await lock.send('read', async () => {}, '失败')).toBe(true)
})

// The text comes from the reply or the error where it has one; a bare refusal falls back to the
// text given to `send`.
it.each<[string, () => Promise<unknown>, string]>([
  ['a refusal with a reason', async () => ({ success: false, message: '已经取消过了' }), '已经取消过了'],
  ['a refusal without one', async () => ({ success: false }), '取消失败'],
  ['a failed call', () => Promise.reject({ response: { data: { detail: '订单已发货' } } }), '订单已发货'],
  ['a refusal that the client has explained', () => Promise.reject({ _quotaHandled: true }), ''],
])('says why not after %s', async (_, call, text) => {
  const { result: lock } = inSetup(useSubmitLock)
  expect(await lock.send('cancel', call, '取消失败')).toBeUndefined()
  expect(vi.mocked(showToast).mock.calls).toEqual([[text, 'error']])
})

it('keeps silent once the page has ended', async () => {
  const { result: lock, leave } = inSetup(useSubmitLock)
  const results = [
    lock.send('a', async () => ({ success: true }), '失败'),
    lock.send('b', () => Promise.reject(new Error('x')), '失败'),
  ]
  // Both calls are already on their way: the reply of `a` is withheld because its run is void, and
  // the error of `b` finds no page shown to put a toast on.
  leave()
  expect(await Promise.all(results)).toEqual([undefined, undefined])
  await flushPromises()
  expect(showToast).not.toHaveBeenCalled()
})

it('tells the page instead when it has a place for what went wrong', async () => {
  const onFailed = vi.fn()
  const { result: lock } = inSetup(() => useSubmitLock({ onFailed }))
  await lock.send('save', async () => ({ success: false, message: '已被使用' }), '失败')
  // `onFailed` gets the same text that the toast would have shown, and takes its place.
  expect(onFailed.mock.calls).toEqual([['已被使用']])
  expect(showToast).not.toHaveBeenCalled()
})
