/*
 * Drives the router and the store through stub pages to check two things: where a page is scrolled
 * when it opens, and which page instances survive a logout or a change of user. Each stub logs its
 * refreshes and its unmounting in one shared record, which is emptied before the step being
 * measured. Router and store are module-wide, so the second test starts from the state the first
 * one left.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, onUnmounted } from 'vue'
import { pinia, store } from '@/store'
import { useRefreshSignal } from '@/store/useRefreshSignal'
import App from './App.vue'
import { router } from './router'

/**
 * Hoisted because the mock factories run before the ordinary statements of this module and need
 * the record.
 */
const seen = vi.hoisted(() => ({ reloaded: [] as string[], destroyed: [] as string[] }))

vi.mock('./RootServices.vue', () => ({ __esModule: true, default: () => null }))
vi.mock('./gates/FirstRun.vue', () => ({ __esModule: true, default: () => null }))
vi.mock('./routes', () => {
  const page = (name: string) =>
    defineComponent({
      name,
      setup() {
        useRefreshSignal('exams', () => seen.reloaded.push(name))
        onUnmounted(() => seen.destroyed.push(name))
        return () => h('input', { 'data-page': name })
      },
    })
  // Exam and ExamTimed are separate components that share the name ExamPage, so that name can
  // appear twice in a record.
  return {
    routes: ['Home', 'Login', 'HomeDashboard', 'Consultation', 'Exam', 'ExamTimed', 'Profile'].map(
      (name) => ({
        path: name === 'Home' ? '/' : `/${name}`,
        name,
        component: page(`${name.replace('Timed', '')}Page`),
        meta: { requiresAuth: name !== 'Home' && name !== 'Login' },
      }),
    ),
  }
})

const user = (id: string) => ({ id, name: id, phone: '13800000001' })
const field = () => document.querySelector<HTMLInputElement>('[data-page]')!

async function open(name: string) {
  await router.push({ name })
  await flushPromises()
}
async function refreshExams() {
  seen.reloaded.length = 0
  store.triggerRefresh('exams')
  // Moves the faked clock on, so that a refresh waiting on a timer also lands in the record.
  await vi.advanceTimersByTimeAsync(1000)
  return seen.reloaded
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }))

it('opens a tab where it was left and any other page at its top', async () => {
  const scrollTo = vi.spyOn(window, 'scrollTo').mockImplementation(() => undefined)
  store.setUser(user('u1'))
  await open('Consultation')
  // This offset is in place when Consultation is left, so 400 is what its return must restore,
  // while Profile opens at 0.
  vi.spyOn(window, 'scrollY', 'get').mockReturnValue(400)
  await open('Profile')
  await open('Consultation')
  expect(scrollTo.mock.calls.slice(-2)).toEqual([[{ top: 0 }], [{ top: 400 }]])
})

it('keeps what was typed for its owner and nobody else', async () => {
  store.setUser(user('u1'))
  createApp(App).use(router).use(pinia).mount(document.body)
  for (const name of ['Consultation', 'Exam', 'ExamTimed']) {
    await open(name)
    field().value = `typed on ${name}`
  }
  await open('Consultation')
  expect(field().value).toBe('typed on Consultation')

  // the login expires and the same person comes back
  store.logout()
  await open('Login')
  store.setUser(user('u1'))
  await open('Consultation')
  expect(field().value).toBe('typed on Consultation')
  // Hidden pages answer too: all three instances outlived the logout because the same person
  // returned.
  expect(await refreshExams()).toEqual(['ConsultationPage', 'ExamPage', 'ExamPage'])

  store.logout()
  await open('Login')
  seen.destroyed.length = 0
  store.setUser(user('u2'))
  await open('ExamTimed')
  // The record was emptied with Login open, so the first user's pages are destroyed only after
  // that, once u2 is in.
  expect(seen.destroyed).toEqual(['ConsultationPage', 'ExamPage', 'ExamPage', 'LoginPage'])
  expect(field().value).toBe('')
  // Only the new ExamTimed instance is left to answer.
  expect(await refreshExams()).toEqual(['ExamPage'])
})
