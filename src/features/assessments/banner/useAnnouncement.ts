/*
 * Holds the single assessment that the banner shows, with its mode, its visibility and a clock
 * that moves `now` on each second. A request to show goes through decide, which checks the
 * dismissed and submitted ids, fetches live facts, and checks again before it changes what is
 * shown. Hiding pauses the clock but keeps the current assessment, so later calls can still
 * compare against it.
 */
import { useIntervalFn } from '@vueuse/core'
import { computed, ref } from 'vue'
import { assessmentAPI } from '@/api/assessment'
import type { Id } from '@/api/call'
import { limited } from '@/lib/limited'
import { refusalOf } from '@/lib/reply'
import { local } from '@/lib/storage'
import { userTicket } from '@/store/userTicket'
import type { AnnouncementMode } from './texts'

export interface AssessmentBannerInfo {
  assessment_id: Id
  assessment_name: string
  start_time?: string | null
  end_time?: string | null
  /** When it was announced. */
  created_at?: string | null
}

const DISMISSED = 'dismissedAssessments'
const SUBMITTED = 'submittedAssessmentIds'

/**
 * A stored value that isn't an array reads as no ids. Entries become strings, so lookups work for
 * numbers and text alike.
 */
function storedIds(key: string) {
  const ids = local.read<unknown>(key)
  return Array.isArray(ids) ? ids.map(String) : []
}

const timeOf = (value: string | null | undefined) => (value ? Date.parse(value) : NaN)
/**
 * A 403 with FORCE_LOGOUT is left out, because a refusal leads to a lasting dismissal of the
 * assessment.
 */
const isRefused = (error: unknown) => {
  const { status, code } = refusalOf(error)
  return status === 404 || (status === 403 && code !== 'FORCE_LOGOUT')
}

/** The one assessment that the strip announces, and the rules by which it comes and goes. */
export function useAnnouncement() {
  const visible = ref(false)
  const mode = ref<AnnouncementMode>('upcoming')
  const currentAssessment = ref<AssessmentBannerInfo | null>(null)
  const now = ref(Date.now())
  const dismissed = new Set(storedIds(DISMISSED))
  let submitted = new Set<string>()

  const clock = useIntervalFn(tick, 1000, { immediate: false })
  const target = computed(() => {
    const { start_time, end_time } = currentAssessment.value ?? {}
    return timeOf(mode.value === 'ending_soon' ? end_time : start_time)
  })
  // The trailing `|| 0` catches the NaN of a missing or unreadable time, which Math.max would pass
  // on.
  const secondsLeft = computed(() => Math.max(0, Math.floor((target.value - now.value) / 1000)) || 0)
  // An unknown end gives NaN, and NaN <= now is false, so such an assessment doesn't count as
  // over.
  const isOver = computed(() => timeOf(currentAssessment.value?.end_time) <= now.value)

  function tick() {
    now.value = Date.now()
    if (mode.value === 'ending_soon' && isOver.value) hideBanner()
  }

  function hideBanner() {
    visible.value = false
    clock.pause()
  }

  const isCurrent = (id: Id) => String(currentAssessment.value?.assessment_id) === String(id)

  /** Never announces this one again, unless it is about to end. */
  function dismiss(id: Id) {
    // Reads the storage again first, so that ids written there since this set was filled survive
    // the write below.
    for (const known of [...storedIds(DISMISSED), String(id)]) dismissed.add(known)
    local.write(DISMISSED, [...dismissed])
    if (isCurrent(id)) hideBanner()
  }

  function dismissBanner() {
    if (currentAssessment.value) dismiss(currentAssessment.value.assessment_id)
    hideBanner()
  }

  function updateSubmittedAssessments(ids: Id[]) {
    submitted = new Set(ids.map(String))
    if (currentAssessment.value && submitted.has(String(currentAssessment.value.assessment_id))) hideBanner()
  }

  // A dismissal blocks only 'upcoming', while a submission blocks both modes.
  function unwanted(id: Id, as: AnnouncementMode) {
    if (as === 'upcoming' && dismissed.has(String(id))) return true
    // as the server knows, or on this device a moment ago
    return submitted.has(String(id)) || storedIds(SUBMITTED).includes(String(id))
  }

  /** The announcement with the server's present times. */
  async function withLiveFacts(info: AssessmentBannerInfo): Promise<AssessmentBannerInfo> {
    const { name, start_time, end_time, created_at } = await limited(() =>
      assessmentAPI.getSummary(info.assessment_id),
    )
    return {
      assessment_id: info.assessment_id,
      assessment_name: name || info.assessment_name,
      start_time: start_time || info.start_time,
      end_time: end_time || info.end_time,
      created_at: created_at || info.created_at,
    }
  }

  async function decide(info: AssessmentBannerInfo, as: AnnouncementMode) {
    const id = info.assessment_id
    if (!id || unwanted(id, as)) return 'unwanted'
    // Taken before the request and asked after it, so that a reply arriving after a change of user
    // alters nothing.
    const same = userTicket()
    // Only a refusal becomes null. Other failures, such as a lost connection, fall back to the
    // facts that came with the request, and the banner can still appear.
    const fresh = await withLiveFacts(info).catch((error: unknown) => (isRefused(error) ? null : info))
    if (!same()) return 'somebody else is here'
    if (!fresh) {
      dismiss(id)
      hideBanner()
      return 'refused'
    }
    // it may have been closed, cancelled or submitted meanwhile
    if (unwanted(id, as)) return 'unwanted'
    if (timeOf(fresh.end_time) < Date.now()) return 'over'
    // A late 'upcoming' notice must not switch a countdown to the end back to one to the start.
    if (as === 'upcoming' && mode.value === 'ending_soon' && isCurrent(id)) return 'already ending soon'
    mode.value = as
    currentAssessment.value = fresh
    visible.value = true
    // Brings `now` up to date at once; it may be old after a pause, and the first interval is a
    // second away.
    tick()
    clock.resume()
    return 'shown'
  }

  async function showAssessmentBanner(info: AssessmentBannerInfo, as: AnnouncementMode = 'upcoming') {
    console.log('[AssessmentBanner]', as, info.assessment_id, await decide(info, as))
  }

  return {
    visible,
    mode,
    currentAssessment,
    now,
    secondsLeft,
    isOver,
    showAssessmentBanner,
    dismiss,
    dismissBanner,
    hideBanner,
    updateSubmittedAssessments,
  }
}
