import { ref, shallowReactive } from 'vue'
import type { SectionData } from '@/api/assessment'
import { useAutosave } from '@/ui/useAutosave'
import { useRetry } from '@/ui/useRetry'

/** The newest answers of a section that the server may lack. */
export interface Unsaved {
  key: string
  data: SectionData
  /** The clock handed it in, not the user. */
  auto?: boolean
  /** The section had been finished before and was opened again. */
  again?: boolean
}

interface SavesOptions {
  assessmentId: string
  send: (save: Unsaved) => Promise<unknown>
  /** Told what is still missing, so that it outlives the page. */
  keep: (unsaved: Unsaved[]) => void
}

const PAUSE = 2000

/** By assessment: ends the saves of the page before. */
const handOvers = new Map<string, () => void>()

/**
 * Keeps by section what the server hasn't accepted yet and sends it, one section after another, until it has.
 * Nothing is lost with the section that was left or with a call that failed. A page that was left goes on trying
 * until the next one takes over what it has kept; else its old answers could arrive after newer ones.
 */
export function useSaves({ assessmentId, send, keep }: SavesOptions) {
  const unsaved = shallowReactive(new Map<string, Unsaved>())
  const changes = ref(0)
  const list = () => [...unsaved.values()]
  let handedOver = false

  async function sendAll() {
    const failures: unknown[] = []
    for (const save of list()) {
      if (handedOver) return
      try {
        await send(save)
        // it may have been changed meanwhile
        if (unsaved.get(save.key) === save) unsaved.delete(save.key)
      } catch (error) {
        failures.push(error)
      }
    }
    if (handedOver) return
    keep(list())
    if (failures.length) throw failures[0]
  }

  const autosave = useAutosave(changes, sendAll, PAUSE)
  useRetry(() => unsaved.size, autosave.flush)

  handOvers.get(assessmentId)?.()
  handOvers.set(assessmentId, () => {
    if (unsaved.size) keep(list())
    handedOver = true
    autosave.cancel()
  })

  return {
    list,
    /** Notes answers; they travel two seconds after the last change, or with the next flush. */
    note(save: Unsaved) {
      unsaved.set(save.key, save)
      changes.value++
    },
    /** Sends what there is. True when the server has everything. */
    flush: autosave.flush,
    /** The server takes nothing more. */
    drop() {
      unsaved.clear()
      autosave.cancel()
      keep([])
    },
  }
}
