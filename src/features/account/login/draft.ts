/*
 * Holds the login page's forms in one reactive draft that outlives the page in two ways. A module
 * variable keeps the whole draft while a legal text is open, and session storage keeps a copy
 * without secrets while the document is hidden, in case it is reloaded. openDraft chooses between
 * them and a fresh draft; leaveDraft discards what is no longer needed.
 */
import { useEventListener } from '@vueuse/core'
import { reactive } from 'vue'
import { session } from '@/lib/storage'
import type { OrganizationChoice } from '../useOrganizationChoice'

export const emptyRegistration = () => ({
  kind: 'normal' as 'normal' | 'org',
  username: '',
  displayName: '',
  phone: '',
  password: '',
  confirmation: '',
  smsCode: '',
})

const fresh = () => ({
  view: 'login' as 'login' | 'register' | 'forgot',
  /** One tick for login and registration. */
  agreed: false,
  login: {
    method: 'phone' as 'phone' | 'username',
    credential: 'password' as 'password' | 'sms',
    username: '',
    phone: '',
    password: '',
    smsCode: '',
  },
  register: emptyRegistration(),
  organization: { province: '', city: '', organizationId: '', departments: [] } as OrganizationChoice,
  reset: { phone: '', smsCode: '', password: '', confirmation: '' },
  scrolled: 0,
})

export type Draft = ReturnType<typeof fresh>

let kept: Draft | null = null

const LEGAL = ['/privacy', '/terms']

const KEY = 'loginDraft'
const SECRET = ['password', 'confirmation', 'smsCode']

/** A phone short of memory drops the page while its user looks up the texted code. */
function draftBeforeReload() {
  const [opening] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  // A freshly opened page ignores the copy. It is removed in either case, so it restores a draft
  // once at most.
  const draft = opening?.type === 'navigate' ? null : session.read<Draft>(KEY)
  session.remove(KEY)
  return draft && { ...fresh(), ...draft }
}

/** The forms of the login page. They wait for whoever reads the legal texts and comes back. */
export function openDraft(): Draft {
  // The router notes the page ahead in the history entry: after going from the login to /terms and
  // back, forward is '/terms'.
  const cameBack = LEGAL.includes(String((window.history.state as { forward?: unknown } | null)?.forward))
  const draft = reactive((cameBack && kept) || draftBeforeReload() || fresh())
  kept = draft
  useEventListener(document, 'visibilitychange', () => {
    if (!document.hidden) return session.remove(KEY)
    // The replacer also sees nested names, so the passwords and codes of login, register and reset
    // are all blanked.
    session.set(
      KEY,
      JSON.stringify(draft, (name, value: unknown) => (SECRET.includes(name) ? '' : value)),
    )
  })
  return draft
}

const typed = ({ login, register, reset }: Draft) => JSON.stringify([login, register, reset])
const NOTHING_TYPED = typed(fresh())
export const isTyped = (draft: Draft) => typed(draft) !== NOTHING_TYPED

export function leaveDraft(nextPath: string) {
  session.remove(KEY)
  if (!LEGAL.includes(nextPath)) kept = null
}
