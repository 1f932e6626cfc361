/*
 * Serves community discussions from one posts table: listing, reading, publishing, liking and
 * commenting. Whatever goes out as a post passes through shown, which replaces the stored like
 * data with figures for the current reader. A new post passes through draftOf, which refuses a bad
 * body before any row is added. Comments are kept apart from the posts, under BASE plus the post
 * id, so seeding, counting and the comments routes have to agree on that path.
 */
import type { Context, Hono } from 'hono'
import type { ListPage } from '@/api/call'
import type { CommunityPost, LikeReply, PostReply } from '@/api/community'
import { LONGEST_POST, LONGEST_TITLE, MAX_POST_IMAGES, POST_CATEGORIES } from '../../src/lib/posts'
import {
  commentCount,
  comments,
  isMember,
  likesOf,
  nextId,
  now,
  pageExamples,
  paged,
  people,
  refuse,
  reply,
  seedComments,
  signedIn,
  table,
  toggleLike,
  whoIsCalling,
  type Person,
} from '../core'
import { ownsPicture } from '../model/communityPictures'
import { talk } from '../seed/community/authors'
import { newPost, postTalk, seedPosts, type Post } from '../seed/community/posts'
import { postIds } from '../seed/ids'

const BASE = '/community/posts'

/** The oldest first. */
const posts = table<Post>('posts', seedPosts, { owner: (one) => one.author_id })
// The parent path must have the same form as the one shown counts by, or seeded comments would be
// missing from comment_count.
seedComments((seed) =>
  postTalk(seed).flatMap(({ id, since, said }) =>
    talk(seed, { parent: `${BASE}/${id}`, since, said, newId: () => nextId('cm') }),
  ),
)

pageExamples({ PostDetail: { id: postIds[0]! } })

const find = (c: Context) => posts.get(c.req.param('id')) ?? refuse(404, '帖子不存在或已删除')

function shown(post: Post, reader: string | undefined): CommunityPost {
  // The two like fields are taken out so that they don't reach the client; likesOf still gets the
  // whole post, because it works from the stored row.
  const { early_likes: _early, likers: _likers, ...fields } = post
  return {
    ...fields,
    ...likesOf(post, reader),
    comment_count: commentCount(`${BASE}/${fields.id}`),
  }
}

function list(c: Context, wanted: (post: Post) => boolean) {
  const reader = whoIsCalling(c).user?.id
  const found = posts
    .all()
    .filter(wanted)
    .toSorted(
      (one, other) =>
        Number(other.is_pinned) - Number(one.is_pinned) || other.created_at.localeCompare(one.created_at),
    )
  // Sorting comes before paging, so a pinned post leads the first page even when it is old. Only
  // the rows of the requested page are then turned into replies.
  const { items, ...page } = paged(c, found, 10)
  return reply<ListPage<CommunityPost>>(c, { ...page, items: items.map((one) => shown(one, reader)) })
}

const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/** What somebody wants to publish, or the reason why it can't be. */
function draftOf(body: Record<string, unknown>, author: Person): Partial<Post> {
  const [title, content, category] = [text(body.title), text(body.content), text(body.category)]
  if (!content) return refuse(400, '内容不能为空')
  if (content.length > LONGEST_POST) return refuse(400, `内容不能超过 ${LONGEST_POST} 字`)
  if (title.length > LONGEST_TITLE) return refuse(400, `标题不能超过 ${LONGEST_TITLE} 字`)
  if (category && !POST_CATEGORIES.includes(category)) return refuse(400, '没有这个分类')
  // Anything but an array counts as no pictures, so a malformed field doesn't stop the post.
  const images = Array.isArray(body.images) ? (body.images as unknown[]) : []
  if (images.length > MAX_POST_IMAGES) return refuse(400, `最多 ${MAX_POST_IMAGES} 张图片`)
  // Each picture must belong to the author; one foreign or unknown entry refuses the whole draft.
  if (!images.every((image) => ownsPicture(author.id, image))) return refuse(400, '图片已失效，请重新上传')
  // A reference needs both type and id. If either is empty, the spread below adds nothing and the
  // post has no ref fields at all.
  const [ref_type, ref_id] = [text(body.ref_type), text(body.ref_id)]
  const { title: refTitle } = (body.ref_snapshot ?? {}) as { title?: unknown }
  return {
    title: title || undefined,
    content,
    category: category || undefined,
    images: images as string[],
    ...(ref_type && ref_id && { ref_type, ref_id, ref_snapshot: { title: text(refTitle).slice(0, 100) } }),
  }
}

/** Discussions with their pictures, likes and comments. */
export default function area(api: Hono) {
  api.get(`${BASE}/list`, (c) => {
    // Any other topic_type, or none, lists official and ordinary posts together.
    const official = c.req.query('topic_type') === 'official'
    return list(c, (post) => !official || post.is_official)
  })
  api.get(`${BASE}/mine`, (c) => {
    const reader = whoIsCalling(c).user?.id
    return list(c, (post) => post.author_id === reader)
  })
  // Stays below list and mine: Hono tries routes in the order they are registered, so an earlier
  // :id would take those words for post ids.
  api.get(`${BASE}/:id`, (c) => {
    const post = posts.change(find(c).id, (one) => one.view_count++)
    return reply<PostReply>(c, { success: true, post: shown(post, whoIsCalling(c).user?.id) })
  })
  api.post(BASE, async (c) => {
    const author = signedIn(c)
    const draft = draftOf(await c.req.json<Record<string, unknown>>(), author)
    // The draft is spread first and holds only fields picked by draftOf, so a body can't choose
    // its own id, author or time.
    const post = posts.add(
      newPost({
        ...draft,
        id: nextId('post'),
        author_id: author.id,
        author_snapshot: {
          name: author.display_name || author.name,
          avatar: author.avatar,
          is_vip: isMember(author),
        },
        created_at: now(),
      }),
    )
    return reply<PostReply>(c, { success: true, post: shown(post, author.id) })
  })
  api.post(`${BASE}/:id/like`, (c) => {
    const { id } = signedIn(c)
    return reply<LikeReply>(c, toggleLike(posts, find(c).id, id))
  })
  comments(api, BASE, {
    exists: (id) => Boolean(posts.get(id)),
    // Gives the reason as text while the post is locked, and something falsy otherwise, which
    // leaves commenting open.
    closed: (id) => posts.get(id)?.is_locked && '帖子已锁定，禁止评论',
    place: (id, comment) => ({ parent_type: 'post', tool_path: `${BASE}/${id}?commentId=${comment}` }),
    owner(id) {
      const author = posts.get(id)?.author_id
      // With the post gone or its author no longer among the people, there is nobody to notify.
      if (!author || !people.get(author)) return null
      return {
        userId: author,
        title: '您的讨论有新评论',
        type: 'community_post_new_comment',
        extras: { post_id: id },
      }
    },
  })
}
