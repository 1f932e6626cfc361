/*
 * Runs the store against the test environment's storage: whom it finds at start-up, what a logout
 * leaves behind, what happens when the disk is full, and how the upgrade gate and the refresh
 * signals react. `start` fills the storage and sets the platform first and imports the store
 * afterwards, so the module meets these values however early it reads them. The tests then call
 * store actions and compare the state with what lies in storage. The tests for a full disk swap
 * `localStorage` for a stub after the start and keep the real one at hand as `disk`.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'

const WEI = { id: 'u1', name: '魏然', type: 'user' as const }

async function start(stored: Record<string, unknown> = {}, platform = 'web') {
  // Without the reset, `import('.')` would hand back the module of the previous test, with its
  // state.
  vi.resetModules()
  localStorage.clear()
  // Strings go in as they are, so that the flag `true` and the broken text `{"id":` reach the
  // store unquoted; everything else is stored as JSON.
  for (const [key, value] of Object.entries(stored))
    localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value))
  vi.stubGlobal('Capacitor', { getPlatform: () => platform })
  const { store } = await import('.')
  return store
}

// This also takes away a `localStorage` stub that an earlier test left behind; it has to happen
// before `start`, whose `clear` must reach the real storage.
beforeEach(() => vi.unstubAllGlobals())

describe('who is here at start-up', () => {
  const guest = (id: string) => ({ id, name: '体验用户', phone: '', type: 'guest' })
  // A row holds its name, the stored entries, the platform and the user expected. The same
  // `guest_7` gives a guest on the web but nobody on Android. The old `isGuest` flag turns a user
  // without a type into a guest, while a user of type `user` stays signed in.
  it.each([
    ['nothing stored', {}, 'web', null],
    ['a signed-in user', { user: WEI }, 'web', WEI],
    ['a user of before types', { user: { id: 'u1', name: '魏然' } }, 'web', WEI],
    ['unreadable text', { user: '{"id":' }, 'web', null],
    ['a guest of this device', { guestUserId: 'guest_7' }, 'web', guest('guest_7')],
    ['a guest of this device, Android', { guestUserId: 'guest_7' }, 'android', null],
    ['a stored guest, Android', { user: guest('guest_7') }, 'android', null],
    ['the legacy flag with a known id', { isGuest: 'true', guestUserId: 'guest_7' }, 'web', guest('guest_7')],
    [
      'the legacy flag with an old guest',
      { isGuest: 'true', guestUserId: 'guest_7', user: { id: 'guest_old' } },
      'web',
      guest('guest_7'),
    ],
    [
      'the legacy flag on a user without type',
      { isGuest: 'true', user: { id: 'x' } },
      'web',
      { id: 'x', type: 'guest' },
    ],
    ['the legacy flag on a signed-in user', { isGuest: 'true', user: WEI }, 'web', WEI],
  ])('%s', async (_, stored, platform, expected) => {
    const store = await start(stored, platform)
    expect(store.user).toEqual(expected)
    const kept = localStorage.getItem('user')
    // The broken text may stay in storage, and parsing it would throw, so text ending in a colon
    // counts as nobody. A missing entry becomes the text `null` and parses to null.
    expect(kept?.endsWith(':') ? null : JSON.parse(kept ?? 'null')).toEqual(expected)
    expect(localStorage.getItem('isGuest')).toBeNull()
  })

  it('makes a guest id that the backend knows by its beginning', async () => {
    const store = await start({ isGuest: 'true' })
    expect(store.userId).toMatch(/^guest_/)
    // The id that was made up has to be stored too, or the next start could not find the same
    // guest.
    expect(localStorage.getItem('guestUserId')).toBe(store.userId)
  })
})

describe('a login', () => {
  it('ends with nothing left of the user but what belongs to the device', async () => {
    const store = await start({ user: WEI, loginToken: 't', guestExamCount: '2' })
    // `start` clears just `localStorage`; this entry is put into `sessionStorage` directly, to see
    // that the logout reaches there as well.
    sessionStorage.setItem('examSession', '{"token":"x"}')
    store.setGuidedState({ round: 1 })
    store.setSelectedDepartment('内科')
    store.addChatMessage({ sender: 'doctor', content: '您好' })
    store.triggerRefresh('exams')
    store.logout()
    // The guided state and the guest's exam count outlive the logout, the count as the number 2
    // although it was stored as text. The chat, the department and the refresh counter go back to
    // their beginnings.
    expect(store.$state).toMatchObject({
      user: null,
      loginToken: null,
      selectedDepartment: null,
      chatHistory: [],
      refreshSignal: { exams: 0 },
      guidedState: { round: 1 },
      guestExamCount: 2,
    })
    expect([localStorage.getItem('user'), localStorage.getItem('loginToken')]).toEqual([null, null])
    expect(sessionStorage.getItem('examSession')).toBeNull()
  })

  it('survives a full disk: the picture goes, the user stays', async () => {
    const store = await start()
    const disk = localStorage
    const write = vi.fn<Storage['setItem']>((key, value) => disk.setItem(key, value))
    vi.stubGlobal('localStorage', { setItem: write, getItem: () => null, removeItem: () => undefined })
    // Just the first write fails; the next one goes through to the real storage. What is found
    // there must therefore come from a second attempt without the avatar.
    write.mockImplementationOnce(() => {
      throw new DOMException('full', 'QuotaExceededError')
    })
    store.setUser({ ...WEI, avatar: 'data:image/png;base64,AAAA' })
    expect(JSON.parse(disk.getItem('user') ?? '')).toEqual(WEI)
    // From here on every write fails, and the actions below have to bear that without throwing.
    write.mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError')
    })
    for (const act of [
      () => store.setLoginToken('t'),
      () => store.incrementGuestExam(),
      () => store.updateForceFlags({ iosForce: 1 }),
      () => store.loginAsGuest(),
    ])
      expect(act).not.toThrow()
  })

  it('counts from now on although the full disk still holds a guest', async () => {
    const store = await start({ user: { id: 'guest_7', type: 'guest' } })
    // Imported after `start`, so that it comes from the same set of modules as the store just
    // created.
    const { identityHeaders } = await import('@/net/identity')
    const disk = localStorage
    // Reading and removing still work on the real storage, and just writing fails, so the old
    // guest stays there unless somebody removes it.
    vi.stubGlobal('localStorage', {
      getItem: (key: string) => disk.getItem(key),
      removeItem: (key: string) => disk.removeItem(key),
      setItem: () => {
        throw new DOMException('full', 'QuotaExceededError')
      },
    })
    store.setLoginToken('t')
    store.setUser(WEI)
    expect(identityHeaders()).toMatchObject({ 'X-User-ID': 'u1', 'X-Login-Token': 't' })
    // An entry left here would still name `guest_7` while the headers already speak for `u1`.
    expect(disk.getItem('user')).toBeNull()
  })
})

it('clears the upgrade texts with false and keeps them with true', async () => {
  const store = await start()
  store.setForceUpgradeGate({ required: true, platform: 'ios', minVersion: '3.0' })
  // A bare `true` brings no texts, so the version from the call before must still be there;
  // `false` then empties them.
  store.setForceUpgradeGate(true)
  expect(store.forceUpgradeMinVersion).toBe('3.0')
  store.setForceUpgradeGate(false)
  expect([store.forceUpgradeRequired, store.forceUpgradePlatform]).toEqual([false, ''])
})

it('ignores refresh signals of unknown areas, yet tells listeners', async () => {
  const store = await start()
  const heard = vi.fn<() => void>()
  store.$onAction(heard)
  // The cast gets an unknown name past the types. The counters must not gain a `weather` entry,
  // yet the action itself runs and its listener hears of it.
  store.triggerRefresh('weather' as 'exams')
  expect(store.refreshSignal).toEqual({ consultations: 0, medicalCases: 0, exams: 0, assessments: 0 })
  expect(heard).toHaveBeenCalledOnce()
})
