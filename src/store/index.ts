/*
 * Holds the app-wide state in a single Pinia store, created as soon as this module loads. The
 * user, the login token and the guest's counts start from local storage, and their actions write
 * state and storage together, so assigning those fields directly would be lost at the next start.
 * Choices, chat and notifications live in memory only and come from noChoices, which logout uses
 * again to clear them. Effects on modules that load on demand go out through setOff and are not
 * awaited.
 */
import { createPinia, defineStore } from 'pinia'
import { isOfflinePage } from '@/lib/page'
import { local, session } from '@/lib/storage'
import { isAndroid } from '@/native/shell'
import { setOff } from './consequences'
import {
  generatePersistentUUID,
  guestUser,
  persistGuest,
  persistUser,
  restoreCount,
  restoreUser,
} from './persistence'
import type {
  AppUser,
  ConsultationMessage,
  DepartmentModes,
  Disease,
  ForceUpgradeGate,
  GuidedState,
  NotificationRecord,
  PatientProfile,
  RefreshArea,
  ScenarioBriefing,
  SessionUser,
} from './types'

// The offline page lives inside the same shells and still greets its guests.
const guestsRefused = isAndroid() && !isOfflinePage

/**
 * A function, so that each reset gets its own chat array and signal object. A field added here is
 * also cleared at logout.
 */
const noChoices = () => ({
  selectedDepartment: null as string | null,
  selectedDepartmentModes: null as DepartmentModes | null,
  selectedSymptom: null as Disease | null,
  diseaseMode: null as 'blind' | 'specified' | null,
  blindRandomDept: false,
  scenarioType: 'outpatient_visit',
  scenarioBriefing: null as ScenarioBriefing | null,
  selectedPatientType: null as string | null,
  selectedPatientInfo: null as PatientProfile | null,
  consultationMode: null as 'text' | 'voice' | null,
  consultationId: null as string | null,
  chatHistory: [] as ConsultationMessage[],
  unreadNotificationCount: 0,
  latestNotification: null as NotificationRecord | null,
  refreshSignal: { consultations: 0, medicalCases: 0, exams: 0, assessments: 0 },
})

/**
 * Strings, numbers and undefined become null. An object passes with its fields unchecked; the type
 * is only asserted.
 */
const asObject = <T>(value: unknown) => (value && typeof value === 'object' ? (value as T) : null)

const useStore = defineStore('app', {
  // Runs again on $reset and then reads storage anew. restoreUser may also write there, when it
  // updates older entries.
  state: () => ({
    user: restoreUser(guestsRefused),
    loginToken: local.get('loginToken') || null,
    ...noChoices(),
    guidedState: null as GuidedState | null,
    guestConsultationCount: restoreCount('guestConsultationCount'),
    guestMedicalCaseCount: restoreCount('guestMedicalCaseCount'),
    guestExamCount: restoreCount('guestExamCount'),
    forceUpgradeRequired: false,
    forceUpgradePlatform: '',
    forceUpgradeStoreUrl: '',
    forceUpgradeMinVersion: '',
    forceUpgradeApkUrl: '',
  }),

  getters: {
    // True for guests as well; isRealUser is the one that asks for an account.
    isLoggedIn: (state) => Boolean(state.user),
    isGuest: (state) => state.user?.type === 'guest',
    isRealUser: (state) => Boolean(state.user) && state.user?.type !== 'guest',
    userId: (state) => state.user?.id ?? null,
    userName: (state) => state.user?.name ?? '',
    // A user without the field, such as a guest made by guestUser, gives null.
    userOrganizationId: (state) => (state.user as SessionUser | null)?.organizationId ?? null,
    hasSelectedDepartment: (state) => Boolean(state.selectedDepartment),
    hasSelectedSymptom: (state) => Boolean(state.selectedSymptom),
    chatCount: (state) => state.chatHistory.length,
    /** The figure on a badge, empty when everything has been read. */
    unreadBadge: ({ unreadNotificationCount: count }) =>
      count > 99 ? '99+' : count > 0 ? String(count) : '',
  },

  actions: {
    setForceUpgradeGate(gate: ForceUpgradeGate | boolean) {
      // An object brings its own texts, false empties them all, and true gives null here: the gate
      // closes and the texts known so far stay.
      const texts = typeof gate === 'object' ? gate : gate ? null : {}
      this.forceUpgradeRequired = Boolean(typeof gate === 'object' ? gate.required : gate)
      if (!texts) return
      this.forceUpgradePlatform = texts.platform ?? ''
      this.forceUpgradeStoreUrl = texts.storeUrl ?? ''
      this.forceUpgradeMinVersion = texts.minVersion ?? ''
      this.forceUpgradeApkUrl = texts.apkUrl ?? ''
    },

    setUser(user: AppUser | null) {
      // Changes the object that was passed in, before it is kept and stored, so that the stored
      // user carries a type too.
      if (user && !user.type) user.type = 'user'
      this.user = user
      persistUser(user)
      // A mark left at 'true' with no user stored would make restoreUser create a guest at the
      // next start.
      local.remove('isGuest')
      if (!user || user.type === 'guest') return
      // Without either field the switch stays as it is; a field that is there but null turns it
      // off. The first name wins even when false: { adEnabled: false, ad_enabled: true } gives
      // false.
      if ('adEnabled' in user || 'ad_enabled' in user)
        setOff('adSwitch', Boolean(user.adEnabled ?? user.ad_enabled))
      if ('apkForce' in user || 'apk_force' in user)
        setOff('apkForce', Boolean(user.apkForce ?? user.apk_force))
    },

    setAudienceType(value: string | null) {
      this.keepOnUser({ audienceType: value || null })
    },
    setProfessionType(value: string | null) {
      this.keepOnUser({ professionType: value || null })
    },
    setMedicalSystem(value: string | null) {
      this.keepOnUser({ medicalSystem: value || null })
    },

    // An undefined flag is left as it was, while null counts as false. { apkForce: 1, adEnabled:
    // undefined } stores apkForce as true and sets off nothing for ads. iosForce is just stored.
    updateForceFlags(flags: { apkForce?: unknown; iosForce?: unknown; adEnabled?: unknown }) {
      if (!this.user) return
      const given = Object.entries(flags).filter(([, value]) => value !== undefined)
      this.keepOnUser(Object.fromEntries(given.map(([name, value]) => [name, Boolean(value)])))
      if (flags.apkForce !== undefined) setOff('apkForce', Boolean(flags.apkForce))
      if (flags.adEnabled !== undefined) setOff('adSwitch', Boolean(flags.adEnabled))
    },

    // Keeps the same user object, so watchers of store.user itself, like the notification channel,
    // don't run. setUser with a new object would make that channel reconnect.
    keepOnUser(fields: Partial<SessionUser>) {
      if (!this.user) return
      Object.assign(this.user, fields)
      persistUser(this.user)
    },

    // An empty token counts as none and removes the stored one.
    setLoginToken(token: string | null) {
      this.loginToken = token || null
      if (token) local.set('loginToken', token)
      else local.remove('loginToken')
    },

    loginAsGuest() {
      if (guestsRefused) {
        console.warn('[Store] Android 原生应用不支持体验模式，请登录后使用')
        return
      }
      if (this.isGuest) return
      // The id outlives logout, so this device gets the same guest back after somebody has signed
      // in and out.
      const guest = guestUser(local.get('guestUserId') || generatePersistentUUID())
      this.user = guest
      persistGuest(guest)
    },

    // The count goes up first, so storage gets the new figure: from 2 it becomes '3', and
    // trialsLeft gives 0. Logout doesn't reset it, so used tries stay used.
    incrementGuestConsultation() {
      local.set('guestConsultationCount', String(++this.guestConsultationCount))
    },
    incrementGuestMedicalCase() {
      local.set('guestMedicalCaseCount', String(++this.guestMedicalCaseCount))
    },
    incrementGuestExam() {
      local.set('guestExamCount', String(++this.guestExamCount))
    },

    setSelectedDepartment(name: string | null) {
      this.selectedDepartment = name
    },
    setSelectedDepartmentModes(modes: DepartmentModes | null) {
      this.selectedDepartmentModes = modes
    },
    setSelectedSymptom(symptom: Disease | null) {
      this.selectedSymptom = symptom
    },
    setDiseaseMode(mode: 'blind' | 'specified' | null) {
      this.diseaseMode = mode
    },
    setBlindRandomDept(random: unknown) {
      this.blindRandomDept = Boolean(random)
    },
    setScenarioType(type: string) {
      this.scenarioType = type || 'outpatient_visit'
    },
    setScenarioBriefing(briefing: unknown) {
      this.scenarioBriefing = asObject(briefing)
    },
    setGuidedState(state: unknown) {
      this.guidedState = asObject(state)
    },
    setSelectedPatientType(type: string | null) {
      this.selectedPatientType = type
    },
    setSelectedPatientInfo(patient: PatientProfile | null) {
      this.selectedPatientInfo = patient
    },
    setConsultationMode(mode: 'text' | 'voice' | null) {
      this.consultationMode = mode
    },
    setConsultationId(id: string | null) {
      this.consultationId = id
    },

    addChatMessage(message: ConsultationMessage) {
      this.chatHistory.push(message)
    },
    // Takes over the array itself, so addChatMessage later pushes into the caller's array too.
    setChatHistory(messages: ConsultationMessage[]) {
      this.chatHistory = messages
    },
    // A new array leaves the one given to setChatHistory untouched.
    clearChatHistory() {
      this.chatHistory = []
    },

    setUnreadNotificationCount(count: number) {
      this.unreadNotificationCount = count
    },
    incrementUnreadNotificationCount() {
      this.unreadNotificationCount++
    },
    // A confirmation that comes when the count is already 0 must not make it negative.
    decrementUnreadNotificationCount() {
      this.unreadNotificationCount = Math.max(0, this.unreadNotificationCount - 1)
    },
    clearUnreadNotificationCount() {
      this.unreadNotificationCount = 0
    },
    setLatestNotification(notification: NotificationRecord | null) {
      this.latestNotification = notification
    },

    // The value is a time that watchers see change, with 0 for never. An area that isn't among the
    // signals is ignored.
    triggerRefresh(area: RefreshArea) {
      if (area in this.refreshSignal) this.refreshSignal[area] = Date.now()
    },

    logout() {
      // Read before anything is cleared, since the calls set off below run later and would find
      // neither user nor token. Storage stands in when the state has none.
      const leaving = this.user ?? local.read<AppUser>('user')
      const loginToken = this.loginToken ?? local.get('loginToken')
      if (leaving?.id && leaving.type !== 'guest') setOff('leave', { userId: leaving.id, loginToken })
      // The guest's id and counts are not among these fields and stay on the device.
      Object.assign(this, { user: null, loginToken: null, ...noChoices() })
      for (const key of ['user', 'loginToken', 'isGuest']) local.remove(key)
      session.remove('examSession')
      setOff('adSwitch', false)
      setOff('apkForce', false)
    },
  },
})

/**
 * Passed to useStore explicitly, because no component is active when this module loads.
 */
export const pinia = createPinia()

/** The one app-wide state. It lives outside any component, so every module can use it. */
export const store = useStore(pinia)
