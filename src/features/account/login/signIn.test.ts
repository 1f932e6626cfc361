import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { LoginResult } from '@/api/user'
import { notificationSocket } from '@/notifications/socket'
import { store } from '@/store'
import { enterSession, requestLogin } from './signIn'

const pushLogin = vi.hoisted(() => vi.fn<(userId: string) => Promise<void>>())
vi.mock('@/native/push', () => ({ pushService: { onUserLogin: pushLogin } }))

const ACCEPTED: LoginResult = {
  success: true,
  loginToken: 'fresh',
  userId: 'u1',
  user: { name: 'weiran', phone: '13800000009', organization_id: 'org1' },
}
const GRACE = 'loginGraceStart'

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('closes the channel, marks the login, asks, and stores the token before the user', async () => {
  const steps: string[] = []
  vi.spyOn(notificationSocket, 'isConnected').mockReturnValue(true)
  vi.spyOn(notificationSocket, 'disconnect').mockImplementation(() => void steps.push('channel closed'))
  vi.stubGlobal('Capacitor', { getPlatform: () => 'ios', isNativePlatform: () => true })
  pushLogin.mockReturnValue(new Promise(() => undefined))
  const stop = store.$onAction(({ name }) => void steps.push(name))

  const reply = await requestLogin(async () => {
    steps.push(localStorage.getItem(GRACE) === String(Date.now()) ? 'marked, asked' : 'asked')
    return ACCEPTED
  })
  enterSession(reply)
  stop()

  expect(steps).toEqual(['channel closed', 'marked, asked', 'setLoginToken', 'setUser'])
  expect(store.user).toMatchObject({ id: 'u1', type: 'user', display_name: '', organizationId: 'org1' })
  const { loginTime = 0, expireTime } = JSON.parse(localStorage.getItem('user') ?? '') as Record<
    string,
    number
  >
  expect(expireTime).toBe(loginTime + 2_592_000_000)
  await vi.waitFor(() => expect(pushLogin).toHaveBeenCalledWith('u1'))
})

it('keeps the stored token when the reply brings none', () => {
  store.setLoginToken('known')
  enterSession({ ...ACCEPTED, loginToken: undefined })
  expect(localStorage.getItem('loginToken')).toBe('known')
})

it('keeps the mark until five seconds after the latest attempt has settled', async () => {
  const fail = () => Promise.reject(new Error('offline'))
  await expect(requestLogin(fail)).rejects.toThrow('offline')
  vi.advanceTimersByTime(3000)

  let settle = () => {}
  const second = requestLogin(() => new Promise((resolve) => (settle = () => resolve(ACCEPTED))))
  vi.advanceTimersByTime(20_000)
  expect(localStorage.getItem(GRACE)).not.toBeNull()
  settle()
  await second
  vi.advanceTimersByTime(4999)
  expect(localStorage.getItem(GRACE)).not.toBeNull()
  vi.advanceTimersByTime(1)
  expect(localStorage.getItem(GRACE)).toBeNull()
})
