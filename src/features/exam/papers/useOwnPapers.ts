/*
 * Loads the user's own papers and three counts side by side, each with its own loading state, and
 * reloads them all together when the "exams" signal comes. For guests nothing is loaded at the
 * start or on the signal.
 */
import { reactive } from 'vue'
import { consultationAPI } from '@/api/consultation'
import { examAPI, type ExamPaper } from '@/api/exam'
import { medicalAPI } from '@/api/medical'
import { granted, refuseFailed } from '@/lib/reply'
import { store } from '@/store'
import { remembered } from '@/store/remembered'
import { useRefreshSignal } from '@/store/useRefreshSignal'
import { useLoaded } from '@/ui/useLoaded'

const MOST = 50

/** The papers that the AI has made for this user, and what it makes them from. Guests have none. */
export function useOwnPapers() {
  // Read once at setup; every later reload asks for this same user.
  const userId = store.userId ?? ''
  const immediate = !store.isGuest

  const papers = useLoaded(async () => granted(await examAPI.listExams(userId, 1, MOST)).exams ?? [], {
    into: remembered<ExamPaper[]>('ownPapers'),
    immediate,
  })
  // A reply that succeeds without a count is taken as 0.
  const count = (call: (id: string) => Promise<{ success: boolean; count?: number }>) =>
    useLoaded(async () => refuseFailed(await call(userId)).count ?? 0, { immediate })
  const counts = {
    talks: count(consultationAPI.getCount),
    records: count(medicalAPI.getCount),
    attempts: count(examAPI.getSubmissionCount),
  }

  // For a guest this returns false without any request.
  const reload = () => immediate && Promise.all([papers, ...Object.values(counts)].map((one) => one.reload()))
  useRefreshSignal('exams', reload)
  return reactive({ papers, ...counts, reload })
}
