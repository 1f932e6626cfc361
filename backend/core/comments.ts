import type { Context, Hono } from 'hono'
import { signedIn, whoIsCalling } from './callers'
import { notify } from './channel'
import { isMember, personById, type Person } from './people'
import { refuse } from './refuse'
import { paged } from './replies'
import { nextId, slice } from './world'

export interface Comment {
  id: string
  /** Path of the thing commented on, such as "/community/news/n1". */
  parent: string
  /** The root comment that a reply stands under. */
  root_id: string | null
  reply_to_user: { id: string; name: string } | null
  author_id: string
  author_type: 'user' | 'admin'
  content: string
  images: string[]
  created_at: string
  likers: string[]
}

/** Comments of every area, oldest first. Areas add their seeds through `seedComments`. */
const all = slice<Comment[]>('comments', () => [])

export const seedComments = (rows: Comment[]) => all().push(...rows)
export const commentCount = (parent: string) => all().filter((one) => one.parent === parent).length

const authorOf = (person: Person | undefined) => ({
  id: person?.id,
  name: person ? person.display_name || person.name : '云岐舟',
  avatar: person?.avatar ?? null,
  is_vip: isMember(person),
})

function shown(comment: Comment, reader: string | undefined): Record<string, unknown> {
  const { likers, parent: _parent, root_id, ...fields } = comment
  const replies = root_id ? [] : all().filter((one) => one.root_id === comment.id)
  return {
    ...fields,
    author_snapshot: authorOf(personById(comment.author_id)),
    liked: Boolean(reader && likers.includes(reader)),
    like_count: likers.length,
    replies: replies.slice(0, 3).map((reply) => shown(reply, reader)),
    replies_total: replies.length,
  }
}

interface Commented {
  /** True when the thing exists. */
  exists: (id: string) => boolean
  /** Who hears of a new comment, and how. */
  owner?: (
    id: string,
  ) => { userId: string; title: string; type: string; extras: Record<string, unknown> } | null
}

/** The comment list of one kind of thing, at `{base}/:id/comments`. */
export function comments(api: Hono, base: string, kind: Commented) {
  const parentOf = (c: Context) => {
    const id = c.req.param('id') ?? ''
    return kind.exists(id) ? `${base}/${id}` : refuse(404, '内容不存在或已删除')
  }

  api.get(`${base}/:id/comments`, (c) => {
    const parent = parentOf(c)
    const reader = whoIsCalling(c).user?.id
    const roots = all().filter((one) => one.parent === parent && !one.root_id)
    const page = paged(c, roots.toReversed())
    return c.json({
      ...page,
      items: page.items.map((one) => shown(one, reader)),
      total: commentCount(parent),
    })
  })

  api.post(`${base}/:id/comments`, async (c) => {
    const user = signedIn(c)
    const parent = parentOf(c)
    const body = await c.req.json<{ content?: string; images?: string[]; reply_to_comment_id?: string }>()
    const content = body.content?.trim()
    if (!content) return refuse(400, '评论内容不能为空')
    const answered = all().find((one) => one.id === body.reply_to_comment_id && one.parent === parent)
    if (body.reply_to_comment_id && !answered) return refuse(404, '要回复的评论已删除')
    const answeredAuthor = answered && personById(answered.author_id)
    const comment: Comment = {
      id: nextId('cm'),
      parent,
      root_id: answered ? (answered.root_id ?? answered.id) : null,
      reply_to_user: answered ? { id: answered.author_id, name: authorOf(answeredAuthor).name } : null,
      author_id: user.id,
      author_type: 'user',
      content,
      images: body.images ?? [],
      created_at: new Date().toISOString(),
      likers: [],
    }
    all().push(comment)
    const owner = kind.owner?.(c.req.param('id') ?? '')
    if (owner && owner.userId !== user.id)
      notify(owner.userId, {
        title: owner.title,
        content: `${authorOf(user).name}：${content.slice(0, 60)}`,
        notification_type: owner.type,
        extras: { ...owner.extras, comment_id: comment.root_id ?? comment.id },
      })
    return c.json({ success: true, comment: shown(comment, user.id) })
  })
}

/** What concerns one comment, whatever it stands under. */
export function commentRoutes(api: Hono) {
  const find = (c: Context) =>
    all().find((one) => one.id === c.req.param('id')) ?? refuse(404, '评论不存在或已删除')

  api.get('/community/comments/:id/replies', (c) => {
    const reader = whoIsCalling(c).user?.id
    const root = find(c)
    const page = paged(
      c,
      all().filter((one) => one.root_id === root.id),
    )
    return c.json({ ...page, items: page.items.map((one) => shown(one, reader)) })
  })
  api.post('/community/comments/:id/like', (c) => {
    const user = signedIn(c)
    const comment = find(c)
    const liked = !comment.likers.includes(user.id)
    comment.likers = liked ? [...comment.likers, user.id] : comment.likers.filter((id) => id !== user.id)
    return c.json({ success: true, liked, like_count: comment.likers.length })
  })
  api.delete('/community/comments/:id', (c) => {
    const user = signedIn(c)
    const comment = find(c)
    if (comment.author_id !== user.id) return refuse(403, '只能删除自己的评论')
    const gone = all().filter((one) => one.id === comment.id || one.root_id === comment.id)
    for (const one of gone) all().splice(all().indexOf(one), 1)
    return c.json({ success: true })
  })
}
