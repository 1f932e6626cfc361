import { reactive, ref, shallowRef } from 'vue'
import { examAPI, type ExamPaper, type MemberExamRequiredDetail } from '@/api/exam'
import type { Id } from '@/api/call'
import { limited } from '@/lib/limited'
import { errorText, granted, refusalDetail } from '@/lib/reply'
import { isGuestExamLimitReached } from '@/store/guestLimits'
import { toast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import { panelNamed, TAKING } from './panels'
import { promptExamLogin, type useExamGate } from './useExamGate'

const SECONDS = 15

/** The paper that is being taken. One at a time: another one never takes its place. */
export function useOpenPaper(gate: ReturnType<typeof useExamGate>) {
  const run = useRun()
  const paper = shallowRef<ExamPaper | null>(null)
  const opening = ref<Id | null>(null)

  /** Takes up a paper that is already whole. False while another one is open. */
  function begin(whole: ExamPaper) {
    if (paper.value) return false
    paper.value = { ...whole, total_questions: whole.questions?.length ?? 0 }
    return true
  }

  /** Fetches a paper of a list and takes it up, or says what it needs. */
  async function open(listed: ExamPaper) {
    if (paper.value || opening.value !== null) return
    if (listed.requires_member && !listed.is_unlocked) return gate.open(listed)
    if (isGuestExamLimitReached()) return promptExamLogin()
    const alive = run.begin()
    opening.value = listed.id
    try {
      // the clock runs from now on, so what shows the paper has to be there as well
      const call = () => Promise.all([examAPI.getExam(listed.id), panelNamed(TAKING)?.()])
      const [{ success, message, exam }] = await limited(call, SECONDS, alive.signal)
      if (alive() && run.shown()) begin(granted({ success, message, data: exam }))
    } catch (error) {
      if (!alive() || !run.shown()) return
      const detail = refusalDetail<MemberExamRequiredDetail>(error, 'MEMBER_EXAM_REQUIRED')
      if (detail) gate.open(listed, detail)
      else toast.error(errorText(error, '加载试卷失败，请重试'))
    } finally {
      opening.value = null
    }
  }

  return reactive({ paper, opening, begin, open, close: () => void (paper.value = null) })
}
