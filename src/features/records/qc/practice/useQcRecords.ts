/*
 * Holds the state of the practice list: the chosen class, the paged records, the overview and the
 * access that arrives with each page. A change of class starts the list again and refreshes the
 * overview.
 */
import { reactive, ref, watch } from 'vue'
import { medicalQcAPI, type QcRecordSummary } from '@/api/medicalQc'
import type { PrivilegeAccess } from '@/lib/memberAccess'
import { useLoaded } from '@/ui/useLoaded'
import { usePagedList } from '@/ui/usePagedList'

/** The teaching records of one class, with the user's right to practise and their totals. */
export function useQcRecords() {
  // Empty means no filter; the request then sends undefined.
  const recordClass = ref('')
  // until the list has said more
  const access = ref<PrivilegeAccess>({ allowed: true })

  const classes = useLoaded(() => medicalQcAPI.listRecordClasses().then(({ items }) => items))
  const overview = useLoaded(() => medicalQcAPI.overview())
  const records = usePagedList<QcRecordSummary>({
    async load(page, page_size) {
      const reply = await medicalQcAPI.listRecords({
        record_class: recordClass.value || undefined,
        page,
        page_size,
      })
      // A reply without access leaves the last known one in place.
      if (reply.access) access.value = reply.access
      return reply
    },
  })

  const reload = () => Promise.all([records.reload(), overview.reload()])
  watch(recordClass, () => {
    void records.restart()
    void overview.reload()
  })
  return reactive({ recordClass, access, classes, overview, records, reload })
}
export type QcRecords = ReturnType<typeof useQcRecords>
