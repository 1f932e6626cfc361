import { reactive } from 'vue'
import { creditAPI, type CreditExchangeOption } from '@/api/credit'
import { granted } from '@/lib/reply'
import { toast } from '@/ui/toast'
import { useLoaded } from '@/ui/useLoaded'
import { useSubmitLock } from '@/ui/useSubmitLock'

interface Exchange {
  userId: string
  /** The credits that somebody has, once they are known. */
  balance: () => number | undefined
  /** After an exchange, also one whose answer was lost. */
  onSpent: () => void
}

/** Turns credits into continuing education credits, one exchange at a time. */
export function useCreditExchange({ userId, balance, onSpent }: Exchange) {
  const options = useLoaded(
    async () => granted(await creditAPI.getExchangeOptions(userId)).exchange_options ?? [],
    { immediate: false },
  )
  const history = useLoaded(async () => granted(await creditAPI.getExchangeRecords(userId)).records ?? [], {
    immediate: false,
  })
  /** What was typed, by the option's type. */
  const amounts = reactive(new Map<string, number>())
  const lock = useSubmitLock()

  const refresh = () => Promise.all([options.reload(), history.reload()])

  async function exchange({ type, system_credits_per_unit }: CreditExchangeOption) {
    const amount = amounts.get(type) ?? 0
    if (!amount || amount < system_credits_per_unit) return toast.warning('请输入有效的学分数量')
    if (amount > (balance() ?? Infinity)) return toast.error('学分余额不足')
    const reply = await lock.send(
      'exchange',
      () => creditAPI.exchange({ user_id: userId, exchange_type: type, amount }),
      '兑换失败，请稍后重试',
    )
    if (reply) {
      toast.success(`兑换成功！获得 ${reply.data?.target_credits_obtained ?? 0} 继教学分`)
      amounts.set(type, 0)
    }
    onSpent()
    void history.reload()
  }

  return reactive({ options, history, amounts, refresh, exchange, busy: () => lock.busy('exchange') })
}
