import { beforeEach, describe, expect, it, vi } from 'vitest'
import { normalizePayload } from './pushTap'

const post = vi.hoisted(() => vi.fn<(path: string, body: object, options?: object) => Promise<object>>())
vi.mock('@/net/http', () => ({ request: { post } }))

const WEI = { id: 'u-1', name: '魏然', type: 'user' as const }

it.each([
  [{}, '', {}],
  [{ title: 'a', body: 'b', aps: {}, sound: '', badge: 1, hasPending: true }, '', {}],
  [{ notification_type: 'rank_promoted', title: 'a', order_id: 7 }, 'rank_promoted', { order_id: 7 }],
  [{ type: 'credit_earned' }, 'credit_earned', {}],
  [{ title: 'a', extras: { type: 'credit_earned', url: '/credits' } }, 'credit_earned', { url: '/credits' }],
  [{ type: 'x', extras: { audience: 'admin' } }, 'x', { audience: 'admin' }],
])('reads the payload %o', (payload, kind, extras) => {
  const read = normalizePayload(payload)
  expect(read.notification_type).toBe(kind)
  expect(read.extras).toMatchObject(extras)
  expect(Object.keys(read.extras).filter((name) => ['title', 'aps', 'extras'].includes(name))).toEqual([])
})

describe('the device and its user', () => {
  beforeEach(() => {
    vi.resetModules()
    vi.useFakeTimers()
    localStorage.clear()
    post.mockReset().mockResolvedValue({ success: true })
    for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockReturnValue()
  })

  async function start(bridges: Record<string, object>, platform = 'android') {
    vi.unstubAllGlobals()
    vi.stubGlobal('Capacitor', {
      getPlatform: () => platform,
      isNativePlatform: () => true,
      Plugins: bridges,
    })
    for (const [name, bridge] of Object.entries(bridges)) vi.stubGlobal(name, bridge)
    const { store } = await import('@/store')
    const { pushService } = await import('./push')
    return { store, pushService }
  }

  it('reads a token that never comes eleven times, and one that comes late registers once', async () => {
    const getPushToken = vi.fn<() => string>(() => '')
    const { store, pushService } = await start({ AndroidPush: { getPushToken } })
    store.setUser(WEI)
    await pushService.initialize()
    await vi.advanceTimersByTimeAsync(164_000)
    expect(getPushToken).toHaveBeenCalledTimes(10)
    await vi.advanceTimersByTimeAsync(600_000)
    expect(getPushToken).toHaveBeenCalledTimes(11)
    getPushToken.mockReturnValue('{"token":"t","channel":"mipush"}')
    await pushService.onUserLogin(WEI.id)
    expect(post.mock.calls).toEqual([
      ['/push/register', { push_token: 't', channel: 'mipush', platform: 'android' }],
    ])
  })

  it('keeps a token until somebody signs in', async () => {
    const { store, pushService } = await start({
      AndroidPush: { getPushToken: () => '{"token":"t","channel":"mipush"}' },
    })
    await pushService.initialize()
    expect(post).not.toHaveBeenCalled()
    expect(localStorage.getItem('pendingPushToken')).toBe('{"token":"t","channel":"mipush"}')
    store.setUser(WEI)
    await pushService.onUserLogin(WEI.id)
    expect(post).toHaveBeenCalledOnce()
    expect(localStorage.getItem('pendingPushToken')).toBeNull()
  })

  it('withdraws one logout once, in the name of who left, and leaves the next user alone', async () => {
    const jpush = {
      getRegistrationId: () => 'r1',
      setAlias: vi.fn<(alias: string) => void>(),
      clearAlias: vi.fn<() => void>(),
    }
    const { store, pushService } = await start({ AndroidJPush: jpush })
    store.setUser(WEI)
    await pushService.onUserLogin(WEI.id)
    expect(jpush.setAlias).toHaveBeenCalledWith('u_1')
    expect(post).toHaveBeenLastCalledWith('/push/register', { registration_id: 'r1', platform: 'android' })

    post.mockClear()
    store.setUser(null)
    const leaving = { userId: WEI.id, loginToken: 'old' }
    await Promise.all([pushService.onUserLogout(leaving), pushService.onUserLogout(leaving)])
    expect(post.mock.calls).toEqual([
      [
        '/push/unregister',
        { platform: 'android' },
        { headers: { 'X-User-ID': 'u-1', 'X-Login-Token': 'old' }, _skipAuthErrorHandling: true },
      ],
    ])
    expect(jpush.clearAlias).toHaveBeenCalledOnce()

    vi.advanceTimersByTime(4000)
    store.setUser({ ...WEI, id: 'u-2' })
    await pushService.onUserLogout(leaving)
    expect(post).toHaveBeenCalledOnce()
    expect(jpush.clearAlias).toHaveBeenCalledOnce()
  })

  it('does nothing in a plain browser', async () => {
    const { pushService } = await start({}, 'web')
    expect(await pushService.initialize()).toBeUndefined()
    await pushService.onUserLogin('u1')
    expect(post).not.toHaveBeenCalled()
  })
})
