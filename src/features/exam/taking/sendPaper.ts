/*
 * Builds the function that submits one paper and may be called again after a failure. The first
 * call posts the sheet. Once a post has failed without a status, the next call searches the user's
 * stored attempts and posts again only if none is new.
 */
import { examAPI, type ExamPaper } from '@/api/exam'
import { limited } from '@/lib/limited'
import { granted, refusalOf } from '@/lib/reply'
import { store } from '@/store'
import { userTicket } from '@/store/userTicket'
import type { AnswerSheet } from './useSitting'

/** Hands in a paper for the user who opened it. An attempt whose answer was lost is looked for before the next. */
export function sendPaper({ id, submissions_count: before }: ExamPaper, own: boolean) {
  // Read once, so that a retry still goes out under the user who opened the paper.
  const { userId, isGuest } = store
  const user = userId ?? ''
  const isSameUser = userTicket()
  let maybeArrived = false

  async function lookForAttempt() {
    const { data } = await limited(() => examAPI.getExamSubmissions(id, user))
    // With `before` at 1, two attempts mean that one has arrived; without a known count nothing
    // can be told, so the sheet is posted.
    if (before === undefined || data.length <= before) return null
    const [newest] = data.toSorted(
      (one, other) => Date.parse(other.submitted_at) - Date.parse(one.submitted_at),
    )
    const { score, answer_details = [] } = granted(
      await limited(() => examAPI.getSubmissionDetail(newest!.id)),
    )
    return { result: { score, answer_details }, submission_id: newest!.id }
  }

  async function post({ answers, spent, timedOut }: AnswerSheet) {
    const call = () =>
      own
        ? examAPI.submitExam(id, answers, user, spent)
        : examAPI.submitAvailableExam(id, answers, user, spent, timedOut)
    try {
      const { success, message, result, submission_id } = await limited(call)
      return { result: granted({ success, message, data: result }), submission_id }
    } catch (error) {
      // Without a status it stays open whether the server stored the attempt; with one, the next
      // call posts straight away.
      maybeArrived = refusalOf(error).status === undefined
      throw error
    }
  }

  return async (sheet: AnswerSheet) => {
    const handedIn = (maybeArrived && (await lookForAttempt())) || (await post(sheet))
    // Reached only after success, so failed tries don't count, and another user who has signed in
    // meanwhile isn't charged.
    if (isGuest && isSameUser()) store.incrementGuestExam()
    return handedIn
  }
}
