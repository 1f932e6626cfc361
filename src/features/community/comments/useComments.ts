import { until } from '@vueuse/core'
import { reactive } from 'vue'
import { communityAPI, type CommunityComment } from '@/api/community'
import { dataOf, itemsOf } from '@/lib/reply'
import { usePagedList } from '@/ui/usePagedList'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { afterLike } from '../records'

/** What a comment can stand under. */
export type ParentType = 'news' | 'post' | 'question'

/** Whom a text answers, and the root comment that it will stand under. */
export interface ReplyTarget {
  rootCommentId: string
  replyToCommentId: string
  name: string
}

const CALLS = {
  news: { list: communityAPI.listNewsComments, create: communityAPI.createNewsComment },
  post: { list: communityAPI.listPostComments, create: communityAPI.createPostComment },
  question: { list: communityAPI.listQuestionComments, create: communityAPI.createQuestionComment },
}

/** So many replies show before somebody asks for all. */
const PREVIEW = 3

/** The comments under one thing, with their replies. */
export function useComments(parent: () => { type: ParentType; id: string }, size: () => number) {
  const lock = useSubmitLock()
  /** All replies of the roots that were opened. */
  const opened = reactive(new Map<string, CommunityComment[]>())
  const rootOf = (id: string) => list.items.find((root) => root.id === id)

  let deletion: Promise<unknown> | null = null

  /** Own comments and deletions shift the pages, so the next one is found by the number of comments held. */
  async function load(asked: number) {
    if (deletion) await deletion
    const { type, id } = parent()
    const page_size = size()
    const held = new Set(asked === 1 ? [] : list.items.map((root) => root.id))
    for (let page = Math.floor(held.size / page_size) + 1; ; page++) {
      const reply = await CALLS[type].list(id, { page, page_size })
      const roots = itemsOf<CommunityComment>(reply)
      const isLast = reply.has_more === false || roots.length < page_size
      if (isLast || roots.some((root) => !held.has(root.id))) return reply
    }
  }

  const list = usePagedList<CommunityComment>({ load, immediate: false })

  function restart() {
    opened.clear()
    return list.restart()
  }

  /** Puts a new comment in its place; a reply names the root that it stands under. */
  function add(comment: CommunityComment, rootId?: string) {
    list.total++
    if (!rootId) return void list.items.unshift(comment)
    const root = rootOf(rootId)
    if (!root) return
    const all = opened.get(rootId)
    const preview = (root.replies ??= [])
    if (all) all.push(comment)
    else if (preview.length < PREVIEW) preview.push(comment)
    root.replies_total = (root.replies_total ?? 0) + 1
  }

  /** The new comment, once the server has it; null when its reply didn't hold it. */
  async function write(content: string, target?: ReplyTarget | null) {
    const { type, id } = parent()
    const body = { content, reply_to_comment_id: target?.replyToCommentId }
    const reply = await lock.send('write', () => CALLS[type].create(id, body), '评论失败，请稍后重试')
    if (!reply) return undefined
    const comment = reply.comment ?? dataOf<{ comment?: CommunityComment } | null>(reply)?.comment
    if (comment) add(comment, target?.rootCommentId)
    else void restart()
    return comment ?? null
  }

  async function remove(comment: CommunityComment, root?: CommunityComment) {
    // a page that was cut before the deletion would leave a gap
    while (list.loadingMore) await until(() => list.loadingMore).toBe(false)
    const call = lock.send(comment.id, () => communityAPI.deleteComment(comment.id), '删除失败')
    deletion = call
    const reply = await call
    if (deletion === call) deletion = null
    if (!reply) return false
    const others = (comments: CommunityComment[]) => comments.filter(({ id }) => id !== comment.id)
    if (root) {
      const all = opened.get(root.id)
      if (all) opened.set(root.id, others(all))
      root.replies = others(root.replies ?? [])
      root.replies_total = Math.max(0, (root.replies_total ?? 1) - 1)
    } else list.items = others(list.items)
    // replies count as well, and go with their root
    list.total = Math.max(0, list.total - 1 - (root ? 0 : (comment.replies_total ?? 0)))
    return true
  }

  async function like(comment: CommunityComment) {
    const reply = await lock.send(comment.id, () => communityAPI.likeComment(comment.id), '操作失败')
    if (reply) Object.assign(comment, afterLike(comment, reply))
  }

  async function open({ id, replies_total }: CommunityComment) {
    const query = { page: 1, page_size: replies_total }
    const call = () => communityAPI.listCommentReplies(id, query)
    const reply = await lock.send(`replies-${id}`, call, '回复加载失败，请重试')
    if (reply) opened.set(id, itemsOf<CommunityComment>(reply))
  }

  const repliesOf = ({ id, replies }: CommunityComment) => opened.get(id) ?? replies ?? []

  return {
    list,
    busy: lock.busy,
    restart,
    write,
    remove,
    like,
    open,
    close: ({ id }: CommunityComment) => opened.delete(id),
    repliesOf,
    isOpen: ({ id }: CommunityComment) => (opened.get(id)?.length ?? 0) > PREVIEW,
  }
}
