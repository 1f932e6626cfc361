import { useRouter } from 'vue-router'
import { rankAPI } from '@/api/rank'
import { limited } from '@/lib/limited'
import { useRun } from '@/ui/useRun'

/** Once the rest has come, asks for a fresh promotion and opens its report, unless the page was left. */
export async function usePromotionCheck(userId: string, rest: Array<{ fetch: () => Promise<boolean> }>) {
  const router = useRouter()
  const run = useRun()
  await Promise.all(rest.map((part) => part.fetch()))
  if (!run.shown()) return
  const reply = await limited(() => rankAPI.checkPromotion(userId)).catch(() => null)
  if (!reply?.success || !reply.data?.promoted || !run.shown()) return
  await router.push({ name: 'Promotion', query: { recordId: reply.data.promotion_record_id } })
}
