import { ref, watch } from 'vue'
import { useRoute, useRouter, type LocationQueryRaw } from 'vue-router'
import { store } from '@/store'
import { usePageShown } from '@/ui/pageShown'
import { isPanelTab, type ExamFilter, type HubTab } from './tabs'

const one = (value: unknown) => (Array.isArray(value) ? value[0] : value) as unknown
const textOf = (value: unknown) => (typeof one(value) === 'string' ? (one(value) as string) : '')

/** A question whose discussion is open; none without an id. */
export interface Discussed {
  questionId: string
  /** The comment to be found there. */
  commentId?: string
  brief?: boolean
}

/**
 * The tab of a hub page follows its address. The page outlives its being left, so it reads and writes the address
 * only while it is shown; while something is `held` open, what the address asks for waits.
 */
export function useHubAddress(held: () => boolean) {
  const route = useRoute()
  const router = useRouter()
  const shown = usePageShown()
  const { path, meta } = route
  const standalone = Boolean(meta.standaloneExam)

  const tab = ref<HubTab>(standalone ? (meta.examView ?? 'public') : 'bank')
  const filter = ref<ExamFilter>(standalone ? (meta.examFilter ?? 'all') : 'paid')
  /** The paper that the address asks for. */
  const wantedExam = ref('')
  const discussed = ref<Discussed>({ questionId: '' })

  const here = () => shown.value && route.path === path
  const rewrite = (query: LocationQueryRaw) => here() && router.replace({ path, query })

  function follow(returned: boolean) {
    const { openExam, questionId, commentId } = route.query
    const wanted = textOf(route.query.tab)
    wantedExam.value = textOf(openExam)
    if (wantedExam.value) {
      if (!standalone) tab.value = 'public'
      return
    }
    if (standalone) return
    if (store.isGuest) {
      if (returned || isPanelTab(tab.value)) tab.value = 'bank'
    } else if (textOf(questionId)) {
      tab.value = 'my-comments'
      discussed.value = { questionId: textOf(questionId), commentId: textOf(commentId) }
      void rewrite({ tab: 'my-comments' })
    } else if (isPanelTab(wanted)) {
      tab.value = wanted
    } else {
      // a paper that was opened by its address leaves the list behind it
      if (returned || isPanelTab(tab.value)) tab.value = 'bank'
      if (wanted) void rewrite({})
    }
    if (returned) filter.value = 'paid'
  }

  watch(
    [here, () => here() && JSON.stringify(route.query), held],
    ([isHere, , holding], [wasHere]) => {
      if (isHere && !holding) follow(!wasHere)
    },
    { immediate: true },
  )

  return {
    standalone,
    tab,
    filter,
    wantedExam,
    discussed,
    /** The paper that the address asked for is open, or can't be. */
    forgetExam: () => wantedExam.value && rewrite({}),
    openTab: (panel: HubTab) =>
      router.push({ path: '/exam', query: isPanelTab(panel) ? { tab: panel } : {} }),
  }
}
