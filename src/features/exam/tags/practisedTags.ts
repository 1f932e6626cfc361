import { ref } from 'vue'
import { local } from '@/lib/storage'
import { store } from '@/store'

const MOST = 200

/** The tags that this user has practised on this phone, the last first. */
export function usePractisedTags() {
  const key = `qb_practiced_tags_${store.userId || 'guest'}`
  const stored = local.read<unknown>(key)
  const tags = ref((Array.isArray(stored) ? stored : []).map((tag) => String(tag ?? '')).filter(Boolean))

  function keep(next: string[]) {
    tags.value = next.slice(0, MOST)
    local.write(key, tags.value)
  }

  return {
    tags,
    add: (tag: string) => keep([tag, ...tags.value.filter((one) => one !== tag)]),
    clear: () => keep([]),
  }
}
