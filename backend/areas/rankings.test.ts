/*
 * Checks the boards against each other and against the reader's own position, then checks what
 * anonymity hides. The helper rows fetches one board as whoever is signed in, so signing in as
 * somebody else changes the view that is tested.
 */
import { expect, test } from 'vitest'
import type { RankingList, RankingPosition } from '@/api/ranking'
import { LIN } from '../core'
import { backend } from '../testing'

const { call, signIn } = backend()

/**
 * The large page size is meant to bring a whole board at once, since order and places are judged
 * across all of it.
 */
const rows = async (path: string) =>
  (await call<{ data: Required<RankingList> }>(`/rankings/${path}?page_size=100`)).data.rankings

test('boards are in order, and everybody’s own place is where they stand', async () => {
  await signIn('13800000001')
  const boards = [await rows('national'), await rows('organization/org1'), await rows('weekly')]
  // The third board is the weekly one, so it is judged by period_credits and the others by the
  // total.
  const figures = boards.map((entries, index) =>
    entries.map(({ total_credits, period_credits }) => (index === 2 ? period_credits : total_credits) ?? 0),
  )
  for (const credits of figures) expect(credits).toEqual(credits.toSorted((a, b) => b - a))
  expect(boards[0]!.length).toBeGreaterThanOrEqual(60)
  const { data } = await call<{ data: RankingPosition }>(`/rankings/my-position/${LIN}`)
  // A person missing from a board would give 0 here but null from the route, so this also demands
  // a place on all three.
  expect([data.national_rank, data.organization_rank, data.weekly_rank]).toEqual(
    boards.map((entries) => entries.findIndex(({ user_id }) => user_id === LIN) + 1),
  )
})

test('the name and id of somebody anonymous reach nobody else', async () => {
  await signIn('13800000001')
  await call(`/rankings/settings/${LIN}`, { display_mode: 'anonymous' }, 'PUT')
  // Finding the row by the real id shows that people still recognise themselves, even though their
  // name is blanked.
  const own = (await rows('national')).find(({ user_id }) => user_id === LIN)
  expect(own).toMatchObject({ is_anonymous: true, user_name: '' })
  await signIn('13800000002')
  // Searches the whole text of each reply, so a leak through any field would fail, not just one
  // through the name or id.
  for (const board of ['national', 'organization/org1', 'weekly'])
    expect(JSON.stringify(await rows(board))).not.toMatch(/林知远|u1001/)
})
