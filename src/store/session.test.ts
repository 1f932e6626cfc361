/*
 * Checks how a session begins, ages, ends and is patched, and how a guest's tries are counted.
 * Push service, server call, router and dialog are mocks, while the store and localStorage are
 * real, so the results are read from there. Timers and clock are faked in every test, which lets
 * waits of seconds pass at once.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { alertDialog } from '@/ui/dialog'
import { store } from '.'
import { trialsLeft } from './guestLimits'
import {
  beginSession,
  loginAge,
  loginStarts,
  patchSessionUser,
  sessionEnded,
  signOut,
  type AcceptedLogin,
} from './session'

/**
 * vi.mock is moved above the imports, so the objects its factories use must be hoisted as well.
 */
const push = vi.hoisted(() => ({ onUserLogin: vi.fn(), onUserLogout: vi.fn() }))
const logoutThisDevice = vi.hoisted(() => vi.fn())
const router = vi.hoisted(() => ({ push: vi.fn(async () => undefined) }))
vi.mock('@/native/push', () => ({ pushService: push }))
vi.mock('@/api/user', () => ({ userAPI: { logoutThisDevice } }))
vi.mock('@/app/router', () => ({ router }))
vi.mock('@/ui/dialog', () => ({ alertDialog: vi.fn() }))

const ACCEPTED: AcceptedLogin = {
  loginToken: 'fresh',
  userId: 'u1',
  user: { name: 'weiran', phone: '13800000009', organization_id: 'org1' },
}
const GRACE = 'loginGraceStart'

beforeEach(() => {
  vi.useFakeTimers()
  // Storage is emptied before the reset, because $reset builds the state from storage again and
  // would bring the last user back.
  localStorage.clear()
  store.$reset()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.clearAllMocks()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

describe('a session begins', () => {
  it('with the token before the user, and waits for no push service', async () => {
    vi.stubGlobal('Capacitor', { getPlatform: () => 'ios', isNativePlatform: () => true })
    // A promise that never settles: the session must stand although the push service doesn't
    // answer.
    push.onUserLogin.mockReturnValue(new Promise(() => undefined))
    const steps: string[] = []
    const stop = store.$onAction(({ name }) => void steps.push(name))
    beginSession(ACCEPTED)
    stop()
    // In this order, whoever reacts to the new user already finds the token.
    expect(steps).toEqual(['setLoginToken', 'setUser'])
    expect(store.user).toMatchObject({ id: 'u1', type: 'user', display_name: '', organizationId: 'org1' })
    const { loginTime = 0, expireTime } = JSON.parse(localStorage.getItem('user') ?? '') as Record<
      string,
      number
    >
    expect(expireTime).toBe(loginTime + 2_592_000_000)
    // The push module is loaded on demand, so its call comes after beginSession has returned.
    await vi.waitFor(() => expect(push.onUserLogin).toHaveBeenCalledWith('u1'))
  })

  it('with the stored token when the reply brings none', () => {
    store.setLoginToken('known')
    beginSession({ ...ACCEPTED, loginToken: undefined })
    expect(localStorage.getItem('loginToken')).toBe('known')
  })
})

describe('the age of a login', () => {
  it.each<[string, { started?: number; done?: number }, string]>([
    ['10 s after it began', { started: 10_000 }, 'running'],
    ['4 s after it succeeded', { started: 20_000, done: 4000 }, 'fresh'],
    ['20 s after it succeeded', { started: 21_000, done: 20_000 }, 'settled'],
    ['without a trace of it', {}, 'settled'],
    ['with a clock that was set back', { started: -60_000, done: -50_000 }, 'settled'],
  ])('%s', (_, { started, done }, age) => {
    // Both figures say how many milliseconds ago something happened. A negative one lies in the
    // future, and such a stamp must not count as a recent login.
    if (started) localStorage.setItem(GRACE, String(Date.now() - started))
    if (done) localStorage.setItem('user', JSON.stringify({ id: 'u1', loginTime: Date.now() - done }))
    expect(loginAge()).toBe(age)
  })

  it('counts as running until five seconds after the latest attempt has its answer', () => {
    // The first attempt is answered at once and would clear the mark at 5 s. The second begins at
    // 3 s and must call that off: at 23 s the mark is still there, and it goes exactly 5 s after
    // the second answer.
    loginStarts()()
    vi.advanceTimersByTime(3000)
    const answered = loginStarts()
    vi.advanceTimersByTime(20_000)
    expect(localStorage.getItem(GRACE)).not.toBeNull()
    answered()
    vi.advanceTimersByTime(4999)
    expect(localStorage.getItem(GRACE)).not.toBeNull()
    vi.advanceTimersByTime(1)
    expect(localStorage.getItem(GRACE)).toBeNull()
  })
})

describe('signing out', () => {
  it('tells push service and server while the session still stands, then forgets the user', async () => {
    vi.stubGlobal('Capacitor', { getPlatform: () => 'ios', isNativePlatform: () => true })
    beginSession(ACCEPTED)
    const steps: string[] = []
    // Notes the token stored at the moment of the call, so 'push fresh' shows that the session had
    // not been cleared yet.
    const step = (name: string) => async () =>
      void steps.push(`${name} ${localStorage.getItem('loginToken')}`)
    push.onUserLogout.mockImplementationOnce(step('push'))
    logoutThisDevice.mockImplementationOnce(step('server'))
    await signOut()
    expect(steps).toEqual(['push fresh', 'server fresh'])
    expect([store.user, localStorage.getItem('loginToken')]).toEqual([null, null])
    expect(router.push).toHaveBeenCalledWith(expect.objectContaining({ path: '/' }))
  })

  it.each<[string, () => Promise<unknown>]>([
    ['refuses', () => Promise.reject(new Error('offline'))],
    ['never answers', () => new Promise(() => undefined)],
  ])('works when the server %s', async (_, answer) => {
    beginSession(ACCEPTED)
    logoutThisDevice.mockImplementationOnce(answer)
    const left = signOut()
    // The clock is moved before the promise is awaited; with fake timers standing still, waiting
    // for a server that never answers would hang.
    await vi.advanceTimersByTimeAsync(5000)
    await left
    expect(store.user).toBeNull()
  })

  it('leaves alone who has signed in meanwhile', async () => {
    beginSession(ACCEPTED)
    // Another user signs in while the server is being told, so the sign-out of u1 must not clear
    // u2.
    logoutThisDevice.mockImplementationOnce(async () => beginSession({ ...ACCEPTED, userId: 'u2' }))
    await signOut()
    expect(store.userId).toBe('u2')
  })
})

it('explains the end of a session once, and leads to the login also without the explanation', async () => {
  beginSession(ACCEPTED)
  vi.mocked(alertDialog).mockRejectedValueOnce(new Error('no dialog'))
  // Two calls at the same time share one dialog and one way to the login, even though the dialog
  // fails.
  await Promise.all([sessionEnded('登录已过期'), sessionEnded('登录已过期')])
  expect(store.user).toBeNull()
  expect(alertDialog).toHaveBeenCalledOnce()
  expect(router.push).toHaveBeenCalledExactlyOnceWith({ path: '/login', replace: true })
  // Once the first ending is over, a later one is explained again.
  await sessionEnded('登录已过期')
  expect(alertDialog).toHaveBeenCalledTimes(2)
})

it('patches only the user who was asked about, and only with news', () => {
  beginSession(ACCEPTED)
  const set = vi.spyOn(store, 'setUser')
  // Neither call may reach setUser: the first brings the name already known, the second means a
  // user who isn't signed in.
  patchSessionUser('u1', { name: 'weiran' })
  patchSessionUser('u2', { name: 'somebody else' })
  expect(set).not.toHaveBeenCalled()
  patchSessionUser('u1', { name: '魏然' })
  expect(store.userName).toBe('魏然')
})

it('counts a guest’s tries down to none', () => {
  // With a limit of 3 each, 3 used leaves 0 and 2 leaves 1; 5 would give -2 and is held at 0.
  store.$patch({ guestConsultationCount: 3, guestMedicalCaseCount: 2, guestExamCount: 5 })
  expect((['consultations', 'medicalCases', 'exams'] as const).map(trialsLeft)).toEqual([0, 1, 0])
})
