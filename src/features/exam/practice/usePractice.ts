/*
 * Keeps the state of one practice session: which question is shown, what was answered and graded,
 * and whether the reader stands at a question, the wall or the end. `load` feeds a paged list that
 * starts at the page of the resume point, and `place` is an index into the whole category, so
 * `offset` must be taken off to find the item in the list. Limits and locked counts come with each
 * page and decide the stage. Grading works by question id and may finish after the reader has
 * moved on.
 */
import { until } from '@vueuse/core'
import { computed, reactive, ref, watch } from 'vue'
import type { Id } from '@/api/call'
import { examAPI, type GradedAnswer, type Question } from '@/api/exam'
import { limited } from '@/lib/limited'
import { hasAnswer } from '@/lib/questionAnswers'
import { refusalOf, refuseFailed } from '@/lib/reply'
import { store } from '@/store'
import { showToast } from '@/ui/toast'
import { usePagedList } from '@/ui/usePagedList'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { effectiveFreeLimit, QUESTION_BANK_FREE_LIMIT } from '../lists/categories'
import { PRACTICE_PAGE_SIZE, tagOf } from './category'

interface Practice {
  /** A category, "all", "__uncategorized__" or "tag:…". */
  categoryId: string
  /** Only questions with one of these tags. */
  tags: string[]
  /** The place to begin at, from 0. */
  resume: number
}

/** Walks through the questions of a category one by one; each is graded by the server. */
export function usePractice({ categoryId, tags, resume }: Practice) {
  const lock = useSubmitLock()
  // Resuming at 23 with pages of 10 skips 2 pages and gives an offset of 20; question 24 is then
  // item 3 of the list.
  const pagesBefore = Math.floor(resume / PRACTICE_PAGE_SIZE)
  const offset = pagesBefore * PRACTICE_PAGE_SIZE

  /** In the category, from 0. Past the last question it is at the end. */
  const place = ref(resume)
  // Everything before this place counts as answered already.
  const begun = ref(resume)
  const graded = ref(0)
  const limit = ref(QUESTION_BANK_FREE_LIMIT)
  const locked = ref(0)
  const refused = ref(false)

  async function load(page: number, page_size: number) {
    // The list counts its pages from 1, the server those of the whole category.
    const number = pagesBefore + page
    const query = { category_id: categoryId, page: number, page_size, tags: tags.join(',') || undefined }
    const reply = await examAPI.getQuestionBankQuestions(query).catch((reason: unknown) => {
      // Set before the error is thrown on, so that the stage can tell a refused tag while the list
      // still learns of the failure.
      refused.value = Boolean(tagOf(categoryId)) && refusalOf(reason).status === 403
      throw reason
    })
    const { items = [], total, total_pages = 0, free_limit, locked_count } = refuseFailed(reply)
    limit.value = effectiveFreeLimit(free_limit, limit.value)
    const all = total || offset + items.length
    // If the server gives no number, whatever lies beyond the limit counts as locked: 30 questions
    // with a limit of 10 leave 20.
    locked.value = locked_count ?? Math.max(0, all - limit.value)
    // the category has become shorter since
    if (page === 1 && items.length)
      begun.value = place.value = Math.min(place.value, offset + items.length - 1)
    return { ...reply, total: all, has_more: number < total_pages }
  }
  const list = usePagedList<Question>({ load, size: PRACTICE_PAGE_SIZE })

  // One past the last loaded place, not the end of the category; it grows with each page.
  const end = computed(() => offset + list.items.length)
  // The order matters: a refused tag also leaves the list empty and would otherwise look like
  // loading.
  const stage = computed(() => {
    if (refused.value) return 'members'
    if (!list.items.length && !list.state.empty) return 'loading'
    if (locked.value && (place.value >= limit.value || place.value >= end.value)) return 'wall'
    return place.value < end.value ? 'question' : 'done'
  })
  const question = computed(() =>
    stage.value === 'question' ? (list.items[place.value - offset] ?? null) : null,
  )

  // Keyed by question id rather than by place, so a late grading lands at its own question.
  const answers = reactive(new Map<Id, unknown>())
  const results = reactive(new Map<Id, GradedAnswer>())
  // Holds the first showing only; coming back to a question does not restart its clock.
  const shownAt = new Map<Id, number>()
  const answer = computed({
    get: () => question.value && answers.get(question.value.id),
    set: (value) => question.value && answers.set(question.value.id, value),
  })
  const result = computed(() => (question.value && results.get(question.value.id)) ?? null)
  // The lock is named after the question, so a grading under way does not mark the next question
  // as busy.
  const grading = computed(() => Boolean(question.value && lock.busy(`grade ${question.value.id}`)))
  watch(question, (asked) => asked && !shownAt.has(asked.id) && shownAt.set(asked.id, Date.now()), {
    immediate: true,
  })

  /** The next page is on its way before it is needed. */
  watch(
    () => list.more && place.value >= end.value - 2,
    (near) => near && void list.next(),
  )

  async function submit() {
    // The question, answer, place and time are taken before the wait, since the reader may have
    // moved on when the reply comes.
    const asked = question.value
    const given = answer.value
    if (!asked || !hasAnswer(given) || result.value) return
    const at = place.value
    const elapsedMs = Math.max(0, Date.now() - (shownAt.get(asked.id) ?? Date.now()))
    const reply = await lock.send(
      `grade ${asked.id}`,
      () => examAPI.gradeQuestionBankPractice(store.userId ?? '', asked.id, given),
      '判分失败，请重试',
    )
    if (!reply) return
    results.set(asked.id, reply)
    // A question before the starting place is already in `begun` and must not count twice.
    if (at >= begun.value) graded.value++
    // Not awaited, so saving never holds up the result. Under a tag filter nothing is saved, as
    // places then count within the filtered questions.
    if (store.isRealUser && !tags.length) void save(at, asked.id, elapsedMs)
  }

  // The position stays below the limit: with 10 free questions it is 9 at most. A failure is only
  // logged.
  async function save(at: number, questionId: Id, elapsedMs: number) {
    const progress = {
      doctorId: store.userId ?? '',
      categoryId,
      position: Math.min(at, limit.value - 1),
      questionId,
      total: list.total,
      elapsedMs: elapsedMs || null,
    }
    await limited(() => examAPI.saveQuestionBankProgress(progress)).catch(() =>
      console.warn('保存刷题进度失败'),
    )
  }

  /** The end and the wall come only after a page that said so. */
  const next = () =>
    lock.run('next', async () => {
      const from = place.value
      // At the last free question the step to the wall needs no further page.
      const atWall = locked.value && from + 1 >= limit.value
      if (from + 1 >= end.value && list.more && !atWall) {
        // The watcher above may have started this page already; waiting for it avoids a second
        // request.
        if (list.loadingMore) await until(() => list.loadingMore).toBe(false)
        else await list.next()
        // Still no question there, so the reader stays instead of landing on a false end.
        if (from + 1 >= end.value && list.more) return showToast('加载题目失败，请重试', 'error')
      }
      // If the reader went back during the wait, the place is left alone.
      if (place.value === from) place.value++
    })

  // With 30 questions and a limit of 10 this is 10, the base of the percentage.
  const reachable = computed(() => Math.min(list.total, limit.value))
  const answered = computed(() => begun.value + graded.value)

  return reactive({
    stage,
    list,
    question,
    place,
    answer,
    result,
    grading,
    /** The next question is still on its way. */
    waiting: computed(() => lock.busy('next')),
    isFirst: computed(() => place.value <= offset),
    locked,
    reachable,
    answered,
    percent: computed(() => (reachable.value ? (answered.value / reachable.value) * 100 : 0)),
    submit,
    next,
    previous() {
      // Pages before the offset were never loaded, so there is nothing to go back to.
      if (place.value > offset) place.value--
    },
  })
}
