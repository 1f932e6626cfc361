/*
 * Loads the public papers page by page into one remembered list, beside a remembered mark that the
 * list is outdated. The refresh signal sets the mark, and `renew` clears it and reloads, either at
 * once or when the page is next shown.
 */
import { watch } from 'vue'
import { examAPI, type ExamPaper } from '@/api/exam'
import { limited } from '@/lib/limited'
import { refuseFailed } from '@/lib/reply'
import { store } from '@/store'
import { remembered } from '@/store/remembered'
import { useRefreshSignal } from '@/store/useRefreshSignal'
import { usePageShown } from '@/ui/pageShown'
import { useLoaded } from '@/ui/useLoaded'

const SIZE = 50
const MOST_PAGES = 100

async function loadAll() {
  const papers = new Map<string, ExamPaper>()
  for (let page = 1; page <= MOST_PAGES; page++) {
    const call = () => examAPI.getAvailableExams(store.userId ?? '', page, SIZE)
    const { data = [] } = refuseFailed(await limited(call))
    for (const paper of data) {
      // Rows can shift between two requests and turn up twice; the first one stays.
      const id = String(paper.id)
      if (!papers.has(id)) papers.set(id, paper)
    }
    // A short page is the last: 120 papers take three calls, and 100 also take three, the last one
    // empty.
    if (data.length < SIZE) break
  }
  return [...papers.values()]
}

/** The public papers, one list for the hub and all list pages. After a notice it is fetched once, by whoever shows it. */
export function usePublicExams() {
  const shown = usePageShown()
  const outdated = remembered<boolean>('publicExamsOutdated')
  const list = useLoaded(loadAll, { into: remembered<ExamPaper[]>('publicExams'), immediate: false })

  function renew() {
    if (!shown.value || !outdated.value) return
    // Cleared before the reload, so that another page sharing the mark doesn't fetch again.
    outdated.value = false
    if (list.value) void list.reload()
  }
  useRefreshSignal('exams', () => {
    if (store.isGuest) return
    outdated.value = true
    renew()
  })
  watch(shown, renew)
  return list
}
