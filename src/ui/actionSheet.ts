import ActionSheet from './ActionSheet.vue'
import type { IconName } from './icons'
import { mountOnBody } from './mount'

export interface SheetAction<Key extends string = string> {
  key: Key
  label: string
  icon?: IconName
  danger?: boolean
}

/** The chosen action's key once the sheet has slid away, or null when it was dismissed. */
export function showActionSheet<Key extends string>(
  actions: SheetAction<Key>[] = [],
  options: { title?: string } = {},
) {
  return new Promise<Key | null>((resolve) => {
    const remove = mountOnBody(ActionSheet, {
      actions,
      ...options,
      onSettle(key: Key | null) {
        remove()
        resolve(key)
      },
    })
  })
}
