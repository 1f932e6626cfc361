/*
 * Checks the navigation tree through short addresses such as "MedicalCase?tab=history", which are
 * turned into the name and query the tree reads. Swipe targets are turned back into such strings,
 * so each row shows the whole journey.
 */
import { expect, it } from 'vitest'
import { getChildNavTarget, getSwipeTarget, getTabLeaves, getTabPath } from './navTree'

/**
 * Without a "?" the search is undefined, which gives an empty query.
 */
const at = (address: string) => {
  const [name, search] = address.split('?')
  return { name, query: Object.fromEntries(new URLSearchParams(search)) }
}
/**
 * A null target passes through as null, so a row can say that a swipe leads nowhere.
 */
const shown = (target: ReturnType<typeof getSwipeTarget>) =>
  target && `${target.navType} ${target.to.name}?${new URLSearchParams(target.to.query as never)}`

it.each([
  // page, swipe to the left, swipe to the right
  ['HomeDashboard', null, null],
  ['Consultation', 'route MedicalCase?tab=write', null],
  ['MedicalCase', 'query MedicalCase?tab=history', 'route Consultation?'],
  ['MedicalCase?tab=history&from=x', 'route Exam?', 'query MedicalCase?tab=write&from=x'],
  ['Exam', null, 'route MedicalCase?tab=history'],
  ['MyAssessments', null, null],
  ['Community', 'query Community?tab=discussion', null],
  ['Community?tab=discussion', 'route Market?', 'query Community?tab=news'],
  ['Market?category=3', 'route Community?tab=announcement', 'route Community?tab=discussion'],
  ['Community?tab=announcement', null, 'route Market?'],
  ['ConsultationDetail', null, null],
])('swipes from %s', (address, left, right) => {
  expect(shown(getSwipeTarget(at(address), 'left'))).toBe(left)
  expect(shown(getSwipeTarget(at(address), 'right'))).toBe(right)
})

it.each([
  ['HomeDashboard', 'home'],
  ['Consultation', 'training consultation'],
  ['MedicalCase', 'training case write'],
  ['MedicalCase?tab=history', 'training case history'],
  ['Department', 'training'],
  ['Community?tab=discussion', 'community discuss'],
  ['Community?tab=unknown', 'community news'],
  ['PostDetail', 'community news'],
  ['Market?tab=discussion', 'community market'],
  ['DiseaseMode', ''],
  ['', ''],
])('finds the way to %s', (address, path) => {
  expect(
    getTabPath(at(address))
      .map((node) => node.key)
      .join(' '),
  ).toBe(path)
})

it('keeps the query on a sub-tab and drops it on another page', () => {
  // Picks the third and fourth child by position, so it depends on the order of the community's
  // children.
  const [, , market, notice] = getTabPath(at('Community'))[0]!.children!
  const here = at('Community?tab=news&q=心电图')
  expect(getChildNavTarget(notice, here)).toEqual(at('Community?tab=announcement&q=心电图'))
  expect(getChildNavTarget(market, here)).toEqual({ name: 'Market' })
  // One leaf each for home, assessment and mine, four for training and four for community.
  expect(getTabLeaves()).toHaveLength(11)
})
