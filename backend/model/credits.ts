import { nextId, notify, now, people, table } from '../core'
import { seedCredits } from '../seed/credits'
import { rewards, type CreditModule, type Finished } from './earning'
import { honoursOf, ranksReached } from './standing'

/** A line of the ledger. Totals, weeks, ranks, rankings and honours are all worked out from these. */
export interface CreditRecord {
  id: string
  user_id: string
  module: CreditModule
  credit_type: string
  /** Negative for what was spent. */
  amount: number
  description: string
  created_at: string
  /** What was finished for it, which one, and of which kind. */
  what?: Finished['what']
  about?: string
  kind?: string
}
export type NewCredit = Omit<CreditRecord, 'id' | 'user_id'>

/** The oldest first. */
const ledger = table<CreditRecord>('creditRecords', seedCredits)
export const creditsOf = (userId: string) => ledger.all().filter((one) => one.user_id === userId)

/** Somebody has reached a higher rank. */
interface Promotion {
  id: string
  user_id: string
  /** Codes of the ranks. */
  from: string
  to: string
  created_at: string
  /** The app has opened the report. */
  told: boolean
}
export const promotions = table<Promotion>('promotions', () => [])

/** Adds lines to somebody's ledger and tells them what came of it. */
export function enter(user_id: string, lines: NewCredit[]) {
  const before = creditsOf(user_id)
  const added = lines.map((line) => ledger.add({ id: nextId('cr'), user_id, ...line }))
  const after = [...before, ...added]

  const won = new Set(
    honoursOf(before).flatMap(({ obtained_at, honor_code }) => (obtained_at ? honor_code : [])),
  )
  for (const { obtained_at, honor_code, honor_name, description } of honoursOf(after))
    if (obtained_at && !won.has(honor_code))
      notify(user_id, {
        title: `获得新荣誉「${honor_name}」`,
        content: description,
        notification_type: 'honor_awarded',
      })

  const [from, to] = [before, after].map((records) => ranksReached(records).at(-1)!.rank)
  if (from!.rank_level < to!.rank_level) {
    promotions.add({
      id: nextId('pr'),
      user_id,
      from: from!.rank_code,
      to: to!.rank_code,
      created_at: now(),
      told: false,
    })
    notify(user_id, {
      title: '段位晋升',
      content: `恭喜，您已晋升为「${to!.rank_name}」，新的目标已经更新。`,
      notification_type: 'rank_promoted',
    })
  }
  return added
}

/** This person finished this: gives them the credits that it earns, and tells them. Guests earn nothing. */
export function finished(userId: string, done: Finished) {
  if (!people.get(userId)) return
  const lines = rewards(creditsOf(userId), done, now())
  if (!lines.length) return
  enter(userId, lines)
  const total = lines.reduce((sum, { amount }) => sum + amount, 0)
  notify(userId, { title: `学分 +${total}`, content: done.title, notification_type: 'credit_earned' })
}
