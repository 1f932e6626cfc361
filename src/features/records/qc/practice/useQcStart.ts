import { nextTick } from 'vue'
import { useRouter } from 'vue-router'
import type { Id } from '@/api/call'
import { medicalQcAPI, type QcSessionPayload } from '@/api/medicalQc'
import { refusalOf } from '@/lib/reply'
import { platformConfirm } from '@/ui/platformDialog'
import { showToast } from '@/ui/toast'
import { useSubmitLock } from '@/ui/useSubmitLock'

/** Ways into a session: a new or unfinished one of a record, or one from the history. */
export function useQcStart(mayBegin: () => boolean | undefined, open: (session: QcSessionPayload) => void) {
  const router = useRouter()
  const lock = useSubmitLock()

  async function offerMembership(reason = '病历质控为会员专享功能，开通会员即可无限次练习') {
    if (await platformConfirm(`${reason}\n\n是否前往开通会员？`)) await router.push('/membership')
  }

  /** An unfinished session may be gone on with, whatever the right to begin another. */
  async function start(recordId: Id, unfinished = false) {
    if (!mayBegin() && !unfinished) return offerMembership()
    const session = await lock.send(
      'open',
      () =>
        medicalQcAPI.startSession(recordId).catch((reason: unknown) => {
          const { code, message } = refusalOf(reason)
          if (code !== 'VIP_REQUIRED') throw reason
          void offerMembership(message)
          return null
        }),
      '开始练习失败',
    )
    if (!session) return
    open(session)
    // above the practice's own bar
    await nextTick()
    if (session.resumed) showToast('已恢复上次未完成的标注')
  }

  async function reopen(sessionId: Id) {
    const session = await lock.send('open', () => medicalQcAPI.getSession(sessionId), '加载失败')
    if (session) open(session)
  }

  return { start, reopen, starting: () => lock.busy('open') }
}
