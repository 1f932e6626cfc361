import { computed, reactive, ref, watch } from 'vue'
import type { NewsArticle } from '@/api/community'
import type { MemberExam } from '@/api/exam'
import { addedOptions, withOptions } from '@/lib/callOptions'
import { nextPaint } from '@/lib/nextPaint'
import { itemsOf, refuseFailed } from '@/lib/reply'
import { store } from '@/store'
import { keepMembership } from '@/store/membership'
import { bumpStreak } from '@/store/streak'
import { useLoaded } from '@/ui/useLoaded'
import { useRun } from '@/ui/useRun'

type Clients = typeof import('./clients')

/** The clients are big and would hold up the first picture of the page. */
const clientsAfterPaint = () => nextPaint().then(() => import('./clients'))

const REST = 60_000

/** The news wait this long for the weak points, which stand above them. */
const PATIENCE = 1500

// papers are named by the UTC date
const isTodays = ({ exam_date }: MemberExam) => exam_date === new Date().toISOString().slice(0, 10)

const usePart = <T>(call: (clients: Clients) => Promise<T>) =>
  useLoaded(
    async () => {
      const added = addedOptions()
      const clients = await clientsAfterPaint()
      return withOptions(added, () => call(clients))
    },
    { immediate: false },
  )

/** What the home page shows. Each part has a call of its own and keeps what it had when that one fails. */
export function useDashboard() {
  const userId = () => store.userId ?? ''
  const news = usePart(async ({ communityAPI }) =>
    itemsOf<NewsArticle>(await communityAPI.listNews({ page: 1, page_size: 3 })).slice(0, 3),
  )
  const practice = usePart(async ({ examAPI }) => refuseFailed(await examAPI.getQuestionBankTodayStats()))
  const overview = usePart(({ consultationAPI }) => consultationAPI.getTodayOverview(userId()))
  const membership = usePart(({ membershipAPI }) => membershipAPI.status())
  watch(
    () => membership.value,
    (reply) => keepMembership(userId(), reply?.data),
    { flush: 'sync' },
  )
  const { wait } = useRun()
  const waited = ref(false)
  const profile = usePart(({ competenceAPI }) => {
    void wait(PATIENCE).then(() => (waited.value = true))
    return competenceAPI.getProfileV2()
  })
  const papers = usePart(async ({ examAPI }) =>
    itemsOf<MemberExam>(await examAPI.getMemberDailyExams(userId(), 5)),
  )

  /** Null is what hasn't been heard yet. */
  const facts = reactive({
    news: computed(() => news.value),
    newsFailed: computed(() => Boolean(news.error) && !news.loading),
    practice: computed(() => practice.value),
    overview: computed(() => overview.value),
    weakPoints: computed(() => {
      if (!profile.value && !profile.error && !waited.value) return null
      return (profile.value?.data?.weak_knowledge_points ?? []).slice(0, 6)
    }),
    hasPaper: computed(() => Boolean(papers.value?.some(isTodays)) && !papers.error),
  })

  let refreshedAt = 0
  /** Rests for a minute after each refresh unless it is forced. Doesn't wait for the news. */
  async function refresh(force = false) {
    bumpStreak()
    if (!force && Date.now() - refreshedAt < REST) return
    refreshedAt = Date.now()
    void news.reload()
    if (!store.isRealUser) return
    await Promise.all([practice, overview, membership, profile, papers].map((part) => part.reload()))
  }

  return { facts, refresh }
}
