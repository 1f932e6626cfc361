/*
 * Loads the ranking boards on demand. Choosing a key changes `list`, and the watcher on it reloads
 * that board alone, while the other two keep the entries they have. `own` searches the entries of
 * all three, so the user's line can come from a board that isn't the chosen one.
 */
import { computed, reactive, ref, watch } from 'vue'
import { rankingAPI, type RankingEntry } from '@/api/ranking'
import { granted } from '@/lib/reply'
import { store } from '@/store'
import { useLoaded } from '@/ui/useLoaded'

/**
 * `as const` keeps the keys as literals, from which BoardKey is derived; a new board here also
 * needs an entry in `lists`.
 */
export const BOARDS = [
  { key: 'national', name: '全国榜', icon: '🌍', place: 'national_rank' },
  { key: 'organization', name: '机构榜', icon: '🏢', place: 'organization_rank' },
  { key: 'weekly', name: '周榜', icon: '📅', place: 'weekly_rank' },
] as const
export type BoardKey = (typeof BOARDS)[number]['key']

/** Three boards, each with a list of its own that stays while the page is shown. */
export function useBoards() {
  // Read once at setup, as is the organization, so a later change of user doesn't reach the
  // queries.
  const user_id = store.userId ?? ''
  const organizationId = store.userOrganizationId
  const query = { page: 1, page_size: 100, user_id }
  const board = (load: () => ReturnType<typeof rankingAPI.getNational>) =>
    useLoaded<RankingEntry[]>(async () => granted(await load()).rankings ?? [], { immediate: false })

  // Somebody without an organization gets an empty ranking in the shape of a successful answer,
  // with no request sent.
  const lists = {
    national: board(() => rankingAPI.getNational(query)),
    organization: board(async () =>
      organizationId
        ? rankingAPI.getOrganization(organizationId, query)
        : { success: true, data: { rankings: [] } },
    ),
    weekly: board(() => rankingAPI.getWeekly(query)),
  }
  const key = ref<BoardKey>('national')
  const list = computed(() => lists[key.value])
  // The boards don't load by themselves, so `immediate` is what brings the first one.
  watch(list, (chosen) => chosen.reload(), { immediate: true })

  /** The user's own line, on whichever board has come. */
  const own = computed(() =>
    Object.values(lists)
      .flatMap(({ value }) => value ?? [])
      .find((entry) => entry.user_id === user_id),
  )
  return reactive({
    key,
    lists,
    list,
    own,
    board: computed(() => BOARDS.find((one) => one.key === key.value)!),
  })
}

export const nameOf = ({ is_anonymous, user_name }: RankingEntry) => (is_anonymous ? '匿名医师' : user_name)
