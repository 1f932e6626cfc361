import type { CaseFile, KeyExam, Patient, Point } from './case'
import { PANELS } from './labs'
import { named } from './naming'
import type { ExamMessage } from './results'
import type { Exchange } from './patient'
import { talkWith } from './patient'

export interface Inquiry {
  exchanges: Exchange[]
  hit: Point[]
  missed: Point[]
  optionalHit: Point[]
  optionalMissed: Point[]
}

export interface Line {
  content: string
  /** Written by the guide, not by the trainee. */
  guided?: boolean
}

/** "fever" is found by fever and all its sides, ".onset" by the onset of whatever symptom. */
export function covers(point: Point, all: readonly string[]) {
  return point.topics.some((topic) =>
    topic.startsWith('.')
      ? all.some((one) => one.endsWith(topic))
      : all.some((one) => one === topic || one.startsWith(`${topic}.`)),
  )
}

/**
 * What the talk brought to light. The coach counts everything that came up; the score only what
 * the trainee asked for himself, not the guide's lines and not what the patient volunteered.
 */
export function inquire(file: CaseFile, patient: Patient, lines: readonly Line[], own = false): Inquiry {
  const exchanges = talkWith(
    file,
    patient,
    lines.map(({ content }) => content),
  )
  const counted = exchanges.filter((_, index) => !own || !lines[index]?.guided)
  const learned = counted.flatMap(({ asked, volunteered }) => (own ? asked : [...asked, ...volunteered]))
  const optional = file.optional.filter(({ only }) => !only || only === patient.gender)
  return {
    exchanges: counted,
    hit: file.mustAsk.filter((point) => covers(point, learned)),
    missed: file.mustAsk.filter((point) => !covers(point, learned)),
    optionalHit: optional.filter((point) => covers(point, learned)),
    optionalMissed: optional.filter((point) => !covers(point, learned)),
  }
}

export interface Orders {
  hit: KeyExam[]
  missed: KeyExam[]
  needless: KeyExam[]
}

/** Whatever shows something of the illness was worth ordering. */
function telling({ findings }: CaseFile) {
  const panels = Object.entries(PANELS).filter(([, ids]) => ids.some((id) => id in findings.lab))
  return [...Object.keys(findings.imaging), ...panels.map(([name]) => name)]
}

export function reviewOrders(file: CaseFile, exams: readonly ExamMessage[]): Orders {
  const orders = exams.flatMap(({ payload: { type, ordered } }) =>
    ordered.flatMap((name) => named(type, name).map((one): KeyExam => ({ type: one.type, name: one.item }))),
  )
  const done = new Set(orders.map(({ name }) => name))
  const wanted = new Set([...file.keyExams.map(({ name }) => name), ...file.sensible, ...telling(file)])
  return {
    hit: file.keyExams.filter(({ name }) => done.has(name)),
    missed: file.keyExams.filter(({ name }) => !done.has(name)),
    // Looking and listening costs nothing, so only tests and pictures can be one too many.
    needless: orders.filter(
      ({ type, name }, index) =>
        type !== 'physical' && !wanted.has(name) && orders.findIndex((one) => one.name === name) === index,
    ),
  }
}
