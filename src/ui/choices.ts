export interface Choice<Key> {
  key: Key
  label: string
  /** A number behind the label. */
  count?: number
  /** Can be tapped, but only leads to what opens it. */
  locked?: boolean
}

/** Brings the chosen one of a row that scrolls sideways into view, without moving the page. */
export function revealInRow(row: HTMLElement | null, chosen: Element | null | undefined) {
  if (!row || !(chosen instanceof HTMLElement)) return
  const left = chosen.offsetLeft - (row.clientWidth - chosen.offsetWidth) / 2
  row.scrollTo({ left, behavior: 'smooth' })
}
