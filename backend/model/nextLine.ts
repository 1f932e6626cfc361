import { inquire } from '../simulator/coverage'
import { isIntake } from '../simulator/scenarios'
import { caseOf, linesOf, patientOf, type Consultation } from './consultations'
import { lessonOf } from './lessons'

function open(one: Consultation) {
  if (!isIntake(one.scenario_type))
    return lessonOf(one).steps.flatMap(({ missed, line }) => (missed ? [line] : []))
  const { missed, optionalMissed } = inquire(caseOf(one), patientOf(one), linesOf(one))
  return [...missed, ...optionalMissed].map(({ ask }) => ask)
}

/** What a good doctor says next in this talk; undefined when nothing is left. */
export function nextLine(one: Consultation) {
  const said = linesOf(one).map(({ content }) => content)
  return open(one).find((line) => !said.includes(line))
}
