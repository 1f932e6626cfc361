/*
 * Checks the competence profile and its diagnosis against each other, through the same routes that
 * the page uses. The first test reads the profile, asks for a diagnosis and reads it again; the
 * second compares what a non-member may call.
 */
import { expect, test } from 'vitest'
import type { ClinicalThinking, CompetenceProfile } from '@/api/competence'
import { backend } from '../testing'

const { call, send, signIn } = backend()

const profile = async () => (await call<{ data: Required<CompetenceProfile> }>('/competence/profile/v2')).data

test('the profile adds up what was trained, and the diagnosis names only what the scores show', async () => {
  await signIn('13800000001')
  const before = await profile()
  // Reading the profile must not start a diagnosis by itself.
  expect(before.clinical_thinking).toBeNull()
  // Sides without a score fall out here, so the length of five also proves that none was missing.
  const scores = before.legacy.radar!.flatMap(({ score }) => score ?? [])
  expect(scores).toHaveLength(5)
  expect(before.overall_score).toBe(Math.round(scores.reduce((sum, score) => sum + score, 0) / 5))

  const { data } = await call<{ data: ClinicalThinking }>('/competence/profile/ensure-ai', {})
  const sides = before.groups.flatMap(({ dims }) => dims)
  expect(data.weak_points?.length).toBeGreaterThan(0)
  // the diagnosis looks at the latest work alone, so that its averages differ a little
  const weak = sides.filter(({ score }) => (score ?? 0) < 85).map(({ label }) => label)
  // The title of a weak point has to contain the label of at least one weak side; a title that
  // matches none leaves an empty list and fails.
  for (const { title } of data.weak_points ?? [])
    expect(weak.filter((label) => title.includes(label))).not.toEqual([])
  // The diagnosis was stored, and no work was added since, so it is not stale.
  expect(await profile()).toMatchObject({ clinical_thinking: data, ai_stale: false })
})

test('only the profile itself is for members', async () => {
  await signIn('13800000002')
  expect((await send('/competence/profile/v2')).status).toBe(403)
  expect((await send('/competence/profile/ensure-ai', {})).status).toBe(200)
})
