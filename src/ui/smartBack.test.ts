/*
 * Tests where the back button leads and which page names outlast a restart. For the first, a
 * throwaway page calls goBack during setup, with history.state set beforehand and a fake router
 * and route provided. For the second, the module is loaded afresh over prepared storage, because
 * it reads the stored names once, while it is being evaluated.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { routeLocationKey, routerKey } from 'vue-router'
import { useSmartBack } from './smartBack'

const OWNERS_KEY = 'yqz_page_back_owners'

test.each([
  { history: { back: '/home' }, fallback: '/mine', goes: 'back' },
  { history: { back: '/home', fromNotify: true }, fallback: '/mine', goes: '/mine' },
  { history: { back: '/home', fromNotify: true }, parent: '/exam', goes: '/exam' },
  { history: { back: null }, fallback: '', parent: '/exam', goes: '/exam' },
  { history: null, goes: '/' },
])('from $history with fallback $fallback and parent $parent it goes $goes', async (page) => {
  // back() returns a word so that its results and the targets of replace() fit into one list; an
  // extra navigation of either sort would fail the comparison.
  const router = { back: vi.fn(() => 'back'), replace: vi.fn() }
  history.replaceState(page.history, '')
  const Page = defineComponent(() => {
    useSmartBack().goBack(page.fallback)
    return () => null
  })
  const route = { meta: { parent: page.parent } }
  mount(Page, { global: { provide: { [routerKey as symbol]: router, [routeLocationKey as symbol]: route } } })
  await nextTick()
  expect([
    ...router.back.mock.results.map(({ value }) => value),
    ...router.replace.mock.calls.flat(),
  ]).toEqual([page.goes])
})

/**
 * Storage has to be filled before the import, and without the reset the import would hand back the
 * copy already loaded.
 */
async function owners(stored: unknown) {
  localStorage.setItem(OWNERS_KEY, JSON.stringify(stored))
  vi.resetModules()
  return import('./smartBack')
}

beforeEach(() => localStorage.clear())

test('page-back owners survive a restart of the same build only', async () => {
  const same = await owners({ v: '2.0.111', names: ['Profile'] })
  expect([...same.pageBackOwners.value]).toEqual(['Profile'])

  const newer = await owners({ v: '2.0.110', names: ['Profile'] })
  // The old build's "Profile" is dropped, the second "Ranking" changes nothing and undefined is no
  // name.
  for (const name of ['Ranking', 'Ranking', undefined]) newer.registerPageBack(name)
  expect([...newer.pageBackOwners.value]).toEqual(['Ranking'])
  expect(JSON.parse(localStorage.getItem(OWNERS_KEY)!)).toEqual({ v: '2.0.111', names: ['Ranking'] })
})
