import { computed, reactive, ref, toRaw, type Ref } from 'vue'
import { limited } from '@/lib/limited'
import { dataOf, errorText, itemsOf, refuseFailed } from '@/lib/reply'
import { useLatest, type Alive } from './useLatest'
import { useRetry } from './useRetry'

interface PagedListOptions<T> {
  load: (page: number, size: number) => Promise<unknown>
  size?: number
  /** Rows with the same id are one row. */
  idOf?: (item: T) => unknown
  /** The name of the list inside the reply, where it has one of its own. */
  name?: string
  /** False leaves the first load to the page. */
  immediate?: boolean
  seconds?: number
}

interface PageReply {
  total?: number
  total_pages?: number
  has_more?: boolean
  hasMore?: boolean
}

const isRecord = (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value)

/** What a reply says about its list, beside the rows or one level further in. */
function pagingOf(reply: unknown): PageReply {
  const inner = dataOf<unknown>(reply)
  return {
    ...(isRecord(inner) ? (inner as PageReply) : {}),
    ...(isRecord(reply) ? (reply as PageReply) : {}),
  }
}

/** A list that comes page by page and keeps on screen what it has. */
export function usePagedList<T>({
  load,
  size = 20,
  idOf = (item) => (item as { id?: unknown }).id,
  name,
  immediate = true,
  seconds,
}: PagedListOptions<T>) {
  const items = ref([]) as Ref<T[]>
  const total = ref(0)
  const arrived = ref(0)
  const more = ref(false)
  const loading = ref(false)
  const loadingMore = ref(false)
  const error = ref('')

  /** A row that comes again takes its old place. */
  function merge(rows: T[]) {
    const byId = new Map<unknown, T>()
    for (const row of [...toRaw(items.value), ...rows]) byId.set(idOf(row) ?? row, row)
    items.value = [...byId.values()]
  }

  function follows(rows: T[], { has_more, hasMore = has_more, total_pages, total: all }: PageReply) {
    if (!rows.length) return false
    if (typeof hasMore === 'boolean') return hasMore
    if (typeof total_pages === 'number') return arrived.value < total_pages
    if (typeof all === 'number') return items.value.length < all
    return rows.length >= size
  }

  /** True when the page is on screen. */
  async function fetchPage(page: number, mine: Alive) {
    try {
      const reply = await limited(() => load(page, size), seconds, mine.signal)
      if (!mine()) return false
      const paging = refuseFailed(pagingOf(reply))
      const rows = itemsOf<T>(reply, name)
      if (page === 1) items.value = []
      merge(rows)
      arrived.value = page
      more.value = follows(rows, paging)
      total.value = paging.total ?? items.value.length
      error.value = ''
      return true
    } catch (reason) {
      if (!mine()) return false
      // a list that stays on screen has only its next page to complain about
      if (page > 1 || !items.value.length) error.value = errorText(reason, '') || '请稍后重试'
      return false
    } finally {
      if (mine()) loading.value = loadingMore.value = false
    }
  }

  let current: Alive | undefined
  /** Fetches the first page anew, while what is on screen stays. False when that failed. */
  const { restart: reload } = useLatest((mine) => {
    current = mine
    loadingMore.value = false
    loading.value = true
    return fetchPage(1, mine)
  })

  /** Empties the list and begins again, for another filter or search. */
  function restart() {
    items.value = []
    total.value = arrived.value = 0
    more.value = false
    return reload()
  }

  async function next() {
    if (!current || !more.value || loading.value || loadingMore.value) return
    loadingMore.value = true
    await fetchPage(arrived.value + 1, current)
  }

  const failed = computed(() => Boolean(error.value))
  /** For ListState: says "loading" or "failed" only with nothing on screen, "empty" only when that is known. */
  const state = computed(() => {
    const nothing = !items.value.length
    const known = arrived.value > 0 && !failed.value
    return {
      loading: nothing && loading.value && !known,
      error: nothing && !loading.value ? error.value : '',
      empty: nothing && known,
    }
  })

  useRetry(
    () => failed.value && !loading.value && !loadingMore.value,
    () => (items.value.length ? next() : reload()),
  )
  if (immediate) void reload()
  return reactive({ items, total, more, loading, loadingMore, failed, state, reload, restart, next })
}
