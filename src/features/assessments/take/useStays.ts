import { useEventListener } from '@vueuse/core'
import { effectScope, reactive, ref, shallowReactive, shallowRef, watch } from 'vue'
import {
  assessmentAPI,
  type AssessmentRecord,
  type AssessmentSection,
  type SectionData,
  type SectionSave,
} from '@/api/assessment'
import { limited } from '@/lib/limited'
import { refusalOf } from '@/lib/reply'
import { useRun } from '@/ui/useRun'
import { limitOf, sectionKey } from '../sections'
import { timeOf } from './clock'
import { keepUnsaved, keptUnsaved, sendLast } from './keptAnswers'
import { insist } from './insist'
import { emptySection, restoreAttempt, type StoredSection } from './restore'
import { isTaken, takenReply } from './taken'
import { useSaves } from './useSaves'

/**
 * One stay in a section. What a section starts holds its stay; once that has ended it reaches no other section.
 */
export interface SectionStay extends StoredSection {
  id: number
  key: string
  index: number
  section: AssessmentSection
  /** When its time is up; 0 without a limit. */
  deadline: number
  ended: boolean
}

interface StaysOptions {
  assessmentId: string
  sections: () => AssessmentSection[]
  record: () => AssessmentRecord | null
  /** Whether the server knows that this device has the attempt. */
  admitted: () => boolean
  /** Another device has the attempt. */
  onTaken: () => unknown
  /** The server doesn't want an answer: the attempt may be over. */
  onRefused: () => unknown
}

/** How long a section waits for its answers to arrive; they go on travelling afterwards. */
const LONGEST_SAVE = 5000

const copy = <T>(value: T) => JSON.parse(JSON.stringify(value)) as T

/** The sections of an attempt, one at a time, and what the server has to know of them. */
export function useStays({ assessmentId, sections, record, admitted, onTaken, onRefused }: StaysOptions) {
  const page = useRun()
  const alive = page.begin()
  const index = ref(0)
  const stored = shallowReactive(new Map<string, StoredSection>())
  const current = shallowRef<SectionStay | null>(null)
  const ending = ref(false)
  let count = 0
  let watching = effectScope(true)

  const keyOf = (section: AssessmentSection) => sectionKey(sections(), section)

  const saves = useSaves({
    assessmentId,
    async send({ key, data, auto }) {
      if (!admitted()) throw new Error('Not admitted yet')
      const reply = await limited(() => assessmentAPI.save(assessmentId, saveOf(key, data, auto)))
        .catch(takenReply)
        .catch(async (error: unknown) => {
          const { status = 0 } = refusalOf(error)
          if (status >= 400 && status < 500) await onRefused()
          throw error
        })
      if (isTaken(reply)) return onTaken()
      if (reply.success === false) {
        await onRefused()
        throw new Error('Not saved')
      }
      if ('revealed_disease' in reply) reveal(key, reply.revealed_disease?.[key])
    },
    keep: (unsaved) => keepUnsaved(record(), unsaved),
  })

  function saveOf(key: string, data: SectionData, auto?: boolean): SectionSave {
    const alone = sections().filter(({ type }) => type === data.type).length <= 1
    return {
      sections_data: { [key]: data },
      // the form of older servers, which knew one section of a kind
      ...(alone && data.type !== 'medical_qc' && { [`${data.type}_data`]: data }),
      ...(auto && { auto_submitted: true, section_id: key }),
    }
  }

  /** The server names the disease of a talk once it may be known. */
  function reveal(key: string, disease_name?: string) {
    const patient = stored.get(key)?.material.patient_info
    if (disease_name && patient) Object.assign(patient, { disease_name })
  }

  /** The answers of the current section as they were last noted. */
  let noted = ''
  function note(stay: SectionStay, completed = false, auto = false) {
    noted = JSON.stringify(stay.answers)
    saves.note({
      key: stay.key,
      data: { ...copy(stay.answers), type: stay.section.type, completed },
      auto,
      again: stay.completed,
    })
  }

  /** Waits until the server has everything, but not for ever. */
  const settle = (limit = page.wait(LONGEST_SAVE)) => Promise.race([saves.flush(), limit.then(() => false)])

  /** Takes up the attempt where the server, or a page that was closed in a hurry, left it. */
  function restore(from: AssessmentRecord) {
    const kept = keptUnsaved(from)
    const sections_data = {
      ...from.sections_data,
      ...Object.fromEntries(kept.map(({ key, data }) => [key, data])),
    }
    stored.clear()
    for (const [key, value] of restoreAttempt(sections(), { ...from, sections_data }))
      stored.set(key, reactive(value))
    kept.forEach(saves.note)
    const open = sections().findIndex((section) => !stored.get(keyOf(section))?.completed)
    index.value = open < 0 ? Math.max(0, sections().length - 1) : open
  }

  /** When the section was first entered, as far as the server says; undefined when it hasn't heard. */
  async function reportEntry({ type, id }: AssessmentSection) {
    if (!admitted()) return undefined
    try {
      const { entered_at } = await limited(() =>
        assessmentAPI.enterSection(assessmentId, { section_type: type, ...(id && { section_id: id }) }),
      )
      return timeOf(entered_at)
    } catch (error) {
      if (isTaken(error)) void onTaken()
      return undefined
    }
  }

  /** The clock runs from the first entry that the server knows of, else from now. */
  const deadlineOf = (section: AssessmentSection, entered?: number | null) =>
    limitOf(section) && (entered ?? Date.now()) + limitOf(section) * 60_000

  async function enter() {
    const section = sections()[index.value]
    if (!section || current.value) return
    const entered = await reportEntry(section)
    if (!alive() || current.value || sections()[index.value] !== section) return
    const key = keyOf(section)
    const kept = stored.get(key) ?? reactive(emptySection(section))
    stored.set(key, kept)
    const stay = reactive<SectionStay>({
      answers: copy(kept.answers),
      material: kept.material,
      completed: kept.completed,
      id: ++count,
      key,
      index: index.value,
      section,
      deadline: deadlineOf(section, entered),
      ended: false,
    })
    noted = JSON.stringify(stay.answers)
    current.value = stay
    watching = effectScope(true)
    watching.run(() =>
      watch(
        () => stay.answers,
        () => ending.value || note(stay),
        { deep: true },
      ),
    )
    if (entered === undefined)
      void insist(page, async () => {
        const first = stay.ended ? null : await reportEntry(section)
        if (first && !stay.ended) stay.deadline = deadlineOf(section, first)
        return first !== undefined
      })
  }

  /** Takes the section off the screen; what still arrives for it changes nothing. */
  function leave(completed = false) {
    const stay = current.value
    if (!stay) return
    watching.stop()
    stay.ended = true
    Object.assign(stored.get(stay.key)!, {
      answers: copy(stay.answers),
      completed: completed || stay.completed,
    })
    current.value = null
    ending.value = false
  }

  /** Ends a stay once, whoever comes first: the person or the clock. True for the one that did. */
  async function finish(stay: SectionStay, auto = false) {
    if (current.value !== stay || ending.value) return false
    ending.value = true
    const limit = page.wait(LONGEST_SAVE)
    await settle(limit)
    if (current.value !== stay) return false
    note(stay, true, auto)
    await settle(limit)
    if (!alive() || current.value !== stay) return false
    leave(true)
    if (stay.index < sections().length - 1) index.value = stay.index + 1
    return true
  }

  function noteCurrent() {
    const stay = current.value
    if (stay && !ending.value && JSON.stringify(stay.answers) !== noted) note(stay)
  }

  useEventListener(window, ['pagehide', 'beforeunload'], () => {
    noteCurrent()
    const here = current.value?.key
    const unsaved = saves.list().sort((one, other) => Number(other.key === here) - Number(one.key === here))
    if (!unsaved.length) return
    keepUnsaved(record(), unsaved)
    sendLast(assessmentId, unsaved)
  })

  return reactive({
    index,
    current,
    ending,
    stored,
    restore,
    enter,
    finish,
    /** Sends everything that is known now. */
    save() {
      noteCurrent()
      return settle()
    },
    /** The attempt is over. */
    close() {
      leave()
      saves.drop()
    },
  })
}

export type Stays = ReturnType<typeof useStays>
