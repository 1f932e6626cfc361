/*
 * Runs the scale and orders routes against the test backend, from starting a talk to its score.
 * The tests get a fresh sign-in and start their own talk, so that messages from one do not show in
 * another's history.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ScaleCatalog } from '@/api/consultation'
import { backend } from '../testing'

const { call, send, signIn } = backend()
beforeEach(() => signIn('13800000001'))
// The first test fakes the clock; without this the next one would wait on timers that nobody
// advances.
afterEach(() => void vi.useRealTimers())

async function start() {
  const request = { doctorId: 'u1001', department: '外科', symptom: '急性阑尾炎', mode: 'text' }
  const { consultationId } = await call<{ consultationId: string }>('/consultation/start', request)
  return { consultationId }
}

it('scores a talk that has a scale and orders in it', async () => {
  const talk = await start()
  const order = { name: '头孢曲松', dose: '2 g', route: '静脉滴注', frequency: '每日一次' }
  // The blank treatment must vanish and the other one lose its spaces, which is why the expected
  // list holds a single trimmed entry.
  const results = [
    await call('/consultation/scale', { ...talk, scale_id: 'nrs', answers: [6] }),
    await call('/consultation/orders', { ...talk, medications: [order], treatments: [' 禁食 ', ' '] }),
  ]
  expect(results).toMatchObject([
    { message: { kind: 'scale', payload: { total: 6, max_total: 10, band: { label: '中度疼痛' } } } },
    { message: { kind: 'orders', payload: { medications: [order], treatments: ['禁食'] } } },
  ])
  // From here time moves only when the test advances it. The end route therefore has to reply
  // without waiting on a timer, and the score arrives during the ten seconds below.
  vi.useFakeTimers()
  await call('/consultation/end', talk)
  await vi.advanceTimersByTimeAsync(10_000)
  // Three lines are the patient's opening one, the scale and the orders.
  expect(await call(`/consultation/detail/${talk.consultationId}`)).toMatchObject({
    data: { ai_score: expect.any(Number) as number, chat_history: { length: 3 } },
  })
})

it('weighs several answers and taken points, and refuses answers that the scale does not have', async () => {
  const talk = await start()
  const scale = (answers: unknown) => send('/consultation/scale', { ...talk, scale_id: 'wells-dvt', answers })
  // The items score 2, 1 and -2, so the total is 1. The first takes two options at once, and the
  // last takes points away.
  expect(await (await scale([[2, 0], [4], 1])).json()).toMatchObject({
    message: {
      payload: {
        total: 1,
        max_total: 9,
        band: { label: '中度可能' },
        items: [{ score: 2 }, {}, { score: -2 }],
      },
    },
  })
  // In turn: the last answer missing, an option chosen twice, a bare number where a list is due,
  // an option out of range, nothing chosen, and no list at all.
  for (const answers of [[[0], [4]], [[0, 0], [4], 1], [0, [4], 1], [[9], [4], 1], [[], [4], 1], 'x'])
    expect((await scale(answers)).status).toBe(422)
})

it('has a band for the lowest total of every scale', async () => {
  const talk = await start()
  const { scales = [] } = await call<ScaleCatalog>('/consultation/scale-catalog')
  const lowest = await Promise.all(
    scales.map(({ id, items }) => {
      // An option without a score counts as 0. An item with several choices still gets one,
      // because an empty choice would be refused.
      const answers = items.map(({ multi, options = [] }) => {
        const scores = options.map(({ score = 0 }) => score)
        const option = scores.indexOf(Math.min(...scores))
        return multi ? [option] : option
      })
      return call('/consultation/scale', { ...talk, scale_id: id, answers })
    }),
  )
  // Without this an empty catalogue would pass, as the loop below would check nothing.
  expect(lowest.length).toBeGreaterThan(0)
  for (const result of lowest)
    expect(result).toMatchObject({
      message: { payload: { band: { label: expect.any(String) as string } } },
    })
})
