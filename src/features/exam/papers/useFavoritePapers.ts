/*
 * Flips the star of a paper in the hub's shared list first and asks the server afterwards. Guests
 * are sent to the login prompt before anything changes.
 */
import { examAPI, type ExamPaper } from '@/api/exam'
import { store } from '@/store'
import { toast } from '@/ui/toast'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { promptExamLogin } from '../hub/useExamGate'
import type { ExamHub } from '../hub/useExamHub'

/** The star on public papers. It changes at once and turns back when the server refuses. */
export function useFavoritePapers({ papers }: ExamHub) {
  const lock = useSubmitLock()
  const mark = ({ id }: ExamPaper, is_favorited: boolean) =>
    (papers.value = papers.value?.map((one) => (one.id === id ? { ...one, is_favorited } : one)) ?? null)

  async function toggle(paper: ExamPaper) {
    if (!store.isRealUser) return promptExamLogin()
    // Fixed before the call, because the request, the toast and the turning back must all speak of
    // the same value. `mark` replaces the list entry with a copy, so `paper` itself keeps its old
    // flag.
    const favorited = !paper.is_favorited
    mark(paper, favorited)
    const call = () => examAPI.toggleExamFavorite(paper.id, store.userId ?? '', favorited)
    if (await lock.send(paper.id, call, '操作失败，请重试'))
      toast.success(favorited ? '已收藏' : '已取消收藏')
    else mark(paper, !favorited)
  }
  return { toggle, busy: ({ id }: ExamPaper) => lock.busy(id) }
}
