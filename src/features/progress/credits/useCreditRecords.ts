import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { creditAPI, type CreditRecord } from '@/api/credit'
import { usePagedList } from '@/ui/usePagedList'

/** The lines of somebody's ledger, of all modules or of one. */
export function useCreditRecords(userId: string) {
  const module = ref('')
  const list = usePagedList<CreditRecord>({
    load: (page, page_size) =>
      creditAPI.getRecords(userId, { page, page_size, module: module.value || undefined }),
    name: 'records',
  })

  /** What is on screen when another module is chosen bridges the wait, as far as it belongs there. */
  const held = shallowRef<CreditRecord[]>([])
  watch(module, () => {
    held.value = list.items
    void list.restart()
  })
  const shown = computed(() =>
    list.state.loading
      ? held.value.filter((record) => !module.value || record.module === module.value)
      : list.items,
  )
  return reactive({ module, list, shown })
}
