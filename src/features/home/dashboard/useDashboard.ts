import { reactive } from 'vue'
import type { NewsArticle } from '@/api/community'
import type { KnowledgePoint } from '@/api/competence'
import type { TodayOverview } from '@/api/consultation'
import type { MemberExam, QuestionBankTodayStats } from '@/api/exam'
import { itemsOf } from '@/lib/reply'
import { store } from '@/store'
import { bumpStreak } from '@/store/streak'
import { userTicket } from '@/store/userTicket'

type Clients = typeof import('./clients')

/** The clients are big and would hold up the first picture of the page. */
const clientsAfterPaint = () =>
  new Promise<void>((done) => requestAnimationFrame(() => setTimeout(done))).then(() => import('./clients'))

const REST = 60_000

// papers are named by the UTC date
const isTodays = ({ exam_date }: MemberExam) => exam_date === new Date().toISOString().slice(0, 10)

/** What the home page shows. Each part has a call of its own and keeps what it had when that one fails. */
export function useDashboard() {
  /** Null is what hasn't been heard yet. */
  const facts = reactive({
    practice: null as QuestionBankTodayStats | null,
    overview: null as TodayOverview | null,
    isMember: false,
    memberUntil: null as string | null,
    hasPaper: false,
    weakPoints: null as KnowledgePoint[] | null,
    news: null as NewsArticle[] | null,
    newsFailed: false,
  })
  const answered: Record<string, number> = {}
  let refreshes = 0
  let refreshedAt = 0

  /** Loads the parts of one refresh. What a later one has brought stays, and so does another user's page. */
  function loader() {
    const current = ++refreshes
    const sameUser = userTicket()
    const clients = clientsAfterPaint()
    return async function load<T>(
      part: string,
      call: (clients: Clients) => Promise<T>,
      keep: (reply: T) => void,
      failed?: () => void,
    ) {
      const newest = () => sameUser() && current >= (answered[part] ?? 0)
      try {
        const reply = await call(await clients)
        if (!newest()) return
        keep(reply)
        answered[part] = current
      } catch {
        if (newest()) failed?.()
      }
    }
  }

  /** Rests for a minute after each refresh unless it is forced. Doesn't wait for the news. */
  async function refresh(force = false) {
    bumpStreak()
    if (!force && Date.now() - refreshedAt < REST) return
    refreshedAt = Date.now()
    const load = loader()
    const userId = store.isRealUser ? store.userId : null

    facts.newsFailed = false
    void load(
      'news',
      ({ communityAPI }) => communityAPI.listNews({ page: 1, page_size: 3 }),
      (reply) => (facts.news = itemsOf<NewsArticle>(reply).slice(0, 3)),
      () => (facts.newsFailed = true),
    )
    if (!userId) return
    await Promise.all([
      load(
        'practice',
        ({ examAPI }) => examAPI.getQuestionBankTodayStats(),
        (reply) => reply.success !== false && (facts.practice = reply),
      ),
      load(
        'overview',
        ({ consultationAPI }) => consultationAPI.getTodayOverview(userId),
        (reply) => (facts.overview = reply),
      ),
      load(
        'membership',
        ({ membershipAPI }) => membershipAPI.status(),
        ({ data }) => {
          facts.isMember = Boolean(data?.is_vip)
          facts.memberUntil = data?.expire_at ?? null
        },
      ),
      load(
        'profile',
        ({ competenceAPI }) => competenceAPI.getProfileV2(),
        ({ data }) => data && (facts.weakPoints = (data.weak_knowledge_points ?? []).slice(0, 6)),
        () => (facts.weakPoints ??= []),
      ),
      load(
        'paper',
        ({ examAPI }) => examAPI.getMemberDailyExams(userId, 5),
        (reply) => (facts.hasPaper = itemsOf<MemberExam>(reply).some(isTodays)),
        () => (facts.hasPaper = false),
      ),
    ])
  }

  return { facts, refresh }
}
