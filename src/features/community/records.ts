import type { Id } from '@/api/call'
import type { LikeReply } from '@/api/community'
import { dataOf } from '@/lib/reply'

/** Older records carry `_id`. */
export const idOf = ({ id, _id }: { id?: Id; _id?: Id }) => String(id ?? _id ?? '')

/** The address of a record's page; nothing for one without an id. */
export function pathTo(kind: 'news' | 'posts' | 'announcements', record: Parameters<typeof idOf>[0]) {
  const id = idOf(record)
  return id && `/community/${kind}/${encodeURIComponent(id)}`
}

/** How something stands after a like was given or taken back. */
export function afterLike({ like_count = 0 }: { like_count?: number }, reply: LikeReply) {
  const { liked = false, like_count: counted } = { ...dataOf<Partial<LikeReply>>(reply), ...reply }
  return { liked, like_count: Math.max(0, counted ?? like_count + (liked ? 1 : -1)) }
}
