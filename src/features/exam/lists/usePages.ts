import { computed, reactive, ref } from 'vue'
import { limited } from '@/lib/limited'
import { refuseFailed } from '@/lib/reply'
import { showToast } from '@/ui/toast'
import { useLoaded } from '@/ui/useLoaded'

interface PageReply<Row> {
  success?: boolean
  message?: string
  items?: Row[]
  total?: number
}

/** A list that is leafed through page by page, for `PagePager`. */
export function usePages<Row>(
  load: (page: number, size: number) => Promise<PageReply<Row>>,
  { size = 10, immediate = true } = {},
) {
  const wanted = ref(1)

  async function fetchPage(page: number) {
    const { items = [], total = items.length } = refuseFailed(await limited(() => load(page, size)))
    return { page, items, total }
  }
  const list = useLoaded(
    async () => {
      const found = await fetchPage(wanted.value)
      // the list has become shorter since
      return found.items.length || found.page === 1
        ? found
        : fetchPage(Math.max(1, Math.ceil(found.total / size)))
    },
    { immediate, isEmpty: ({ items }) => !items.length },
  )
  const page = computed(() => list.value?.page ?? 1)
  const pages = computed(() => Math.ceil((list.value?.total ?? 0) / size))

  async function show(next: number) {
    wanted.value = next
    const done = await list.reload()
    wanted.value = page.value
    if (!done && list.value) showToast(list.error, 'error')
    return done
  }

  return reactive({
    items: computed(() => list.value?.items ?? []),
    total: computed(() => list.value?.total ?? 0),
    page,
    pages,
    size,
    loading: computed(() => list.loading),
    state: computed(() => list.state),
    /** Fetches the page on screen anew. */
    reload: () => show(page.value),
    /** Shows a page, if there is one. */
    go: async (next: number) => next >= 1 && next <= pages.value && show(next),
    /** Begins anew at the first page, for another filter or search. */
    restart() {
      wanted.value = 1
      return list.restart()
    },
  })
}
