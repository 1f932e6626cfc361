/*
 * Checks `usePagedList` with pages of two rows whose replies the test gives by hand and in any
 * order. `calls` records each request with the page it asked for, and index 0 is the first page,
 * which loads by itself at setup. The tests follow the rows, the flags and `state` through
 * merging, overtaken calls, failures and the different ways a reply can tell whether more follows.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { inSetup } from './testing'
import { usePagedList } from './usePagedList'

interface Row {
  id: number
  text?: string
}

const rows = (...ids: number[]) => ids.map((id) => ({ id }))

/** A list whose calls are answered one by one, in any order. */
function listWithCalls() {
  const calls: {
    page: number
    answer: (reply: unknown) => Promise<unknown>
    fail: () => Promise<unknown>
  }[] = []
  const { result: list, leave } = inSetup(() =>
    usePagedList<Row>({
      size: 2,
      load: (page) =>
        new Promise((resolve, reject) => {
          // Settles the promise before flushing, so whoever awaits `answer` or `fail` continues
          // after the list has taken it in.
          const settle = (action: () => void) => {
            action()
            return flushPromises()
          }
          calls.push({
            page,
            answer: (reply) => settle(() => resolve(reply)),
            fail: () => settle(() => reject({ friendlyMessage: '网络连接失败' })),
          })
        }),
    }),
  )
  const ids = () => list.items.map(({ id }) => id)
  return { list, ids, calls, leave }
}

it('counts a page only when it has arrived and merges what comes twice', async () => {
  const { list, ids, calls } = listWithCalls()
  expect(list.state).toEqual({ loading: true, error: '', empty: false })
  await calls[0]!.answer({ items: rows(5, 4), total: 5 })

  void list.next()
  // `loadingMore` is already set by the call before, so this one returns without a request.
  void list.next()
  expect(calls).toHaveLength(2)
  await calls[1]!.fail()
  expect([ids(), list.failed, list.more, list.loadingMore]).toEqual([[5, 4], true, true, false])

  void list.next()
  // The failed call did not raise the count of arrived pages, so page 2 is asked for again.
  expect(calls[2]!.page).toBe(2)
  // a new row on the server has pushed 4 onto the second page
  await calls[2]!.answer({ items: [{ id: 4, text: 'newer' }, { id: 3 }], total: 5 })
  // Row 4 keeps the place it had and takes the newer content, while 3 is appended; three rows of a
  // total of five leave `more` true.
  expect(ids()).toEqual([5, 4, 3])
  expect(list.items[1]!.text).toBe('newer')
  expect([list.failed, list.more]).toEqual([false, true])
})

it('drops what older calls still bring after a reload, and everything once the page has ended', async () => {
  const { list, ids, calls, leave } = listWithCalls()
  await calls[0]!.answer({ items: rows(1, 2), has_more: true })
  void list.next()
  void list.reload()
  void list.reload()
  // Of the three calls still open, only this last reload counts. The other reload and the second
  // page were voided when it began, so their rows are dropped and they don't touch the loading
  // flags.
  await calls[3]!.answer({ items: rows(9, 8), has_more: true })
  await calls[2]!.answer({ items: rows(7, 6), has_more: true })
  await calls[1]!.answer({ items: rows(3, 4), has_more: true })
  expect([ids(), list.loading, list.loadingMore]).toEqual([[9, 8], false, false])

  void list.reload()
  leave()
  await calls[4]!.answer({ items: rows(1) })
  expect(ids()).toEqual([9, 8])
})

it('says "nothing here" only when it knows, and keeps what it has when a reload fails', async () => {
  const { list, ids, calls } = listWithCalls()
  await calls[0]!.fail()
  expect(list.state).toEqual({ loading: false, error: '网络连接失败', empty: false })

  void list.reload()
  expect(list.state).toEqual({ loading: true, error: '', empty: false })
  // This promise resolves, yet a reply with `success: false` is treated like a failed call and its
  // message becomes the error.
  await calls[1]!.answer({ success: false, message: '服务维护中' })
  expect(list.state).toEqual({ loading: false, error: '服务维护中', empty: false })

  void list.reload()
  await calls[2]!.answer({ items: [] })
  expect(list.state).toEqual({ loading: false, error: '', empty: true })

  void list.reload()
  await calls[3]!.answer({ items: rows(1) })
  void list.reload()
  await calls[4]!.fail()
  // `failed` stays false because a first page that fails over existing rows sets no error.
  expect([ids(), list.failed, list.state]).toEqual([[1], false, { loading: false, error: '', empty: false }])

  void list.restart()
  // `restart` empties the list at once, before any answer, unlike `reload`.
  expect([ids(), list.state.loading]).toEqual([[], true])
})

// Each first page is judged by the strongest hint it carries: a flag, then `total_pages`, then
// `total`, and last whether the page is full. Two rows with a total of 2 would mean the end, but
// `has_more: true` beside them wins; a bare page of one row is short of the size 2, so nothing
// follows.
it.each([
  ['a full bare page', rows(1, 2), true],
  ['a short bare page', rows(1), false],
  ['rows below the total', { success: true, data: rows(1, 2), total: 3 }, true],
  ['all rows of the total', { items: rows(1, 2), total: 2 }, false],
  ['a total beside the rows', { data: { items: rows(1, 2), total: 2 } }, false],
  ['the last page', { items: rows(1, 2), total_pages: 1 }, false],
  ['a flag against the total', { items: rows(1, 2), total: 2, has_more: true }, true],
  ['a flag in the older spelling', { data: rows(1, 2), hasMore: false }, false],
])('knows from %s whether more follows', async (_, reply, more) => {
  const { list, ids, calls } = listWithCalls()
  await calls[0]!.answer(reply)
  expect([ids()[0], list.more]).toEqual([1, more])
})
