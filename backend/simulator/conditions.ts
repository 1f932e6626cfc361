import type { CaseFile } from './case'
import { bodyOf } from './catalogue'

/** "血压还没上来的话，再打一支": for now, where it is so. */
export const STILL_LOW =
  /^(?:如果|要是)?.{0,3}(?:血压|人)?(?:还是?|仍然?)?(?:低|没有?(?:上来|起来|升上来|回升)|上不来|起不来)的?话?，(?:那?就)?(.+)$/
/** "血压要是低于90就再打一支", "还没到90就再打": by what the monitor shows now. */
const LIMIT =
  /^(?:如果|要是|一旦)?(血压|收缩压|高压|血氧|氧饱和度?)(?:要是|如果|一旦)?(?:还是?|仍|再)?(没到|不到|低于|小于|掉到|到了?|高于|超过|上到|大于|过)(\d+)(?:以上|以下)?(?:了|的话)?[，,]?(?:就|再|那就|的话)*(?!.*(?:叫|喊|告诉|通知|报告)我)(.{2,})$/

/** The order out of a clause that hangs on the monitor, where it shows just that; else the clause as it is. */
export function dueNow(clause: string, now: CaseFile) {
  const pressure = Number.parseInt(bodyOf(now, '血压')) || 0
  const order = STILL_LOW.exec(clause)?.[1]
  if (order && pressure < (now.child ? 85 : 100)) return order
  const [, what = '', how = '', limit, then] = LIMIT.exec(clause) ?? []
  if (!then) return clause
  const value = what.includes('氧') ? Number.parseInt(bodyOf(now, '指脉氧饱和度')) : pressure
  const below = /没到|不到|低于|小于|掉到/.test(how)
  return (below ? value < Number(limit) : value >= Number(limit)) ? then : clause
}
