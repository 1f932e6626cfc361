/*
 * Turns names into community authors and nested remarks into flat comment rows. Seed data refers
 * to people by name alone; authorNamed finds the id, and talk uses it for writers and likers
 * alike. talk walks the remarks depth first with one running clock, so an answer is dated before
 * the next remark at the top level.
 */
import type { AuthorSnapshot } from '@/api/community'
import { FRESH, LIN, PHONELESS, STUDENT, type Comment, type Seed } from '../../core'

const EDITORS = '云岐舟编辑部'
const MEMBERS = ['林知远', '沈岚', '叶知秋', '罗以宁', '秦越', '白露']
const ACCOUNTS: Record<string, string> = { 林知远: LIN, 周小禾: STUDENT, 吴铭: PHONELESS, 陈一初: FRESH }

/** Who writes in the community beside the demo accounts. */
const COLLEAGUES =
  '沈岚 顾明川 许听雨 叶知秋 贺北辰 唐棠 罗以宁 程砚 乔木 苏晚 魏来 孟夏 秦越 韩松 白露 江月'.split(' ')
export const everybody = [...Object.keys(ACCOUNTS), ...COLLEAGUES]

/** Somebody as an author, by name. */
export function authorNamed(name: string): {
  author_id: string
  author_type: 'user' | 'admin'
  author_snapshot: AuthorSnapshot
} {
  // Ids of colleagues come from their place in COLLEAGUES, so new names belong at its end;
  // inserting one earlier would shift the ids after it.
  return {
    author_id: ACCOUNTS[name] ?? `colleague${COLLEAGUES.indexOf(name)}`,
    author_type: name === EDITORS ? 'admin' : 'user',
    author_snapshot: { name, avatar: null, is_vip: MEMBERS.includes(name) },
  }
}

export interface Said {
  by: string
  text: string
  likers?: string[]
  answers?: Said[]
}

/** What people said under something, one after the other and never in the future. */
export function talk(
  seed: Seed,
  { parent, since, said, newId }: { parent: string; since: string; said: Said[]; newId: () => string },
) {
  const now = seed.ago({})
  const rows: Comment[] = []
  let clock = Date.parse(since)
  const say = ({ by, text, likers = [], answers = [] }: Said, root?: Comment) => {
    clock += 25 * 60_000
    // ISO strings in UTC sort like the times they stand for, so comparing text is enough to cap a
    // comment at now.
    const written = new Date(clock).toISOString()
    const comment: Comment = {
      ...authorNamed(by),
      id: newId(),
      parent,
      root_id: root?.id ?? null,
      reply_to_user: null,
      content: text,
      images: [],
      created_at: written < now ? written : now,
      likers: likers.map((name) => authorNamed(name).author_id),
    }
    rows.push(comment)
    for (const answer of answers) say(answer, comment)
  }
  for (const one of said) say(one)
  return rows
}
