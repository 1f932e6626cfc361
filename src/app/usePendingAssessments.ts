/*
 * Looks regularly for a scheduled assessment the user still has to take and hands it to the
 * banner. A check runs after the start, on return to the app and every minute; it fetches unread
 * notifications and the user's attempts together, then picks one. Two watchers keep the banner in
 * step with route and user, sharing the waiting assessment that was put aside.
 */
import { useIntervalFn } from '@vueuse/core'
import { computed, watch, type ShallowRef } from 'vue'
import { useRoute } from 'vue-router'
import { assessmentAPI, type AssessmentAttempt } from '@/api/assessment'
import { get, quietNetwork } from '@/api/call'
import type { AssessmentBanner, AssessmentBannerInfo } from '@/features/assessments'
import { limited } from '@/lib/limited'
import { itemsOf } from '@/lib/reply'
import { store } from '@/store'
import { userTicket } from '@/store/userTicket'
import type { NotificationRecord } from '@/store/types'
import { useCheck } from './useCheck'

const HANDED_IN = ['submitted', 'grading', 'graded']

/** The first planned assessment that the user was told of, hasn't read about and hasn't taken. */
function pendingAmong(notifications: NotificationRecord[], submitted: string[]) {
  for (const { notification_type, extras, created_at } of notifications) {
    const info = extras as AssessmentBannerInfo | null
    if (notification_type !== 'assessment_scheduled' || !info?.assessment_id) continue
    // A missing end time never expires, and neither does an unreadable one, because a comparison
    // with NaN is false.
    if (info.end_time && Date.parse(info.end_time) < Date.now()) continue
    // Ids are compared as strings, since the submitted list was turned into strings too. The first
    // match in the server's order wins; without one the result is undefined.
    if (!submitted.includes(String(info.assessment_id))) return { ...info, created_at }
  }
}

type Banner = InstanceType<typeof AssessmentBanner>

/** Feeds the banner, and keeps it away from the pages on which an assessment is taken or read. */
export function usePendingAssessments(banner: Readonly<ShallowRef<Banner | null>>, isShown: () => boolean) {
  const route = useRoute()
  const onAssessmentPage = computed(() => route.path.startsWith('/assessment/'))
  // The announcement put aside while an assessment page is open, to be shown again on leaving it.
  let waiting: AssessmentBannerInfo | null = null

  async function checkPendingAssessments() {
    if (!store.userId || store.isGuest || isShown() || onAssessmentPage.value) return
    // Taken before the requests, so that an answer meant for one user is dropped if another has
    // signed in meanwhile.
    const same = userTicket()
    try {
      // Failed attempts become null and the check goes on, whereas failed notifications end it in
      // the catch below.
      const [notifications, attempts] = await limited(() =>
        Promise.all([
          get('/notification/my/list', { unread_only: true, page_size: 10 }, quietNetwork),
          assessmentAPI.getMyList({ page: 1, page_size: 100 }).catch(() => null),
        ]),
      )
      if (!same()) return
      const submitted = itemsOf<AssessmentAttempt>(attempts)
        .filter(({ status }) => HANDED_IN.includes(status))
        .map(({ assessment_id }) => String(assessment_id))
      banner.value?.updateSubmittedAssessments(submitted)
      const pending = pendingAmong(itemsOf<NotificationRecord>(notifications), submitted)
      // The route is asked again because the user may have opened an assessment while the requests
      // ran.
      if (pending && !onAssessmentPage.value) await banner.value?.showAssessmentBanner(pending)
    } catch (error) {
      console.warn('[App] Failed to check pending assessments:', (error as Error).message)
    }
  }

  const checkIn = useCheck(checkPendingAssessments, { start: 2000, back: 500 })
  useIntervalFn(() => document.hidden || checkPendingAssessments(), 60_000)

  // Going from one assessment page to another leaves the computed value true, so this runs only on
  // entering and leaving.
  watch(onAssessmentPage, (entered) => {
    if (entered && isShown()) {
      // Read before hiding, so it doesn't depend on what hideBanner leaves behind.
      waiting = banner.value?.currentAssessment ?? null
      banner.value?.hideBanner()
    } else if (!entered && waiting) {
      void banner.value?.showAssessmentBanner(waiting)
      waiting = null
    }
  })
  watch(
    () => store.userId,
    () => {
      // Without this, leaving an assessment page could show the next user the previous one's
      // announcement.
      waiting = null
      banner.value?.hideBanner()
    },
  )
  return { checkIn }
}
