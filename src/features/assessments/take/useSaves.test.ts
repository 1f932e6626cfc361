/*
 * Lives through two pages of one assessment under a fake clock, with a connection that can be
 * switched on, and records which answers get through.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { useSaves, type Unsaved } from './useSaves'

it('leaves what a page couldn’t send to the next page, so that it never arrives after newer answers', async () => {
  vi.useFakeTimers()
  const arrived: unknown[] = []
  let kept: Unsaved[] = []
  let online = false
  const open = () => {
    const scope = effectScope()
    const saves = scope.run(() =>
      useSaves({
        assessmentId: 'T',
        send: ({ data }) => (online ? Promise.resolve(arrived.push(data.text)) : Promise.reject(new Error())),
        keep: (unsaved) => (kept = unsaved),
      }),
    )!
    return { scope, saves }
  }
  const answer = (text: string): Unsaved => ({ key: 's1', data: { type: 'exam', completed: false, text } })

  const first = open()
  first.saves.note(answer('old'))
  await vi.advanceTimersByTimeAsync(2000)
  first.scope.stop()
  await vi.advanceTimersByTimeAsync(5000)

  online = true
  const second = open()
  // Opening the second page runs the hand-over of the first at once, which passes the unsent
  // answer to keep.
  expect(kept).toEqual([answer('old')])
  second.saves.note(answer('new'))
  // Long enough for a late try of the first page to show up in arrived.
  await vi.advanceTimersByTimeAsync(120_000)
  expect(arrived).toEqual(['new'])
  second.scope.stop()
  vi.useRealTimers()
})
