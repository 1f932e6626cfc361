/*
 * Checks which lists a kind of notification makes stale, how the channel follows store.user, and
 * when an order to log out is obeyed. Connect and disconnect are spies that do nothing, so no
 * socket opens; server events are played by calling the handlers that the mounted composable has
 * registered. u1 is signed in before anything is mounted, so the first connect in a test comes
 * from mounting and the later ones from the watcher.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, describe, expect, it, vi, type MockInstance } from 'vitest'
import { nextTick } from 'vue'
import { store } from '@/store'
import * as session from '@/store/session'
import { notificationSocket } from './socket'
import { refreshedAreas, useNotificationChannel } from './useNotificationChannel'

let connect: MockInstance<typeof notificationSocket.connect>
let disconnect: MockInstance<typeof notificationSocket.disconnect>
/**
 * Runs the handlers at once and in this thread; an event nobody listens to does nothing.
 */
const say = (event: string, payload?: unknown) =>
  notificationSocket.listeners.get(event)?.forEach((handler) => handler(payload as never))

/**
 * The composable needs a component around it for onUnmounted. The returned function must be called
 * at the end of a test, or its handlers and watcher would answer in the next one.
 */
function start() {
  const root = mount({ setup: () => useNotificationChannel(), render: () => null })
  return () => root.unmount()
}

beforeEach(() => {
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockReturnValue()
  connect = vi.spyOn(notificationSocket, 'connect').mockReturnValue()
  disconnect = vi.spyOn(notificationSocket, 'disconnect').mockReturnValue()
  localStorage.clear()
  store.logout()
  store.setUser({ id: 'u1', name: '魏然' })
})

it.each([
  ['consultation_ai_evaluation_completed', ['consultations']],
  ['medical_record_expert_evaluation_completed', ['medicalCases']],
  ['exam_ai_evaluation_completed', ['exams']],
  ['manual_evaluation_completed', ['consultations', 'medicalCases', 'exams']],
  ['assessment_ending_soon', ['assessments']],
  ['daily_wrong_exam_published', []],
])('%s makes %o out of date', (kind, areas) => {
  expect(refreshedAreas(kind)).toEqual(areas)
})

describe('the channel follows the user', () => {
  it('to another one, and away when a guest takes over in the same moment', async () => {
    const stop = start()
    expect(connect).toHaveBeenLastCalledWith('u1', 'web')
    say('init', { unread_count: 5 })
    store.setUser({ id: 'u2', name: '何川' })
    await nextTick()
    expect(disconnect).toHaveBeenCalledOnce()
    expect(connect).toHaveBeenLastCalledWith('u2', 'web')
    expect(store.unreadNotificationCount).toBe(0)
    // Both changes fall into one tick, so the watcher runs once, from u2 straight to the guest: a
    // second disconnect, and no third connect.
    store.logout()
    store.loginAsGuest()
    await nextTick()
    expect(disconnect).toHaveBeenCalledTimes(2)
    expect(connect).toHaveBeenCalledTimes(2)
    stop()
  })

  it('opens anew for the same user with the token stored by then', async () => {
    vi.useFakeTimers()
    const stop = start()
    store.setUser({ id: 'u1', name: '魏然', phone: '13800000009' })
    await nextTick()
    // The old connection is closed at once, while the only connect so far is the one from
    // mounting; the next waits 500 ms.
    expect([disconnect.mock.calls.length, connect.mock.calls.length]).toEqual([1, 1])
    vi.advanceTimersByTime(500)
    expect(connect).toHaveBeenCalledTimes(2)
    stop()
    vi.useRealTimers()
  })
})

it.each([
  ['running', []],
  ['fresh', []],
  ['settled', [['您的账号已在其他设备登录']]],
] as const)('an order to end a %s login', (age, ended) => {
  vi.spyOn(session, 'loginAge').mockReturnValue(age)
  // The reset drops the calls of the row before, so the list compared below belongs to this age
  // alone. The payload has no message, hence the default text.
  const end = vi.spyOn(session, 'sessionEnded').mockReset().mockResolvedValue()
  const stop = start()
  say('force_logout', {})
  expect(end.mock.calls).toEqual(ended)
  stop()
})
