import { computed, inject, onScopeDispose, provide, reactive, watch, type InjectionKey } from 'vue'
import type { Id } from '@/api/call'
import { store } from '@/store'
import { isDailyExam } from './paperKinds'
import type { PanelTab } from './tabs'
import { promptExamLogin, useExamGate } from './useExamGate'
import { useHubAddress, type Discussed } from './useHubAddress'
import { useOpenPaper } from './useOpenPaper'
import { usePublicExams } from './usePublicExams'

/**
 * What an exam page holds together: its tab, the public list, the open paper and what stands before one. `refresh`
 * loads anew what the tab shows.
 */
function createHub(refresh: () => unknown) {
  const gate = useExamGate()
  const papers = usePublicExams()
  const taking = useOpenPaper(gate)
  const holds = reactive(new Set<() => unknown>())
  const held = computed(() => Boolean(taking.paper) || [...holds].some((busy) => busy()))
  const address = useHubAddress(() => held.value)
  const { tab, filter, wantedExam, discussed, standalone } = address

  let known: unknown
  watch(
    wantedExam,
    (id) => {
      known = papers.value
      // what was bought a moment ago is open only in a new list
      if (id) void papers.reload()
    },
    { immediate: true },
  )
  watch(
    () => papers.value,
    async (list) => {
      if (!list || !wantedExam.value || list === known) return
      const wanted = list.find(({ id }) => String(id) === wantedExam.value)
      if (wanted && !standalone && isDailyExam(wanted)) filter.value = 'daily'
      if (wanted) await taking.open(wanted)
      await address.forgetExam()
    },
  )

  const judged = reactive(new Set<string>())
  const renewPapers = async () => {
    if (tab.value === 'public' || tab.value === 'personalized') await refresh()
  }

  return reactive({
    standalone,
    tab,
    /** Which of the public papers are shown. */
    filter,
    papers,
    taking,
    gate,
    held,
    discussed,
    /** The panel keeps its tab, whatever the address asks for, while `busy()` is true. */
    hold(busy: () => unknown) {
      holds.add(busy)
      onScopeDispose(() => holds.delete(busy))
    },
    /** Opens one of the user's own panels. */
    openPanel: (panel: PanelTab) => (store.isGuest ? promptExamLogin() : address.openTab(panel)),
    discuss: (question: Discussed) => (discussed.value = question),
    /** For the lists of papers, when attempts have changed. */
    renewPapers,
    /** Attempts that the AI has been given to judge since the page was opened. */
    judged,
    handedIn(submissionId?: Id) {
      void renewPapers()
      if (submissionId) judged.add(String(submissionId))
    },
  })
}

export type ExamHub = ReturnType<typeof createHub>
const KEY: InjectionKey<ExamHub> = Symbol('exam hub')

export function provideExamHub(refresh: () => unknown) {
  const hub = createHub(refresh)
  provide(KEY, hub)
  return hub
}

/** For the panels of the hub. */
export function useExamHub(): ExamHub {
  const hub = inject(KEY)
  if (!hub) throw new Error('useExamHub belongs into a panel of the exam hub')
  return hub
}
