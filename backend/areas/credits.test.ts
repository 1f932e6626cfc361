/*
 * Checks how training turns into credits, notices and ranks, and how exchanges spend them. Some
 * steps call the model directly through finished and noteAnswer, others go through the HTTP
 * routes, and both work on the same tables. Tests that need a known starting point set the tables
 * with world before they act, so the expected sums follow from the rows given there.
 */
import { expect, test } from 'vitest'
import type { CreditSummary } from '@/api/credit'
import type { CurrentRank, PromotionCheck, PromotionReport } from '@/api/rank'
import { LIN, STUDENT } from '../core'
import { noteAnswer } from '../model/answers'
import { creditsOf, finished } from '../model/credits'
import type { Finished } from '../model/earning'
import { questions } from '../model/questions'
import { totalOf } from '../model/standing'
import { creditRecord } from '../seed/credits'
import { backend } from '../testing'

const { call, send, signIn } = backend()

type Reply<T> = { success: boolean; message?: string; data: T }
const world = (tables: Record<string, object[]>) => call('/__control/world', tables)
const talk = (id: string, score: number): Finished => ({
  what: 'consultation',
  id,
  title: '门诊接诊 · 肺炎',
  score,
  kind: '门诊接诊',
})

test('the seeded ledgers come to the totals that people know', () => {
  expect([LIN, STUDENT].map((id) => totalOf(creditsOf(id)))).toEqual([1268, 346])
})

test('training earns by score, once for each kind and thing, and only so often a day', async () => {
  await world({ creditRecords: [] })
  // Gives what this one call added, not the balance.
  const earns = (done: Finished) => {
    const before = totalOf(creditsOf(LIN))
    finished(LIN, done)
    return totalOf(creditsOf(LIN)) - before
  }
  expect(earns(talk('low', 59))).toBe(20)
  // The second 'a' adds nothing, because that talk has earned already. The different talks bring
  // 25 three times, then 10 twice, then nothing more that day.
  expect(['a', 'a', 'b', 'c', 'd', 'e', 'f'].map((id) => earns(talk(id, 85)))).toEqual([
    25, 0, 25, 25, 10, 10, 0,
  ])
  // A guest gets no ledger lines, however good the score.
  finished('guest_1', talk('g', 90))
  expect(creditsOf('guest_1')).toEqual([])
})

test('one notice tells of all credits for one thing', async () => {
  await signIn('13800000001')
  await world({ creditRecords: [], notifications: [] })
  finished(LIN, talk('a', 85))
  const { data } =
    await call<Reply<{ items: { title: string; notification_type: string }[] }>>('/notification/my/list')
  // The 45 equals the 20 that the first talk earned in the test above plus the 25 for a later one
  // scored 85, told here in a single notice.
  expect(data.items.map(({ title }) => title)).toEqual(['学分 +45', '获得新荣誉「初次接诊」'])
})

test('a promotion takes credits and breadth, is news once, and outlives an exchange', async () => {
  await signIn('13800000001')
  await world({ creditRecords: [creditRecord({ id: 'papers', module: 'exam', amount: 230 })] })
  const check = async () => (await call<Reply<PromotionCheck>>(`/ranks/check-promotion/${LIN}`, {})).data
  const current = async () => (await call<Reply<CurrentRank>>(`/ranks/current/${LIN}`)).data

  finished(LIN, talk('a', 50))
  // The credits suffice already, but one kind of scenario does not meet the required two, so the
  // check must not promote.
  expect(await current()).toMatchObject({
    current_rank: { code: 'yi_tu' },
    next_rank: {
      credits_needed: 0,
      conditions_status: [{ is_met: false, current_value: 1, required_value: 2 }],
    },
  })
  expect((await check()).promoted).toBe(false)

  // Only the kind differs from the talk before, and that supplies the missing breadth.
  finished(LIN, { ...talk('b', 50), kind: '会诊' })
  const { promoted, promotion_record_id } = await check()
  expect(promoted).toBe(true)
  expect((await check()).promoted).toBe(false)
  const { data } = await call<Reply<PromotionReport>>(`/ranks/promotion-report/${promotion_record_id}`)
  expect(data).toMatchObject({ from_rank_info: { name: '医徒' }, to_rank_info: { code: 'yi_gong' } })
  expect(data.report?.highlights).toContain('练过 2 种临床场景')
  await signIn('13800000002')
  // Another person may not read the report, even with its id.
  expect((await send(`/ranks/promotion-report/${promotion_record_id}`)).status).toBe(403)

  await signIn('13800000001')
  await call('/credits/exchange', { user_id: LIN, exchange_type: 'city', amount: 200 })
  // 70 left after paying 200 means a balance of 270, the 230 set at the start plus 40 from the two
  // talks. The rank stays although the balance has dropped.
  expect(await current()).toMatchObject({
    current_rank: { code: 'yi_gong' },
    progress: { current_credits: 70 },
  })
})

test('two exchanges at once never spend more than there is, and only whole credits are paid for', async () => {
  await signIn('13800000001')
  await world({ creditExchanges: [] })
  const exchange = (exchange_type: string, amount: unknown) =>
    call<Reply<{ target_credits_obtained: number }>>('/credits/exchange', {
      user_id: LIN,
      exchange_type,
      amount,
    })
  // The ledger begins at 1268. The first call buys 9 units at 100 each and leaves 368, so the
  // second finds too little for 999. The odd 99 credits are not charged.
  const both = await Promise.all([exchange('province', 999), exchange('province', 999)])
  expect(both.map(({ success, message }) => message ?? success)).toEqual([true, '学分余额不足'])
  expect(both[0].data.target_credits_obtained).toBe(9)
  const { data } = await call<Reply<CreditSummary>>(`/credits/summary/${LIN}`)
  expect(data.total_credits).toBe(368)

  // A city credit costs 50, so 49 falls short and 'x' is no number; 300 would buy 6 where 5 are
  // allowed in a year.
  const refused = [await exchange('city', 49), await exchange('city', 'x'), await exchange('city', 300)]
  expect(refused.map(({ message }) => message)).toEqual([
    '至少需要 50 学分',
    '至少需要 50 学分',
    '今年还可兑换 5 个市级继教学分',
  ])
  // An option that the rank does not open gives 400; naming somebody else's account gives 403.
  expect(
    (await send('/credits/exchange', { user_id: LIN, exchange_type: 'nation', amount: 200 })).status,
  ).toBe(400)
  expect(
    (await send('/credits/exchange', { user_id: STUDENT, exchange_type: 'city', amount: 50 })).status,
  ).toBe(403)
})

test('the twentieth question of a day earns its credits once', async () => {
  await world({ creditRecords: [], questionAnswers: [] })
  const grade = { right: true, share: 1, hits: 1, of: 1, missing: [] }
  const totals = Array.from({ length: 22 }, () => {
    noteAnswer(LIN, { question: questions[0]!, answer: null, grade, seconds: 30, source: '' })
    return totalOf(creditsOf(LIN))
  })
  // Totals after answers 19 to 22: the 20th brings 10 and later ones add nothing. Repeating one
  // question counts, since all 22 answers are to the same one.
  expect(totals.slice(18)).toEqual([0, 10, 10, 10])
})
