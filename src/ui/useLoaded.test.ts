/*
 * Drives `useLoaded` with loads that the test settles by hand, so answers can come late, out of
 * order or after the page has ended. Each load lands in `calls` in the order it began, and index 0
 * is the one that starts by itself at setup. Settling a call also flushes pending promises, so the
 * expectations after it see the finished state.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { shallowRef } from 'vue'
import { inSetup } from './testing'
import { useLoaded } from './useLoaded'

interface Call {
  answer: (value: string[]) => Promise<unknown>
  fail: (reason?: unknown) => Promise<unknown>
}

function page(into = shallowRef<string[] | null>(null)) {
  const calls: Call[] = []
  const load = () =>
    new Promise<string[]>((resolve, reject) => {
      calls.push({
        answer: (value) => (resolve(value), flushPromises()),
        fail: (reason) => (reject(reason), flushPromises()),
      })
    })
  const { result: list, leave } = inSetup(() => useLoaded(load, { into }))
  return { list, calls, leave }
}

const states = {
  loading: { loading: true, error: '', empty: false },
  empty: { loading: false, error: '', empty: true },
  shown: { loading: false, error: '', empty: false },
}

it('keeps what it shows when a reload fails, and says "nothing here" only when it knows', async () => {
  const { list, calls } = page()
  expect(list.state).toEqual(states.loading)
  // `errorText` finds no words in this reason, so the fallback text of `useLoaded` shows.
  await calls[0]!.fail({ _vipHandled: true })
  expect(list.state).toEqual({ loading: false, error: '请稍后重试', empty: false })

  void list.reload()
  expect(list.state).toEqual(states.loading)
  await calls[1]!.answer([])
  expect(list.state).toEqual(states.empty)

  void list.reload()
  await calls[2]!.answer(['内科'])
  void list.reload()
  await calls[3]!.fail({ friendlyMessage: '网络连接失败' })
  // The error is kept in `list.error`, but `state` leaves it out because a value is on screen.
  expect([list.value, list.error, list.state]).toEqual([['内科'], '网络连接失败', states.shown])

  void list.restart()
  expect([list.value, list.state]).toEqual([null, states.loading])
})

it('takes only the answer to its last question, and none once the page has ended', async () => {
  const { list, calls, leave } = page()
  const first = list.reload()
  const second = list.reload()
  await calls[2]!.answer(['new'])
  // The second reload voided this call, so its answer is dropped, and `first` resolves with the
  // outcome of the second.
  await calls[1]!.answer(['old'])
  expect([await first, await second, list.value, list.loading]).toEqual([true, true, ['new'], false])

  const third = list.fetch()
  const joined = list.fetch()
  // The initial load, two reloads and one fetch make four; the second `fetch` joined the load
  // under way.
  expect(calls).toHaveLength(4)
  leave()
  await calls[3]!.answer(['late'])
  expect([await third, await joined, list.value]).toEqual([false, false, ['new']])
})

it('tries again when the network returns', async () => {
  const { list, calls, leave } = page()
  window.dispatchEvent(new Event('online'))
  // A load is still running and nothing has failed yet, so the event starts no other.
  expect(calls).toHaveLength(1)
  await calls[0]!.fail()
  window.dispatchEvent(new Event('online'))
  await calls[1]!.answer(['内科'])
  expect(list.value).toEqual(['内科'])
  // The last load left no error, so there is nothing to retry.
  window.dispatchEvent(new Event('online'))
  leave()
  window.dispatchEvent(new Event('online'))
  expect(calls).toHaveLength(2)
})
