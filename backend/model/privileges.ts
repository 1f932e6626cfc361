import type { PrivilegeAccess } from '@/lib/memberAccess'
import { isMember, type Person } from '../core'

interface Privilege {
  /** Uses a day without a membership; none keeps the feature to members. */
  free: number
  /** Uses a day for members, who otherwise have no limit. */
  member?: number
  /** Uses of today. */
  used: (userId: string) => number
}

const privileges = new Map<string, (person: Person) => PrivilegeAccess>()

/** Names a member feature; the result tells what a person may do with it today. */
export function privilege(key: string, { free, member = 0, used: usesOf }: Privilege) {
  function accessOf(person: Person) {
    const is_vip = isMember(person)
    const daily_limit = is_vip ? member : free
    const used = usesOf(person.id)
    const counted = daily_limit > 0
    const allowed = counted ? used < daily_limit : is_vip
    const sources = is_vip
      ? (['vip', 'member_exhausted'] as const)
      : (['free_trial', 'free_exhausted'] as const)
    return {
      key,
      allowed,
      is_vip,
      source: counted || is_vip ? sources[allowed ? 0 : 1] : ('none' as const),
      free_now: false,
      free_daily_limit: free,
      member_daily_limit: member,
      daily_limit,
      used,
      remaining: counted ? Math.max(0, daily_limit - used) : null,
    }
  }
  privileges.set(key, accessOf)
  return accessOf
}

/** The named features, or all. */
export const privilegesOf = (person: Person, keys = [...privileges.keys()]) =>
  Object.fromEntries(
    keys.flatMap((key) => {
      const accessOf = privileges.get(key)
      return accessOf ? [[key, accessOf(person)]] : []
    }),
  )
