import { table } from './table'
import { MINUTE } from './time'

/** When something was answered wrong, by what was to be guessed. */
const misses = table<{ id: string; times: number[] }>('wrongAnswers', () => [])

/** Counts wrong answers of one kind, so that nothing is found out by trying. */
export function guesses(kind: string, most: number, minutes: number) {
  const recent = (id: string) => {
    const since = Date.now() - minutes * MINUTE
    return (misses.get(id)?.times ?? []).filter((time) => time > since)
  }
  const idOf = (what: string) => `${kind}:${what}`
  return {
    /** True after too many wrong answers; the right one doesn't count any more then. */
    spent: (what: string) => recent(idOf(what)).length >= most,
    wrong(what: string) {
      for (const { id } of misses.all()) if (id.startsWith(idOf('')) && !recent(id).length) misses.remove(id)
      misses.put({ id: idOf(what), times: [...recent(idOf(what)), Date.now()] })
    },
    forget(what: string) {
      if (misses.get(idOf(what))) misses.remove(idOf(what))
    },
  }
}
