/*
 * Tests the pending-assessment check together with the real banner, router and store; only the API
 * modules are replaced. Each test sets what the server object answers, mounts a host page and
 * moves fake time on until the check has run. What counts is the text the page then shows.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { AssessmentBanner } from '@/features/assessments'
import { store } from '@/store'
import { usePendingAssessments } from './usePendingAssessments'

/**
 * vi.mock factories are lifted above the imports, so the object they use must be hoisted too. They
 * read its fields at each call, which lets a test change the answers halfway.
 */
const server = vi.hoisted(() => ({
  notifications: [] as object[],
  attempts: [] as object[],
  assessment: null as (() => Promise<object>) | null,
}))

vi.mock('@/api/call', () => ({
  quietNetwork: {},
  get: async () => ({ data: { items: server.notifications } }),
}))
vi.mock('@/api/assessment', () => ({
  assessmentAPI: {
    getMyList: async () => ({ data: { items: server.attempts } }),
    getSummary: () => server.assessment!(),
  },
}))

const tomorrow = new Date(Date.now() + 86_400_000).toISOString()
const notice = (id: string, name: string) => ({
  notification_type: 'assessment_scheduled',
  created_at: new Date().toISOString(),
  extras: { assessment_id: id, assessment_name: name, start_time: tomorrow, end_time: tomorrow },
})
const user = { id: 'u1', name: '林知远' }

/** The banner in a page that feeds it as the app's root does. */
function start() {
  const Host = defineComponent(() => {
    const banner = ref(null)
    const shown = ref(false)
    // isShown reads the ref that the banner's own update event sets, so the check knows when a
    // banner is already up.
    usePendingAssessments(banner, () => shown.value)
    return () =>
      h(AssessmentBanner, { ref: banner, 'onUpdate:visible': (now: boolean) => (shown.value = now) })
  })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:all(.*)', component: Host }],
  })
  return mount(Host, { global: { plugins: [router] } })
}
/**
 * Advancing fires the timers along the way, and the flush lets the remaining promises and renders
 * settle before the test looks.
 */
async function minutes(count: number) {
  await vi.advanceTimersByTimeAsync(count * 60_000)
  await flushPromises()
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  store.setUser({ ...user })
  Object.assign(server, {
    notifications: [notice('a1', '出科考核')],
    attempts: [],
    assessment: async () => ({}),
  })
  // Vitest runs a function returned from beforeEach as clean-up after the test.
  return () => vi.useRealTimers()
})

it('passes over what was handed in and announces the next', async () => {
  server.notifications.push(notice('a2', '技能考核'))
  // "grading" counts as handed in, so a1 is skipped and a2, next in the list, is announced.
  server.attempts = [{ assessment_id: 'a1', status: 'grading' }]
  const page = start()
  await minutes(1)
  expect(page.text()).toContain('技能考核')
})

it('hides on signing out and announces again to the same person', async () => {
  const page = start()
  await minutes(1)
  expect(page.text()).toContain('出科考核')
  store.logout()
  await flushPromises()
  expect(page.text()).toBe('')
  store.setUser({ ...user })
  // The page stays mounted, so the check that follows a start doesn't come again; the one-minute
  // interval brings the next.
  await minutes(2)
  expect(page.text()).toContain('出科考核')
})

it('drops an answer that comes after somebody else has signed in', async () => {
  let answer = (_facts: object) => {}
  // Holds getSummary open until the test itself calls answer.
  server.assessment = () => new Promise((done) => (answer = done))
  const page = start()
  // Half a minute is past the first check at two seconds but before the interval's first run at
  // sixty.
  await minutes(0.5)
  // Emptied so that a new check for u2 would find nothing, and any text could come only from the
  // late answer.
  server.notifications = []
  store.setUser({ ...user, id: 'u2' })
  answer({ name: '别人的考核' })
  await flushPromises()
  expect(page.text()).toBe('')
})
