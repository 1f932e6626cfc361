/*
 * Generates deep reviews on demand and keeps them by consultation id, apart from the set of ids
 * whose review is unfolded. toggle folds or unfolds a review it already has, and otherwise checks
 * the membership before generating one; regenerate goes straight to the request. Both generate
 * under a lock for that id. After a request the page must still be shown before a dialog opens or
 * the route changes.
 */
import { reactive, ref } from 'vue'
import { useRouter } from 'vue-router'
import { consultationAPI, type DeepReview } from '@/api/consultation'
import { membershipAPI } from '@/api/membership'
import { limited } from '@/lib/limited'
import { errorText, refusalOf } from '@/lib/reply'
import { platformAlert, platformConfirm } from '@/ui/platformDialog'
import { useLoaded } from '@/ui/useLoaded'
import { useRun } from '@/ui/useRun'
import { useSubmitLock } from '@/ui/useSubmitLock'

/** The deep reviews of some consultations, for as long as the page is open. */
export function useDeepReviews() {
  const router = useRouter()
  const page = useRun()
  const alive = page.begin()
  const lock = useSubmitLock()
  const reviews = ref(new Map<string, DeepReview>())
  const open = ref(new Set<string>())
  const member = useLoaded(() => membershipAPI.status().then(({ data }) => data?.is_vip === true))

  async function generate(id: string, regenerate: boolean) {
    try {
      const { success, review } = await limited(
        () => consultationAPI.getMemberDeepReview({ consultation_id: id, regenerate }),
        undefined,
        alive.signal,
      )
      if (success && review) {
        reviews.value.set(id, review)
        open.value.add(id)
      } else if (page.shown()) await platformAlert('生成复盘失败，请重试')
    } catch (error) {
      if (!page.shown()) return
      // regenerate makes no membership check of its own, so the server's refusal leads to the
      // membership page from here.
      if (refusalOf(error).code === 'VIP_REQUIRED') return void router.push('/membership')
      const text = errorText(error, '生成复盘失败，请稍后重试')
      if (text) await platformAlert(text)
    }
  }

  /** Opens and closes the review of a consultation; members have it made at the first tap. */
  async function toggle(id: string) {
    // delete returns true only if the id was in the set, so this both tests and folds. The review
    // stays in the map and unfolds again without a request.
    if (open.value.delete(id)) return
    if (reviews.value.has(id)) return void open.value.add(id)
    await lock.run(id, async () => {
      // Only null means that the membership is still unknown; a false is an answer and is not
      // fetched again.
      if (member.value === null) await member.fetch()
      if (!page.shown()) return
      // who can't be checked counts as no member
      if (member.value) await generate(id, false)
      else if (await platformConfirm('深度复盘为会员专享，是否前往开通会员？'))
        void router.push('/membership')
    })
  }

  return reactive({
    reviewOf: (id: string) => (open.value.has(id) ? reviews.value.get(id) : undefined),
    busy: lock.busy,
    // The lock is also held during the membership check and the question to non-members, so busy
    // alone would announce a generation too early.
    generating: (id: string) => lock.busy(id) && member.value === true,
    toggle,
    regenerate: (id: string) => lock.run(id, () => generate(id, true)),
  })
}

export type DeepReviews = ReturnType<typeof useDeepReviews>
