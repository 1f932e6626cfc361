/*
 * Lets a user answer the questions of a paged book again, one at a time. `open` sets the entry and
 * clears its answer and result, `submit` has the answer graded, and `move` goes to a neighbour,
 * turning the book's page where needed. Index and position follow from the open entry, and `close`
 * calls `onGraded` if anything was graded since the last close.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { examAPI, type GradedAnswer, type Question, type WrongQuestion } from '@/api/exam'
import { hasAnswer } from '@/lib/questionAnswers'
import { store } from '@/store'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { answerOf } from '../question/model'

interface Book {
  items: WrongQuestion[]
  total: number
  page: number
  pages: number
  size: number
  loading: boolean
  go: (page: number) => Promise<boolean>
}

/** The question as the renderer takes it. */
const asQuestion = (one: WrongQuestion): Question => ({
  ...one,
  id: one.question_id,
  type: one.question_type,
  content: one.question_text,
  reference_answer: undefined,
  explanation: undefined,
  correct_answer: undefined,
})

/** One wrong question at a time, answered anew. */
export function useRedo(book: Book, onGraded: () => unknown) {
  const lock = useSubmitLock()
  const entry = shallowRef<WrongQuestion | null>(null)
  const answer = ref<unknown>()
  const result = shallowRef<GradedAnswer | null>(null)
  let graded = false

  const index = computed(() => book.items.findIndex((one) => one.question_id === entry.value?.question_id))
  // Counts from 1 across pages: on page 3 with a size of 20, index 4 gives 2 * 20 + 4 + 1 = 45. It
  // is 0 when the entry isn't among the loaded items.
  const position = computed(() => (index.value < 0 ? 0 : (book.page - 1) * book.size + index.value + 1))

  function again() {
    answer.value = answerOf(entry.value?.question_type)
    result.value = null
  }
  function open(one: WrongQuestion) {
    entry.value = one
    again()
  }

  async function submit() {
    const one = entry.value
    if (!one || !hasAnswer(answer.value)) return
    const reply = await lock.send(
      'submit',
      () => examAPI.redoWrongQuestion(store.userId ?? '', one.question_id, answer.value),
      '提交失败',
    )
    if (!reply) return
    graded = true
    // a result belongs to its question, whatever is open by now
    if (entry.value === one) result.value = reply
  }

  /** To the question before or after, also across the pages of the book. */
  const move = (step: 1 | -1) =>
    lock.run('move', async () => {
      const here = index.value
      if (here < 0) return
      // Past either end of the page this is undefined, and the book has to turn.
      const near = book.items[here + step]
      if (near) return open(near)
      // The entry is checked again after the wait, because closing meanwhile must not be undone by
      // opening the next question.
      if (!(await book.go(book.page + step)) || !entry.value) return
      // Forward lands on the first item of the new page, backward on the last.
      const next = book.items.at(step > 0 ? 0 : -1)
      if (next) open(next)
    })

  function close() {
    entry.value = null
    if (graded) void onGraded()
    graded = false
  }

  return reactive({
    entry,
    question: computed(() => entry.value && asQuestion(entry.value)),
    answer,
    result,
    position,
    ready: computed(() => hasAnswer(answer.value)),
    busy: lock.busy,
    open,
    again,
    submit,
    move,
    close,
  })
}

export type Redo = ReturnType<typeof useRedo>
