import { onMounted, ref } from 'vue'
import { useRoute, type RouteLocationRaw } from 'vue-router'
import { consultationAPI } from '@/api/consultation'
import { limited } from '@/lib/limited'
import { errorText, granted } from '@/lib/reply'
import { store } from '@/store'
import { go } from '@/ui/smartBack'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import { continueConsultation } from '../model/continueConsultation'
import { forgetDraft } from './useDraft'

export const RECORDS = '/consultation?tab=history'
const ENDED = ['ended', 'auto_ended', 'completed']

/** Puts the consultation that the route names, or else the store's, in place and then calls `onReady`. */
export function useOpenConsultation(onReady: () => void) {
  const route = useRoute()
  const run = useRun()
  const ready = ref(false)

  const leaveFor = (target: RouteLocationRaw) => void go(target, { replace: true })

  /** The record as the server has it now; one that has ended gives way to its detail page. */
  async function load(id: string) {
    const record = granted(await limited(() => consultationAPI.getDetail(id)))
    if (!run.shown()) return null
    if (!ENDED.includes(record.status)) return record
    forgetDraft(id)
    leaveFor({ name: 'ConsultationDetail', params: { id } })
    return null
  }

  const look = () => load(String(store.consultationId)).catch(() => null)

  onMounted(async () => {
    if (!store.user) return leaveFor('/')
    const id = String(route.params.id || route.query.id || '')
    const inPlace =
      store.consultationId && (!id || (route.query.resume === 'true' && id === String(store.consultationId)))
    if (!id && !inPlace) return leaveFor('/consultation')
    if (!inPlace) {
      try {
        const record = await load(id)
        if (!record) return
        continueConsultation(record)
      } catch (error) {
        if (!run.shown()) return
        showToast(errorText(error, '加载失败，请检查网络连接'), 'error')
        return leaveFor(RECORDS)
      }
    }
    ready.value = true
    // so that a reload finds the way back
    if (!id) leaveFor({ query: { ...route.query, id: store.consultationId } })
    onReady()
  })

  return { ready, look }
}
