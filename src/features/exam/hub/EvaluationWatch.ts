import { defineComponent } from 'vue'
import { useEvaluationTask } from '@/features/evaluation'

/** Waits for what the AI says of an attempt, without a look of its own: the page outlives the paper. */
export const EvaluationWatch = defineComponent(
  ({ submissionId, arrived }: { submissionId: string; arrived: () => Promise<unknown> }) => {
    const task = useEvaluationTask('exam_submission', submissionId, async () => {
      await arrived()
      return true
    })
    void task.follow()
    return () => null
  },
  { props: ['submissionId', 'arrived'] },
)
