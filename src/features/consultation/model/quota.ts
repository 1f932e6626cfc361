import { refusalOf } from '@/lib/reply'
import { platformConfirm } from '@/ui/platformDialog'
import { go } from '@/ui/smartBack'

/** Whether the day's trainings were used up; the membership offer has then been made. */
export async function handleQuotaExceeded(error: unknown) {
  const { code, message, handled } = refusalOf(error)
  if (code !== 'QUOTA_EXCEEDED') return false
  if (handled) return true
  const text = message || '今日训练次数已用完，开通会员可无限畅练'
  if (await platformConfirm(`${text}\n\n是否前往开通会员？`)) await go('/membership')
  return true
}
