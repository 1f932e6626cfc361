/*
 * Shows the ladder of ranks, where somebody stands on it, and what a promotion brought them.
 * Nearly everything is worked out on request from the person's credit records; the promotions
 * table adds only the moment of each rise and whether it has been told. A client first asks
 * check-promotion, gets the id of the newest untold promotion, and can then fetch the report with
 * that id.
 */
import type { Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { CurrentRank, PromotionCheck, PromotionReport, RankLevel } from '@/api/rank'
import { mine, refuse, reply, signedIn } from '../core'
import { creditsOf, promotions, type CreditRecord } from '../model/credits'
import { conditionsOf, earnedSince, standingOf } from '../model/standing'
import { rankHonours } from '../seed/honours'
import { exchangeOptions, ranks } from '../seed/ranks'

/**
 * A code that isn't on the ladder falls back to the first rank, so callers always have a level to
 * work with.
 */
const rankOf = (code: string) => ranks.find(({ rank_code }) => rank_code === code) ?? ranks[0]!

/** What somebody has done to get here. */
function highlights(records: readonly CreditRecord[]) {
  const count = (type: string, what: CreditRecord['what']) =>
    records.filter((one) => one.credit_type === type && one.what === what).length
  // Each line pairs a number with a sentence in which # marks its place.
  const lines: [number, string][] = [
    [earnedSince(records), '累计获得 # 学分'],
    [count('first_time', 'consultation'), '练过 # 种临床场景'],
    [count('extra', 'consultation'), '# 次接诊得到 85 分以上'],
    [count('first_time', 'medical_record'), '写过 # 种病历文书'],
    [count('daily_goal', 'questions'), '# 天刷题满 20 题'],
  ]
  // Lines whose number is 0 disappear, because flatMap drops the empty array; a 3 turns its # into
  // 3. Somebody without records gets an empty list.
  return lines.flatMap(([number, line]) => (number ? line.replace('#', String(number)) : []))
}

/** What the ranks above one level, up to another, have opened. */
const benefits = (from: number, to: number) => [
  ...exchangeOptions
    .filter(({ level }) => level > from && level <= to)
    .map(({ type, name }) => ({ benefit_code: `exchange_${type}`, benefit_name: `兑换${name}` })),
  ...rankHonours.slice(from - 1, to - 1).map(({ honor_code, honor_name }) => ({
    benefit_code: honor_code,
    benefit_name: `「${honor_name}」荣誉证书`,
  })),
]

/** Ranks: the ladder, somebody's place on it, and what a promotion brings. */
export default function area(api: Hono) {
  api.get('/ranks/all', (c) =>
    reply<ApiResult<{ ranks: RankLevel[] }>>(c, { success: true, data: { ranks } }),
  )

  api.get('/ranks/current/:id', (c) => {
    const id = c.req.param('id')
    mine(c, id)
    // Standing and conditions are both worked out from this one list, so they can't disagree
    // within a reply.
    const records = creditsOf(id)
    // Without a next rank there is nothing missing, and next_rank below is left without details.
    const { rank, next, total, missing = 0, percentage } = standingOf(records)
    const { rank_code: code, rank_level: level, rank_name: name, description } = rank
    return reply<ApiResult<CurrentRank>>(c, {
      success: true,
      data: {
        current_rank: { code, level, name, description },
        progress: { current_credits: total, percentage },
        next_rank: next && {
          name: next.rank_name,
          credits_needed: missing,
          conditions_status: conditionsOf(next, records),
        },
      },
    })
  })

  /** Tells of the latest promotion; once told, it isn't news any more. */
  api.post('/ranks/check-promotion/:id', (c) => {
    const id = c.req.param('id')
    mine(c, id)
    // Picked out before anything is marked: the reply still needs these rows after told is set.
    // Several untold promotions are all marked, but only the id of the last is returned.
    const news = promotions.all().filter((one) => one.user_id === id && !one.told)
    for (const one of news) promotions.change(one.id, (promotion) => (promotion.told = true))
    return reply<ApiResult<PromotionCheck>>(c, {
      success: true,
      data: { promoted: news.length > 0, promotion_record_id: news.at(-1)?.id },
    })
  })

  api.get('/ranks/promotion-report/:id', (c) => {
    signedIn(c)
    const promotion = promotions.get(c.req.param('id')) ?? refuse(404, '晋升记录不存在')
    // The id in the path names a promotion, not a person, so ownership can be checked only after
    // the row has been found.
    mine(c, promotion.user_id)
    // Full ranks are needed because benefits compares levels. From level 2 to 4 it takes the
    // exchange options of levels 3 and 4, and the honours at indexes 1 and 2, so the first honour
    // belongs to reaching level 2.
    const [from, to] = [promotion.from, promotion.to].map(rankOf) as [RankLevel, RankLevel]
    // Credits earned after the promotion are left out, so the report reads the same whenever it is
    // opened. Those from the very same moment still count.
    const before = creditsOf(promotion.user_id).filter((one) => one.created_at <= promotion.created_at)
    return reply<ApiResult<PromotionReport>>(c, {
      success: true,
      data: {
        from_rank_info: { name: from.rank_name },
        to_rank_info: { code: to.rank_code, name: to.rank_name },
        report: { highlights: highlights(before) },
        new_benefits: benefits(from.rank_level, to.rank_level),
      },
    })
  })
}
