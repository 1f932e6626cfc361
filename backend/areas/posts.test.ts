/*
 * Checks community posts through requests: what may be uploaded, whose name and pictures a post
 * carries, and who is notified of comments. The tests switch between two accounts by signing in
 * again, and whatever follows, including `keep`, acts for the account signed in last.
 */
import { expect, it } from 'vitest'
import type { CommunityPost, PostReply } from '@/api/community'
import { newPost } from '../seed/community/posts'
import { backend } from '../testing'

const { call, send, signIn } = backend()
/**
 * Phone numbers to sign in with, not user ids.
 */
const [LIN, STUDENT] = ['13800000001', '13800000002']

/**
 * The eight bytes with which each PNG file begins.
 */
const PNG = '\x89PNG\r\n\x1a\n'
function picture(text: string, size = 100) {
  const form = new FormData()
  // Turns each character into one byte, so \x89 stays a single byte where UTF-8 would make it two.
  // Dots fill the file up to `size`.
  const bytes = Uint8Array.from(text.padEnd(size, '.'), (letter) => letter.charCodeAt(0))
  form.append('file', new File([bytes], 'picture.png', { type: 'image/png' }))
  return form
}
const keep = async () => (await call<{ url: string }>('/community/uploads/image', picture(PNG))).url

it('takes only pictures, and serves them as nothing else', async () => {
  await signIn(LIN)
  // Name and type claim a PNG here too, so only the content can give it away.
  expect((await send('/community/uploads/image', picture('<svg onload="alert(1)">'))).status).toBe(400)
  // One byte above 5 MiB.
  expect((await send('/community/uploads/image', picture(PNG, 5 * 2 ** 20 + 1))).status).toBe(413)
  // The returned address includes /api, which `send` does without.
  const served = await send((await keep()).replace('/api', ''))
  expect(served.headers.get('content-type')).toBe('image/png')
  expect(served.headers.get('x-content-type-options')).toBe('nosniff')
})

it('publishes for whoever is calling, with pictures of their own', async () => {
  await signIn(LIN)
  const own = await keep()
  await signIn(STUDENT)
  // The author and the official mark are sent to show that the server ignores them.
  const post = { content: ' 今天的病例 ', author_id: 'u1001', is_official: true }
  // Somebody else's upload, a foreign address and a value that isn't a string must each be
  // refused.
  for (const image of [own, 'https://example.com/a.png', 7])
    expect((await send('/community/posts', { ...post, images: [image] })).status).toBe(400)
  const published = await call<PostReply>('/community/posts', { ...post, images: [await keep()] })
  expect(published.post).toMatchObject({ content: '今天的病例', is_official: false })
  expect(published.post?.author_snapshot?.name).toBe('周小禾')
  const { items } = await call<{ items: CommunityPost[] }>('/community/posts/mine')
  expect(items[0]?.id).toBe(published.post?.id)
})

it('refuses comments on a locked post, and tells who was commented on or answered', async () => {
  const posts = [newPost({ id: 'open' }), newPost({ id: 'locked', is_locked: true })]
  // Replaces the posts and empties the notifications, so that the exact counts below hold.
  await call('/__control/world', { posts, notifications: [] })
  await signIn(STUDENT)
  const write = (id: string) => send(`/community/posts/${id}/comments`, { content: '谢谢' })
  expect((await write('locked')).status).toBe(403)
  expect((await write('open')).status).toBe(200)
  await signIn(LIN)
  await write('open')
  const told = await call<{ data: { items: Array<{ extras: object }> } }>('/notification/my/list')
  // Just the student's comment on the open post: the refused one left no notice, and commenting on
  // one's own post gives none either.
  expect(told.data.items).toHaveLength(1)
  expect(told.data.items[0]?.extras).toMatchObject({ post_id: 'open' })
  const { items } = await call<{ items: Array<{ id: string }> }>('/community/posts/open/comments')
  // The second entry is the student's earlier comment, so answering it must notify the student,
  // with a path that leads to that comment.
  const answer = { content: '不客气', reply_to_comment_id: items[1]?.id }
  await call('/community/posts/open/comments', answer)
  await signIn(STUDENT)
  const answered = await call<typeof told>('/notification/my/list')
  expect(answered.data.items[0]?.extras).toMatchObject({
    tool_path: `/community/posts/open?commentId=${items[1]?.id}`,
  })
})
