import { onMounted, ref } from 'vue'
import { useRoute, type RouteLocationRaw } from 'vue-router'
import { consultationAPI } from '@/api/consultation'
import { refusalOf } from '@/lib/reply'
import { store } from '@/store'
import { go } from '@/ui/smartBack'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import { continueConsultation } from '../model/continueConsultation'

export const RECORDS = '/consultation?tab=history'
const ENDED = ['ended', 'auto_ended', 'completed']

/** Puts the consultation that the route names, or else the store's, in place and then calls `onReady`. */
export function useOpenConsultation(onReady: () => void) {
  const route = useRoute()
  const run = useRun()
  const ready = ref(false)

  const leaveFor = (target: RouteLocationRaw) => void go(target, { replace: true })

  /** The record, or why there is none. */
  async function load(id: string) {
    try {
      const { success, data, message } = await consultationAPI.getDetail(id)
      if (success && data) return data
      return { fault: message || '加载对话详情失败' }
    } catch (error) {
      console.error('Load consultation error:', refusalOf(error).status ?? '')
      return { fault: '加载失败，请检查网络连接' }
    }
  }

  onMounted(async () => {
    const alive = run.begin()
    if (!store.user) return leaveFor('/')
    const id = String(route.params.id || route.query.id || '')
    const inPlace =
      store.consultationId && (!id || (route.query.resume === 'true' && id === String(store.consultationId)))
    if (!id && !inPlace) return leaveFor('/consultation')
    if (!inPlace) {
      const record = await load(id)
      if (!alive()) return
      if ('fault' in record) {
        showToast(record.fault, 'error')
        return leaveFor(RECORDS)
      }
      if (ENDED.includes(record.status)) return leaveFor({ name: 'ConsultationDetail', params: { id } })
      continueConsultation(record)
    }
    ready.value = true
    // so that a reload finds the way back
    if (!id) leaveFor({ query: { ...route.query, id: store.consultationId } })
    onReady()
  })

  return ready
}
