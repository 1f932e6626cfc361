/*
 * Plays through autosaving with a fake clock and a save whose promises the test settles by hand.
 * draft() gives a form, the list of saves that have gone out and a way to leave the page. Changing
 * the form starts the wait, and answering or failing a call decides what the queue does next, seen
 * in `dirty` and in whether a reload is held.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { inSetup } from './testing'
import { useAutosave } from './useAutosave'
import { reloadHeld } from './useReloadHold'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function draft() {
  const form = reactive({ text: '' })
  const calls: { text: string; answer: () => Promise<unknown>; fail: () => Promise<unknown> }[] = []
  const save = ({ text }: { text: string }) =>
    new Promise<void>((resolve, reject) => {
      calls.push({
        text,
        // Flushing after settling lets the queue react, so the next save is already in `calls`
        // when this resolves.
        answer: () => (resolve(), flushPromises()),
        fail: () => (reject(new Error('offline')), flushPromises()),
      })
    })
  // The spread copies the form, so a save keeps the text of the moment it was queued.
  const { result: autosave, leave } = inSetup(() => useAutosave(() => ({ ...form }), save, 1000))
  return { form, calls, autosave, leave }
}

it('saves after a pause, one save after another, and stays dirty until the last change has arrived', async () => {
  const { form, calls, autosave, leave } = draft()
  form.text = '主诉'
  await vi.advanceTimersByTimeAsync(900)
  // This change at 900 ms starts the wait again, so the save is due at 1900 and not at 1000.
  form.text = '主诉：腹痛'
  await vi.advanceTimersByTimeAsync(999)
  expect(calls).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(1)
  expect(calls.map(({ text }) => text)).toEqual(['主诉：腹痛'])

  form.text = '主诉：腹痛 6 小时'
  await vi.advanceTimersByTimeAsync(1000)
  // The second save is due but queued behind the unanswered first one.
  expect(calls).toHaveLength(1)
  await calls[0]!.answer()
  // The first answer settles changes 1 and 2, while the third is still on its way.
  expect(autosave.dirty.value).toBe(true)
  expect(calls[1]!.text).toBe('主诉：腹痛 6 小时')
  await calls[1]!.answer()
  expect([autosave.dirty.value, reloadHeld()]).toEqual([false, false])
  leave()
})

it('tries a failed save again, also after the page was left, and holds the reload until then', async () => {
  const { form, calls, leave } = draft()
  form.text = '既往史'
  leave()
  await flushPromises()
  await calls[0]!.fail()
  expect(reloadHeld()).toBe(true)
  // One failure doubles the wait: 1000 * 2 = 2000 ms until the next try.
  await vi.advanceTimersByTimeAsync(2000)
  expect(calls[1]!.text).toBe('既往史')
  await calls[1]!.answer()
  expect(reloadHeld()).toBe(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(calls).toHaveLength(2)
})

it('takes what a page has loaded for saved', async () => {
  const { form, calls, autosave, leave } = draft()
  form.text = '服务器上的草稿'
  // Cancelling counts the change as settled, so neither flush() nor leaving has anything to send.
  autosave.cancel()
  expect(await autosave.flush()).toBe(true)
  leave()
  await vi.advanceTimersByTimeAsync(5000)
  expect(calls).toHaveLength(0)
})
