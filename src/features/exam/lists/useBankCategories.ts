import { examAPI, type QuestionBankCategories } from '@/api/exam'
import { refuseFailed } from '@/lib/reply'
import { remembered } from '@/store/remembered'
import { useLoaded } from '@/ui/useLoaded'

/** What the question bank holds. Every page shows at once what the one before has loaded. */
export const useBankCategories = () =>
  useLoaded(() => examAPI.getQuestionBankCategories().then(refuseFailed), {
    into: remembered<QuestionBankCategories>('bankCategories'),
    isEmpty: ({ total, uncategorized_count, categories }) =>
      !total && !uncategorized_count && !categories?.some(({ count }) => count),
  })
