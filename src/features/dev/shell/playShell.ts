type Payload = Record<string, unknown>
type Answers = Record<string, Record<string, unknown>>

interface ShellCall {
  /** The plugin's or bridge object's name. */
  name: string
  operation: string
  given: unknown[]
}

/** `window.__shell`: what the shell was asked, and a hand on everything that it does by itself. */
export interface PlayedShell {
  calls: ShellCall[]
  /** What each operation answers; a function is called. Change them at will. */
  answers: Answers
  /** Every call of these fails. */
  broken: Set<string>
  state: {
    pendingPush: Payload | null
    adEvents: Payload[]
    notificationPermission: string
  }
  /** Takes a plugin or bridge object out of the shell. */
  without: (name: string) => void
  emit: (plugin: string, event: string, detail?: unknown) => void
  back: () => void
  pause: () => void
  resume: () => void
  /** The keyboard's height; 0 hides it. */
  keyboard: (height: number) => void
  openLink: (url: string) => void
  tapPush: (payload: Payload) => void
  refreshPushToken: (token: string) => void
}

declare global {
  interface Window {
    __shell: PlayedShell
  }
}

/**
 * Plays the native shell, "android" or "ios", for development and tests. It travels to the page as text, so everything that it needs
 * stands inside.
 */
export function playShell(platform: string) {
  const page = window as unknown as Record<string, unknown>
  // Any platform other than "android" gets the iOS set of plugins and no bridge objects.
  const isAndroid = platform === 'android'
  const calls: ShellCall[] = []
  const broken = new Set<string>()
  const listeners = new Map<string, Set<(detail: unknown) => void>>()
  const state: PlayedShell['state'] = { pendingPush: null, adEvents: [], notificationPermission: 'prompt' }
  let privacyAgreed = false
  let pushToken = 'played-push-token'

  // Reading a pending push also clears it, so it is delivered once; a second read finds null.
  const takePush = () => {
    const pending = state.pendingPush
    state.pendingPush = null
    return pending
  }
  // Empties the array in place and returns what was in it, so each ad event is handed out once.
  const takeAdEvents = () => state.adEvents.splice(0)
  // Changes the shared state, so a permission check that follows reads "granted".
  const grant = () => {
    state.notificationPermission = 'granted'
  }
  // like the real one, it starts its push SDK only after the consent
  const knownToken = () =>
    privacyAgreed || localStorage.getItem('yunqizhou_privacy_consent') ? pushToken : ''
  const iosPush = {
    getRegistrationId: () => ({ success: true, registrationId: pushToken, apnsProduction: false }),
    // The order matters: hasPending is worked out before takePush clears the push. With the spread
    // first, it would be false even when a push was waiting.
    getPendingNotification: () => ({ hasPending: Boolean(state.pendingPush), ...takePush() }),
    setBadgeNumber: null,
    stopPush: null,
    resumePush: null,
  }
  // The Android bridges pass text, so no pending push reads as "{}" and not as null.
  const pendingText = () => JSON.stringify(takePush() ?? {})

  // The keys decide which methods a plugin has. A null entry is therefore still a callable
  // operation that answers null, and an empty object such as SystemBars offers only addListener.
  const plugins: Answers = {
    App: { getInfo: { name: '云岐舟', version: '3.4.0', build: '340' }, minimizeApp: null, exitApp: null },
    StatusBar: { setStyle: null, setOverlaysWebView: null, show: null },
    Keyboard: { setAccessoryBarVisible: null, setResizeMode: null, setScroll: null, hide: null },
    SplashScreen: { show: null, hide: null },
    LocalNotifications: {
      checkPermissions: () => ({ display: state.notificationPermission }),
      requestPermissions: grant,
      schedule: null,
    },
    Haptics: { impact: null, notification: null },
    SystemBars: {},
    ...(!isAndroid && {
      Push: iosPush,
      JPush: {
        ...iosPush,
        setAlias: null,
        deleteAlias: null,
        setTags: null,
        addTags: null,
        cleanTags: null,
        isPushStopped: { stopped: false },
        getConnectionState: { connected: true },
      },
      PangleAd: {
        initialize: { started: true },
        isReady: { ready: true },
        showSplash: { shown: true },
        setAdEnabled: null,
        drainEvents: () => ({ events: takeAdEvents() }),
      },
      NativeLog: { getLogs: { entries: [] } },
      JVerification: {
        checkEnable: { enable: true },
        getToken: { token: 'played-operator-token' },
        dismissLoginAuth: null,
      },
      AntiCheat: { getDeviceInfo: { model: 'iPhone15,2', brand: 'Apple' } },
    }),
  }
  const bridges: Answers = isAndroid
    ? {
        AndroidSafeArea: { getSafeAreaTop: 28, getSafeAreaBottom: 16 },
        AndroidNotification: { requestPermission: grant },
        AndroidPrivacy: {
          agree: () => {
            privacyAgreed = true
          },
        },
        AndroidDevice: {
          getDeviceInfo: JSON.stringify({ brand: 'xiaomi', model: '23116PN5BC', marketName: '14 Pro' }),
        },
        AndroidPush: {
          // Gives an empty text until consent is known, either through agree or from localStorage,
          // and the token as JSON after that.
          getPushToken: () =>
            knownToken() ? JSON.stringify({ token: knownToken(), channel: 'mipush' }) : '',
          getPendingNotification: pendingText,
        },
        AndroidJPush: {
          getRegistrationId: knownToken,
          getPendingNotification: pendingText,
          setAlias: null,
          clearAlias: null,
        },
        AndroidPangle: {
          setAdEnabled: null,
          // With no events waiting this is an empty text, where the iOS plugin gives an empty
          // list.
          drainAdEvents: () => (state.adEvents.length ? JSON.stringify({ events: takeAdEvents() }) : ''),
        },
        AndroidJVerification: {
          checkEnable: true,
          // The token comes back through a global callback about 300 ms later, not as the return
          // value. The callback is looked up when the timer fires, so the page may define it after
          // asking.
          getToken: (requestId: unknown) => {
            const token = JSON.stringify({ token: 'played-operator-token' })
            setTimeout(() => (page.__jverifyCallback as (...given: unknown[]) => void)(requestId, token), 300)
          },
          dismissLoginAuth: null,
        },
        AndroidNativeLog: { getLogs: '[]' },
        AndroidUpdater: { setForceUpgrade: null, forceUpdateUrl: null, forceUpdate: null, checkUpdate: null },
      }
    : {}
  // This same object is exposed on the control object and read anew at each call, so a changed
  // answer counts from the next call on.
  const answers = { ...plugins, ...bridges }

  function answer(name: string, operation: string, given: unknown[]) {
    // Recorded before the broken check, so that failed calls show up in the list as well.
    calls.push({ name, operation, given })
    // A plugin's wrapper is async and turns this into a rejected promise; a bridge object throws
    // it straight at the caller.
    if (broken.has(name)) throw new Error(`${name}.${operation} is not available`)
    const known = answers[name]?.[operation]
    return typeof known === 'function' ? (known as (...given: unknown[]) => unknown)(...given) : known
  }
  // Methods are made once, from the keys present at the start. Changing the answer of an existing
  // key works later, but a new key gets no method.
  const operations = (name: string, wrap: (operation: string) => unknown) =>
    Object.fromEntries(Object.keys(answers[name] ?? {}).map((operation) => [operation, wrap(operation)]))

  const Plugins: Record<string, unknown> = {}
  for (const name of Object.keys(plugins)) {
    Plugins[name] = {
      ...operations(name, (operation) => async (options: unknown) => answer(name, operation, [options])),
      async addListener(event: string, listener: (detail: unknown) => void) {
        // Registering counts as a call too: it is recorded, and it fails while the plugin is
        // broken, before the listener is kept.
        answer(name, 'addListener', [event])
        // One set per plugin and event, under a key such as "App.backButton". Adding the same
        // function twice still has it called once.
        const heard = listeners.get(`${name}.${event}`) ?? new Set()
        listeners.set(`${name}.${event}`, heard.add(listener))
        return { remove: () => heard.delete(listener) }
      },
    }
  }
  for (const name of Object.keys(bridges))
    page[name] = operations(
      name,
      (operation) =>
        (...given: unknown[]) =>
          answer(name, operation, given),
    )
  // Plugins is passed by reference, so an entry deleted by "without" is gone for the page as well.
  page.Capacitor = { getPlatform: () => platform, isNativePlatform: () => true, Plugins }

  const emit = (plugin: string, event: string, detail?: unknown) =>
    listeners.get(`${plugin}.${event}`)?.forEach((listener) => listener(detail))

  window.__shell = {
    calls,
    answers,
    broken,
    state,
    without(name) {
      delete Plugins[name]
      delete page[name]
    },
    emit,
    back: () => emit('App', 'backButton', { canGoBack: history.length > 1 }),
    pause: () => emit('App', 'appStateChange', { isActive: false }),
    resume: () => emit('App', 'appStateChange', { isActive: true }),
    keyboard(keyboardHeight) {
      if (keyboardHeight) emit('Keyboard', 'keyboardWillShow', { keyboardHeight })
      else emit('Keyboard', 'keyboardWillHide')
    },
    openLink: (url) => emit('App', 'appUrlOpen', { url }),
    // The push arrives through whichever channel is still there. On iOS that is Push, or JPush
    // after without('Push'). On Android it is a window event whose prefix changes from "push:" to
    // "jpush:" once AndroidPush is taken out.
    tapPush(payload) {
      if (!isAndroid) return emit(Plugins.Push ? 'Push' : 'JPush', 'notificationOpened', payload)
      const event = page.AndroidPush ? 'push:notificationOpened' : 'jpush:notificationOpened'
      window.dispatchEvent(new CustomEvent(event, { detail: payload }))
    },
    refreshPushToken(token) {
      // Set before the callback, which gets no argument: a page that asks for the token from
      // inside it must already read the new one.
      pushToken = token
      ;(page.__onAndroidPushTokenRefreshed as (() => void) | undefined)?.()
    },
  }
}
