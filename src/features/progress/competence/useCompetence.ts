/*
 * Loads the competence profile and keeps the AI's diagnosis beside it in `thinking`, which has
 * three writers. An arriving profile sets it to the diagnosis it carries and, if that is missing
 * or stale, starts ensureAiAnalysis; the answer of that call replaces it, and so does the answer
 * of refresh. The reactive object at the end offers all of this to the page.
 */
import { computed, reactive, shallowRef, watch } from 'vue'
import { competenceAPI, type ClinicalThinking, type CompetenceProfile } from '@/api/competence'
import { PATIENCE } from '@/lib/limited'
import { granted, refusalOf } from '@/lib/reply'
import { useLoaded } from '@/ui/useLoaded'
import { useSubmitLock } from '@/ui/useSubmitLock'

const FOR_MEMBERS = 'for members'

/**
 * A score of 0 counts as data, since only null and undefined fail the first test.
 */
const hasData = ({ overall_score, has_training_data, legacy }: CompetenceProfile) =>
  overall_score != null || Boolean(has_training_data) || Boolean(legacy?.recent?.length)

/** The profile, which only members get, and the AI's diagnosis, which comes later. */
export function useCompetence() {
  const answer = useLoaded(async () => {
    try {
      return granted(await competenceAPI.getProfileV2())
    } catch (reason) {
      // This refusal becomes a value instead of an error, so the page can tell `closed` from a
      // failed load; `profile` turns it into null again.
      if (refusalOf(reason).code === 'VIP_REQUIRED') return FOR_MEMBERS
      throw reason
    }
  })
  const profile = computed(() => (answer.value === FOR_MEMBERS ? null : answer.value))

  const thinking = shallowRef<ClinicalThinking | null>(null)
  const ensured = useLoaded(async () => granted(await competenceAPI.ensureAiAnalysis()), {
    immediate: false,
    seconds: PATIENCE.ai,
  })
  watch(profile, (known) => {
    if (!known) return
    thinking.value = known.clinical_thinking ?? null
    // A stale diagnosis stays visible in `thinking` while its successor is being made. Without
    // training data none is asked for.
    const wanted = known.has_training_data && (!known.clinical_thinking || known.ai_stale)
    if (wanted && !known.member_only) void ensured.reload()
  })
  // An empty value is skipped, so it can't wipe out the diagnosis that came with the profile.
  watch(
    () => ensured.value,
    (diagnosis) => diagnosis && (thinking.value = diagnosis),
  )

  const lock = useSubmitLock()
  async function refresh() {
    const reply = await lock.send(
      'refresh',
      () => competenceAPI.refreshAiAnalysis(),
      '重新分析失败，请稍后重试',
      PATIENCE.ai,
    )
    // A reply without data leaves the former diagnosis in place.
    if (reply?.data) thinking.value = reply.data
  }

  return reactive({
    profile,
    state: computed(() => answer.state),
    reload: answer.reload,
    closed: computed(() => answer.value === FOR_MEMBERS),
    empty: computed(() => profile.value !== null && !hasData(profile.value)),
    diagnosis: {
      thinking,
      ensuring: computed(() => ensured.loading),
      failed: computed(() => Boolean(ensured.error) && !ensured.loading),
      refreshing: computed(() => lock.busy('refresh')),
      ensure: ensured.reload,
      refresh,
    },
  })
}
export type Diagnosis = ReturnType<typeof useCompetence>['diagnosis']
