import { later } from '@/lib/later'
import { limited } from '@/lib/limited'
import { confirmDialog } from '@/ui/dialog'

interface GateOptions {
  title?: string
  body?: string
  confirmText?: string
  cancelText?: string
  /** Key or name of the privilege that the backend refused. */
  feature?: string
}

/** Offers the membership centre; "member" when the user chose to go there. */
export async function memberGateDialog({
  title = '',
  body = '',
  confirmText = '去开通',
  cancelText = '先不开通',
  feature = '',
}: GateOptions): Promise<'member' | false> {
  const from = String(feature || title).slice(0, 40)
  trackFunnel('trigger', from)
  if ((await confirmDialog({ title, body, confirmText, cancelText })) !== true) return false
  later(async () => {
    const { router } = await import('@/app/router')
    await router.push({ path: '/membership', query: from ? { from } : {} })
  })
  return 'member'
}

/** Reports a step on the way to a membership, for signed-in users only. */
export function trackFunnel(stage: string, feature = '') {
  later(async () => {
    const { store } = await import('@/store')
    if (!store.isRealUser) return
    const { membershipAPI } = await import('@/api/membership')
    await limited(() => membershipAPI.funnelEvent(stage, feature))
  })
}
