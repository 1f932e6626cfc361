import { shallowRef, watch } from 'vue'
import { usePageShown } from '@/ui/pageShown'
import type { ExamHub } from '../hub/useExamHub'
import { resumeHints } from '../taking/drafts'

/** Papers that were left half answered, looked up whenever the list comes to sight. */
export function useResumeHints(hub: ExamHub) {
  const shown = usePageShown()
  const hints = shallowRef(resumeHints())
  watch([shown, () => hub.taking.paper], () => (hints.value = resumeHints()))
  return hints
}
