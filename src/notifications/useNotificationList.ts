import { useEventListener } from '@vueuse/core'
import { onUnmounted, ref } from 'vue'
import type { NotificationRecord } from '@/store/types'
import { showToast } from '@/ui/toast'
import { usePagedList } from '@/ui/usePagedList'
import { useRun } from '@/ui/useRun'
import { fetchPage, fetchPageOverHttp } from './inbox'
import { notificationSocket } from './socket'
import { ensureSocketConnected } from './useNotificationChannel'

const PAGE_SIZE = 20

/** The records with those newer ones in front that aren't among them. */
function withNewer(records: NotificationRecord[], newer: NotificationRecord[]) {
  const known = new Set(records.map(({ id }) => id))
  return [...newer.filter(({ id }) => !known.has(id)), ...records]
}

/** The notification centre's list: pages by hand, new notices by themselves. */
export function useNotificationList() {
  const run = useRun()
  const connected = ref(notificationSocket.isConnected())
  /** Somebody waits for this very load: it takes the road that also reports failures. */
  let byHand = false
  /** What came while the first page was on its way; that page may not know of it. */
  let arrived: NotificationRecord[] = []

  const list = usePagedList<NotificationRecord>({
    size: PAGE_SIZE,
    async load(page, size) {
      const fetch = byHand ? fetchPageOverHttp : fetchPage
      byHand = false
      if (page === 1) arrived = []
      const reply = await fetch(page, size)
      return page === 1 ? { ...reply, items: withNewer(reply.items ?? [], arrived) } : reply
    },
  })

  async function refresh() {
    byHand = true
    ensureSocketConnected()
    const done = await list.reload()
    if (!done && list.items.length && run.shown()) showToast('没能刷新，请检查网络后重试', 'error')
  }

  /** Adds what was missed while the channel was closed, and leaves the reader where they are. */
  async function catchUp() {
    const { items = [] } = await fetchPage(1, PAGE_SIZE)
    const fresh = new Map(items.map((record) => [record.id, record]))
    const known = list.items.filter(({ id }) => fresh.has(id)).length
    if (list.items.length && !known) return list.reload()
    list.items = withNewer(
      list.items.map((record) => fresh.get(record.id) ?? record),
      items,
    )
  }

  const stops = [
    notificationSocket.on('disconnected', () => (connected.value = false)),
    notificationSocket.on('connected', () => {
      connected.value = true
      if (!list.items.length && !list.state.empty) void list.reload()
      else if (!list.loading) catchUp().catch(() => undefined)
    }),
    notificationSocket.on('notification', (record) => {
      arrived.unshift(record)
      if (list.items.length || list.state.empty) list.items = withNewer(list.items, [record])
      else if (!list.loading) void list.reload()
    }),
    // it may come so late that the cards were taken back
    notificationSocket.on('all_read_confirmed', () => {
      for (const one of list.items) one.is_read = true
    }),
  ]
  onUnmounted(() => stops.forEach((stop) => stop()))
  useEventListener(window, 'online', () => {
    if (list.state.error) void refresh()
  })

  return { list, connected, refresh }
}
