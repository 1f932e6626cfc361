/*
 * Checks the deep review on two levels. The first three tests pass talks straight to
 * `deepReviewOf`, while the last two go through the endpoint and therefore have to add their talks
 * to the consultations table first. The talks come from `talk`, which by default builds an ended
 * appendicitis consultation in which just the doctor speaks.
 */
import { beforeEach, expect, it } from 'vitest'
import type { DeepReviewReply } from '@/api/consultation'
import { consultations } from '../model/consultations'
import { deepReviewOf } from '../model/deepReview'
import { lessonOf } from '../model/lessons'
import { newConsultation } from '../seed/consultations'
import { cases } from '../seed/cases'
import { SCENARIOS } from '../simulator/scenarios'
import { backend } from '../testing'

const { call, send, signIn } = backend()
beforeEach(() => signIn('13800000001'))

const appendicitis = cases.find(({ disease }) => disease === '急性阑尾炎')!
/**
 * `fields` is spread last, so a test can replace any default, such as the id, the status or the
 * scenario.
 */
const talk = (lines: string[], fields: Partial<Parameters<typeof newConsultation>[0]> = {}) =>
  newConsultation({
    id: 'talk',
    disease_id: appendicitis.id,
    status: 'ended',
    patient_info: {},
    chat_history: lines.map((content) => ({ sender: 'doctor', content, timestamp: '' })),
    ...fields,
  })
const ask = (consultation_id: string, regenerate = false) =>
  send('/consultation/member/deep-review', { consultation_id, regenerate })
/**
 * Status and body are paired so that one assertion covers both.
 */
const refusal = async (answer: Response) => [answer.status, await answer.json()]

it('says of each line what it brought, and where the missing questions belonged', () => {
  const { per_question = [], missing_questions } = deepReviewOf(
    talk(['您好，哪里不舒服？', '什么时候开始疼的？', '对什么药过敏吗？', '什么时候开始疼的？']),
  )
  expect(per_question.map(({ question }) => question)).toHaveLength(4)
  expect(per_question[1]?.good).toContain('起病时间')
  expect(per_question[2]?.good).toContain('药物过敏史')
  expect(per_question[2]?.improve).toContain('以前肚子开过刀吗？')
  // The fourth line repeats the second word for word, so it earns no praise and is told that this
  // was asked already.
  expect(per_question[3]).toMatchObject({ good: '', improve: expect.stringContaining('已经问过') })
  expect(missing_questions?.join()).toMatch(/手术史：.+/)
  expect(missing_questions?.join()).not.toMatch(/起病时间|过敏/)
})

it('finds no fault with the lines that it would have said itself', () => {
  // The lesson's own lines are played back as the doctor's, so the review and the lesson must
  // agree on what a complete talk contains.
  const model = lessonOf(talk([])).steps.map(({ line }) => line)
  const { per_question = [], missing_questions } = deepReviewOf(talk(model))
  expect(per_question).toHaveLength(model.length)
  expect(per_question.filter(({ improve }) => improve)).toEqual([])
  expect(missing_questions).toEqual([])
})

it('reviews every scene, also one in which nothing was said', () => {
  for (const { key } of SCENARIOS)
    for (const lines of [[], ['您好'], ['病人右下腹痛 18 小时，准备手术，先补液']]) {
      const review = deepReviewOf(talk(lines, { scenario_type: key }))
      // The scene's key is part of the pair so that a failure names the scene.
      expect([key, review.missing_questions?.length]).not.toEqual([key, 0])
      // Searching the serialized review finds a gap in any of its sentences, including empty
      // quotation marks where a name should stand.
      expect(JSON.stringify(review)).not.toMatch(/undefined|null|NaN|「」/)
    }
})

it('is made once, goes on with further advice when made again, and is counted by the day', async () => {
  consultations.add(talk(['哪里不舒服？']))
  const first = await call<DeepReviewReply>('/consultation/member/deep-review', { consultation_id: 'talk' })
  expect((await (await ask('talk')).json()) as DeepReviewReply).toEqual(first)
  const again = (await (await ask('talk', true)).json()) as DeepReviewReply
  expect(again.review?.followup_suggestions).not.toEqual(first.review?.followup_suggestions)
  expect(again.review?.per_question).toEqual(first.review?.per_question)

  // The first review and one regeneration are already counted, so 18 more reach the limit of 20.
  // The plain repeat in between added nothing, and for the same reason the last plain request
  // still succeeds after the quota is used up.
  await Promise.all(Array.from({ length: 18 }, () => ask('talk', true)))
  expect(await refusal(await ask('talk', true))).toMatchObject([403, { detail: { code: 'QUOTA_EXCEEDED' } }])
  expect((await ask('talk')).status).toBe(200)
})

it('is for members, for their own talks, and only once the illness may be named', async () => {
  consultations.add(talk([], { id: 'running', status: 'in_progress', start_time: new Date().toISOString() }))
  consultations.add(talk([], { id: 'hidden', status: 'auto_ended', disease_mode: 'blind' }))
  for (const id of ['running', 'hidden']) {
    const [status, body] = await refusal(await ask(id))
    // Besides the status, this checks that the refusal does not give away the name of the illness.
    // The id is included to tell the two cases apart on failure.
    expect([id, status, JSON.stringify(body).includes('阑尾炎')]).toEqual([id, 400, false])
  }
  consultations.add(talk([], { id: 'foreign', doctor_id: 'somebody' }))
  expect((await ask('foreign')).status).toBe(404)
  // This person is no member, and membership is checked before ownership, so the same talk now
  // gives 403 instead of 404.
  await signIn('13800000002')
  expect(await refusal(await ask('foreign'))).toMatchObject([403, { detail: { code: 'VIP_REQUIRED' } }])
})
