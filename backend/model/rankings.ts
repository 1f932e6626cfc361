/*
 * Puts members and seeded colleagues on one board. A member's credits come from records, while a
 * colleague's are worked out anew on each call from a hash of id and day, so repeated calls agree
 * without anything being stored. Both take the shape of an entrant before they are filtered and
 * sorted.
 */
import { DAY, isMember, people, table } from '../core'
import { hash } from '../simulator/dice'
import { seedColleagues, type Colleague } from '../seed/colleagues'
import { ranks } from '../seed/ranks'
import { creditsOf } from './credits'
import { earnedSince, standingOf, thisWeek } from './standing'

export const colleagues = table('colleagues', seedColleagues)

/** How people appear; by name unless they chose otherwise. */
export const appearances = table<{ id: string; display_mode: 'public' | 'anonymous' }>(
  'appearances',
  () => [],
)

const EVENINGS = [10, 25, 35, 45, 60, 80]

/** What a colleague has earned from one day to today. */
function earnedFrom({ id, zeal }: Colleague, time: number) {
  let credits = 0
  // A start later than now, or one that is NaN, never enters the loop and earns 0.
  for (let day = time; day <= Date.now(); day += DAY) {
    const luck = hash(`${id}:${new Date(day).toDateString()}`)
    // With a zeal of 7 the remainders below 7 earn something, about seven days in ten. The shift
    // takes other bits of the hash for the amount and keeps the index from being negative.
    if (luck % 10 < zeal) credits += EVENINGS[(luck >>> 8) % EVENINGS.length]!
  }
  return credits
}

/** Somebody on the boards. */
interface Entrant {
  id: string
  name: string
  organization_id: string
  organization_name: string
  is_vip: boolean
  anonymous: boolean
  rank: string
  total: number
  week: number
}

function colleague(one: Colleague): Entrant {
  const total = one.credits + earnedFrom(one, Date.parse(one.since))
  // The last rank whose minimum is reached wins, so `ranks` must ascend; a total below every
  // minimum gets the first one.
  const rank = ranks.findLast(({ credit_range }) => credit_range.min <= total) ?? ranks[0]!
  return { ...one, total, week: earnedFrom(one, thisWeek()), rank: rank.rank_code }
}

const members = (): Entrant[] =>
  people.all().map((person) => {
    const records = creditsOf(person.id)
    const { total, rank } = standingOf(records)
    const { id, name, organization_id, organization_name } = person
    return {
      id,
      name,
      organization_id,
      organization_name,
      is_vip: isMember(person),
      anonymous: appearances.get(id)?.display_mode === 'anonymous',
      rank: rank.rank_code,
      total,
      week: earnedSince(records, thisWeek()),
    }
  })

/** Whoever has credits, the most first: of all time, or of this week. */
export function board(by: 'total' | 'week', organizationId?: string) {
  // Sorting is stable: at equal credits members stay ahead of colleagues.
  return [...members(), ...colleagues.all().map(colleague)]
    .filter((one) => one[by] > 0 && (!organizationId || one.organization_id === organizationId))
    .toSorted((one, other) => other[by] - one[by])
}
