import { shallowRef } from 'vue'
import type { Announcement } from '@/api/community'
import { local } from '@/lib/storage'
import { idOf } from '../records'

const KEY = 'community_announcement_dismissed_ids'

/** Once for each phone, whoever is signed in. */
function dismissedIds() {
  const stored = local.read<unknown>(KEY)
  return Array.isArray(stored) ? (stored as unknown[]) : []
}

/** The announcement that asks to be seen, once. */
export function usePopUp() {
  const announcement = shallowRef<Announcement | null>(null)
  return {
    announcement,
    /** Looks for one among those that have just come. */
    chooseFrom(announcements: Announcement[]) {
      const dismissed = dismissedIds()
      const wanted = announcements.find(
        (one) => one.display_mode === 'modal' && !one.is_read && !dismissed.includes(idOf(one)),
      )
      if (wanted) announcement.value = wanted
    },
    dismiss() {
      if (!announcement.value) return
      local.write(KEY, [...new Set([...dismissedIds(), idOf(announcement.value)])])
      announcement.value = null
    },
  }
}
