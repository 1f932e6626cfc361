/*
 * Keeps the comments of all areas in one table and serves them over HTTP. An area calls `comments`
 * with its base path and a description of its things, which gives it a list and a post route;
 * `commentRoutes` adds what needs just a comment's id. Posted threads are two levels deep: replies
 * hang on their root through `root_id`, even when they answer another reply. Rows reach clients
 * through `shown`, which turns stored ids into an author, a like count and the reader's own like.
 */
import type { Context, Hono } from 'hono'
import type { ListPage } from '@/api/call'
import type { AuthorSnapshot, CommentReply, CommunityComment, LikeReply } from '@/api/community'
import { signedIn, whoIsCalling } from './callers'
import { notify } from './channel'
import { isMember, people, type Person } from './people'
import { refuse } from './refuse'
import { paged, reply } from './replies'
import { nextId, table, type Seed, type Table } from './table'
import { now } from './time'

export interface Comment {
  id: string
  /** Path of the thing commented on, such as "/community/news/n1". */
  parent: string
  /** The root comment that a reply stands under. */
  root_id: string | null
  /**
   * The post route stores the name as it is at that moment, so a later change of name doesn't
   * reach it.
   */
  reply_to_user: { id: string; name: string } | null
  author_id: string
  author_type: 'user' | 'admin'
  /** Of somebody without an account here. */
  author_snapshot?: AuthorSnapshot
  content: string
  images: string[]
  created_at: string
  /**
   * User ids, not sent to clients: `shown` takes them out and gives a count instead.
   */
  likers: string[]
}

/**
 * Read when the table's seed function runs, so whoever registers after that adds nothing to that
 * world.
 */
const seeds: Array<(seed: Seed) => Comment[]> = []
/** Names comments that a new world begins with. */
export const seedComments = (make: (typeof seeds)[number]) => seeds.push(make)

/** Comments of every area, the oldest first. */
const written = table<Comment>('comments', (seed) => seeds.flatMap((make) => make(seed)), {
  owner: (one) => one.author_id,
})
const rootsOf = (parent: string) => written.all().filter((one) => one.parent === parent && !one.root_id)
/** What somebody has written, in all areas; the oldest first. */
export const commentsBy = (userId: string) => written.all().filter((one) => one.author_id === userId)
export const commentsLikedBy = (userId: string) => written.all().filter((one) => one.likers.includes(userId))
/** Replies count as well. */
export const commentCount = (parent: string) => written.all().filter((one) => one.parent === parent).length

interface Likable {
  likers: string[]
  /** Likes from before this world began, whose givers aren't known. */
  early_likes?: number
}
/**
 * With 12 early likes and two likers the count is 14. Without a reader `liked` is false.
 */
export const likesOf = ({ likers, early_likes = 0 }: Likable, reader: string | undefined) => ({
  liked: Boolean(reader && likers.includes(reader)),
  like_count: early_likes + likers.length,
})

/** Gives a like or takes it back. */
export function toggleLike<T extends Likable & { id: string }>(rows: Table<T>, id: string, userId: string) {
  const changed = rows.change(id, (row) => {
    row.likers = row.likers.includes(userId)
      ? row.likers.filter((one) => one !== userId)
      : [...row.likers, userId]
  })
  // Counts the row as changed: likers a and b, toggled by b, give `liked` false and one like.
  return { success: true, ...likesOf(changed, userId) }
}

/**
 * An empty display name falls back to the name as well. Without a person the fixed name stands in,
 * with no id and no avatar.
 */
const authorOf = (person: Person | undefined) => ({
  id: person?.id,
  name: person ? person.display_name || person.name : '云岐舟',
  avatar: person?.avatar ?? null,
  is_vip: isMember(person),
})

/**
 * An existing account wins over the snapshot, so current names show; the snapshot serves only when
 * no account has this id.
 */
function writerOf({ author_id, author_snapshot }: Comment) {
  const author = people.get(author_id)
  return (!author && author_snapshot) || authorOf(author)
}

/**
 * Calls itself for the replies, which ends after one level because a reply has a `root_id` and so
 * gets an empty list. A root with five replies carries the first three and a `replies_total` of 5;
 * the replies route gives the rest.
 */
function shown(comment: Comment, reader: string | undefined): CommunityComment {
  // What is named here stays out of the answer. A new field of `Comment` goes to clients through
  // `fields` unless it is named here too.
  const { likers: _likers, parent: _parent, root_id, author_snapshot: _snapshot, ...fields } = comment
  const replies = root_id ? [] : written.all().filter((one) => one.root_id === comment.id)
  return {
    ...fields,
    author_snapshot: writerOf(comment),
    ...likesOf(comment, reader),
    replies: replies.slice(0, 3).map((reply) => shown(reply, reader)),
    replies_total: replies.length,
  }
}

/**
 * Compared with `length` after trimming, so exactly 2000 passes and most emoji count as two or
 * more.
 */
const LONGEST = 2000

interface Commented {
  /** True when the thing exists. */
  exists: (id: string) => boolean
  /** Why it takes no comments, when it doesn't. */
  closed?: (id: string) => string | false | undefined
  /** Who hears of a new comment, and how. */
  owner?: (
    id: string,
  ) => { userId: string; title: string; type: string; extras: Record<string, unknown> } | null
  /** What leads whoever was answered back to the thing, and there to the comment. */
  place?: (id: string, comment: string) => Record<string, unknown>
}

/** The comment list of one kind of thing, at `{base}/:id/comments`. */
export function comments(api: Hono, base: string, kind: Commented) {
  // The routes use the result as a path without checking it, so `refuse` must not return normally.
  const parentOf = (c: Context) => {
    const id = c.req.param('id') ?? ''
    return kind.exists(id) ? `${base}/${id}` : refuse(404, '内容不存在或已删除')
  }

  api.get(`${base}/:id/comments`, (c) => {
    const parent = parentOf(c)
    const reader = whoIsCalling(c).user?.id
    const page = paged(c, rootsOf(parent).toReversed())
    // Pages are cut from the roots, newest first, but `total` counts replies too: 10 roots with 4
    // replies give 14. It stands after the spread so that it wins over any total in `page`.
    return reply<ListPage<CommunityComment>>(c, {
      ...page,
      total: commentCount(parent),
      items: page.items.map((one) => shown(one, reader)),
    })
  })

  // Every check comes before `written.add`, so a refused call leaves no comment and sends no
  // notice.
  api.post(`${base}/:id/comments`, async (c) => {
    const user = signedIn(c)
    const parent = parentOf(c)
    const closed = kind.closed?.(c.req.param('id') ?? '')
    if (closed) return refuse(403, closed)
    const body = await c.req.json<{ content?: unknown; reply_to_comment_id?: unknown }>()
    const content = typeof body.content === 'string' ? body.content.trim() : ''
    if (!content) return refuse(400, '评论内容不能为空')
    if (content.length > LONGEST) return refuse(400, `评论不能超过 ${LONGEST} 字`)
    const answered = written.get(body.reply_to_comment_id)
    // Catches an unknown id as well as a comment under another thing, since in both cases the
    // parent differs.
    if (body.reply_to_comment_id && answered?.parent !== parent) return refuse(404, '要回复的评论已删除')
    // Answering root r stores r as `root_id`; answering a reply under r stores r too, while
    // `reply_to_user` names the reply's writer. This keeps threads at two levels.
    const comment = written.add({
      id: nextId('cm'),
      parent,
      root_id: answered ? (answered.root_id ?? answered.id) : null,
      reply_to_user: answered ? { id: answered.author_id, name: writerOf(answered).name ?? '' } : null,
      author_id: user.id,
      author_type: 'user',
      content,
      images: [],
      created_at: now(),
      likers: [],
    })
    const id = c.req.param('id') ?? ''
    const told = `${authorOf(user).name}：${content.slice(0, 60)}`
    // For a reply this is the root's id, so notices lead to the thread.
    const comment_id = comment.root_id ?? comment.id
    // Nobody is told of answering themselves, and an author known only by a snapshot has no
    // account to notify.
    if (answered && answered.author_id !== user.id && people.get(answered.author_id))
      notify(answered.author_id, {
        title: '有人回复了您的评论',
        content: told,
        notification_type: 'community_comment_reply',
        extras: { ...kind.place?.(id, comment_id), comment_id },
      })
    const owner = kind.owner?.(id)
    // An owner who is also the one answered is left to the reply notice above, so one comment
    // doesn't bring two.
    if (owner && owner.userId !== user.id && owner.userId !== answered?.author_id)
      notify(owner.userId, {
        title: owner.title,
        content: told,
        notification_type: owner.type,
        extras: { ...owner.extras, comment_id },
      })
    return reply<CommentReply>(c, { success: true, comment: shown(comment, user.id) })
  })
}

/** What concerns one comment, whatever it stands under. */
export function commentRoutes(api: Hono) {
  const find = (c: Context) => written.get(c.req.param('id')) ?? refuse(404, '评论不存在或已删除')

  api.get('/community/comments/:id/replies', (c) => {
    const reader = whoIsCalling(c).user?.id
    const root = find(c)
    // Given a reply's id instead of a root's, this finds nothing, because posted replies point to
    // roots. Unlike roots, replies stay in the table's order.
    const page = paged(
      c,
      written.all().filter((one) => one.root_id === root.id),
    )
    return reply<ListPage<CommunityComment>>(c, {
      ...page,
      items: page.items.map((one) => shown(one, reader)),
    })
  })
  api.post('/community/comments/:id/like', (c) => {
    const user = signedIn(c)
    // One route for both directions: a second call takes the like back.
    return reply<LikeReply>(c, toggleLike(written, find(c).id, user.id))
  })
  api.delete('/community/comments/:id', (c) => {
    const user = signedIn(c)
    const comment = find(c)
    if (comment.author_id !== user.id) return refuse(403, '只能删除自己的评论')
    // Deleting a root takes its replies along. Deleting a reply removes just that row, and answers
    // to it stay under the root.
    for (const { id, root_id } of written.all())
      if (id === comment.id || root_id === comment.id) written.remove(id)
    return c.json({ success: true })
  })
}
