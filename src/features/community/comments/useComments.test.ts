/*
 * Tries useComments against a small server in memory. Listing, creating and deleting work on the
 * shared server array, which is filled with c1 to c7 before each test; likes and replies get their
 * answers from the tests that need them. The helper open loads the first page of three, and the
 * tests then mix paging with changes.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { CommunityComment } from '@/api/community'
import { inSetup } from '@/ui/testing'
import { useComments } from './useComments'

let server: CommunityComment[] = []
/**
 * Hoisted because vi.mock is lifted above the imports and useComments picks up the list and create
 * functions while it loads.
 */
const api = vi.hoisted(() => ({
  list: vi.fn(),
  create: vi.fn(),
  like: vi.fn(),
  remove: vi.fn(),
  replies: vi.fn(),
}))
vi.mock('@/api/community', () => ({
  communityAPI: {
    listPostComments: api.list,
    createPostComment: api.create,
    likeComment: api.like,
    deleteComment: api.remove,
    listCommentReplies: api.replies,
  },
}))

const comment = (id: string, more = {}): CommunityComment => ({ id, content: id, created_at: '', ...more })

beforeEach(() => {
  vi.resetAllMocks()
  server = Array.from({ length: 7 }, (_, index) => comment(`c${index + 1}`))
  api.list.mockImplementation(async (_: string, { page = 1, page_size = 0 }) => {
    const rows = server.slice((page - 1) * page_size, page * page_size)
    // Cloned, so that what the list changes in its rows doesn't reach the server's own.
    return { items: structuredClone(rows), total: server.length, has_more: page * page_size < server.length }
  })
  api.create.mockImplementation(async (_: string, { content = '' }) => {
    server.unshift(comment(content))
    return { success: true, comment: comment(content) }
  })
  api.remove.mockImplementation(async (id: string) => {
    server = server.filter((one) => one.id !== id)
    return { success: true }
  })
})

async function open() {
  const comments = inSetup(() =>
    useComments(
      () => ({ type: 'post', id: 'p1' }),
      () => 3,
    ),
  ).result
  await comments.restart()
  return { ...comments, ids: () => comments.list.items.map(({ id }) => id).join(' ') }
}

it('neither repeats nor skips a comment after own ones and deletions', async () => {
  const { list, write, remove, ids } = await open()
  await write('new')
  expect([ids(), list.total]).toEqual(['new c1 c2 c3', 8])
  // Four are held, so load asks for page floor(4 / 3) + 1 = 2. The server has shifted by one and
  // sends c3 c4 c5, of which c3 is held already.
  await list.next()
  expect(ids()).toBe('new c1 c2 c3 c4 c5')
  await remove(list.items[2]!)
  await remove(list.items[0]!)
  await list.next()
  expect([ids(), list.total, list.more]).toEqual(['c1 c3 c4 c5 c6 c7', 6, false])
})

it('goes past pages that hold nothing new', async () => {
  const { list, remove, ids } = await open()
  await remove(list.items[0]!)
  server.unshift(comment('else1'), comment('else2'), comment('else3'))
  // Only c2 and c3 are held, so this asks for page 1 again, which now holds the three strangers.
  await list.next()
  await list.next()
  expect(ids()).toContain('c2 c3')
  await list.next()
  expect(ids()).toContain('c7')
})

it('lets a page arrive before it deletes, and the other way round', async () => {
  const { list, remove, ids } = await open()
  // Here remove waits for the page under way. In the next pair load waits for the deletion, then
  // counts the four still held and asks for page 2, c6 and c7.
  await Promise.all([list.next(), remove(list.items[0]!)])
  await Promise.all([remove(list.items[0]!), list.next()])
  await list.next()
  expect(ids()).toBe('c3 c4 c5 c6 c7')
})

it('sends one like at a time and takes the count of the server', async () => {
  const { list, like } = await open()
  api.like.mockResolvedValue({ success: true, liked: true, like_count: 5 })
  await Promise.all([like(list.items[0]!), like(list.items[0]!)])
  expect(api.like).toHaveBeenCalledOnce()
  // Counting locally would give 1; the 5 comes from the reply.
  expect(list.items[0]).toMatchObject({ liked: true, like_count: 5 })
})

it('keeps replies under their root, opened or not', async () => {
  const replies = ['r1', 'r2', 'r3', 'r4'].map((id) => comment(id))
  server[0] = comment('c1', { replies: replies.slice(0, 3), replies_total: 4 })
  const { list, write, remove, open: openReplies, close, repliesOf } = await open()
  const shown = () => repliesOf(list.items[0]!).map(({ id }) => id)
  await write('r5', { rootCommentId: 'c1', replyToCommentId: 'r1', name: '' })
  // The preview is full with three, so r5 only raises the counts: 4 to 5 replies, 7 to 8 in all.
  expect([shown(), list.items[0]!.replies_total, list.total]).toEqual([['r1', 'r2', 'r3'], 5, 8])
  api.replies.mockResolvedValue({ items: [...replies, comment('r5')] })
  await openReplies(list.items[0]!)
  await remove(replies[0]!, list.items[0]!)
  expect(shown()).toEqual(['r2', 'r3', 'r4', 'r5'])
  close(list.items[0]!)
  expect([shown(), list.items[0]!.replies_total, list.total]).toEqual([['r2', 'r3'], 4, 7])
  await remove(list.items[0]!)
  // The root takes its four replies along: 7 - 1 - 4 = 2.
  expect(list.total).toBe(2)
})
