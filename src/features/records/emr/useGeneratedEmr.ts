/*
 * Makes documents one at a time and keeps them in `made` by type. `choose` starts `generate` when
 * the chosen type has no document yet. During a generation it only changes `chosen`, and
 * `generate` calls itself at its end for the type that is chosen by then, so of several choices
 * made meanwhile only the last is served.
 */
import { reactive, ref } from 'vue'
import { useRouter } from 'vue-router'
import { consultationAPI } from '@/api/consultation'
import type { GeneratedEmr } from '@/api/medical'
import { limited, PATIENCE } from '@/lib/limited'
import { errorText, refusalOf } from '@/lib/reply'
import { useRun } from '@/ui/useRun'

/** The AI's documents about one encounter, one for each type, for as long as the page is open. */
export function useGeneratedEmr(consultationId: string) {
  const router = useRouter()
  const run = useRun()
  const alive = run.begin()
  const made = ref<Record<string, GeneratedEmr>>({})
  const chosen = ref('')
  /** The type whose document is being made. */
  const making = ref('')
  const error = ref('')

  async function generate(regenerate = false) {
    if (making.value || !chosen.value) return
    // Fixed before the wait, because `chosen` may change during it and the document must be filed
    // under the type it was asked for.
    const type = chosen.value
    making.value = type
    error.value = ''
    let fault = ''
    try {
      const { success, emr } = await limited(
        () =>
          consultationAPI.generateMemberEmr({ consultation_id: consultationId, doc_type: type, regenerate }),
        PATIENCE.ai,
        alive.signal,
      )
      if (success && emr) made.value = { ...made.value, [type]: emr }
      else fault = '生成失败，请重试'
    } catch (reason) {
      if (!alive()) return
      if (refusalOf(reason).code === 'VIP_REQUIRED') return void router.push('/membership')
      fault = errorText(reason, '生成电子病历失败，请稍后重试')
    } finally {
      // Also runs on the early returns above, and before the follow-up call, which would otherwise
      // stop at its own check of `making`.
      making.value = ''
    }
    if (!alive()) return
    // A fault is shown only while its type is still chosen; otherwise it is dropped.
    if (chosen.value === type) error.value = fault
    // somebody has turned to another type meanwhile
    else if (!made.value[chosen.value]) await generate()
  }

  function choose(type: string) {
    if (chosen.value === type) return
    chosen.value = type
    error.value = ''
    if (!made.value[type]) void generate()
  }

  return reactive({ made, chosen, making, error, generate, choose })
}
