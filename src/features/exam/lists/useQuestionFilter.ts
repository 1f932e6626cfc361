import { useDebounceFn } from '@vueuse/core'
import { reactive, ref, watch } from 'vue'

const PAUSE = 350

/** What narrows a list of questions: their type and words of the stem, once somebody has stopped typing. */
export function useQuestionFilter(restart: () => unknown) {
  const type = ref('all')
  const text = ref('')
  const keyword = ref('')

  watch(
    text,
    useDebounceFn(() => (keyword.value = text.value.trim()), PAUSE),
  )
  watch([type, keyword], restart)

  return reactive({
    type,
    text,
    /** As the lists take it. */
    query: () => ({
      question_type: type.value === 'all' ? undefined : type.value,
      keyword: keyword.value || undefined,
    }),
  })
}

export type QuestionFilter = ReturnType<typeof useQuestionFilter>
