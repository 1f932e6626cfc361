import type { CaseFile, Patient } from './case'
import { meet, scriptFor } from './counterpart'
import { talkWith } from './patient'
import { isIntake, type ScenarioKey } from './scenarios'

/** The first words of whoever sits opposite. */
export const opening = (file: CaseFile, patient: Patient, scenario: ScenarioKey) =>
  scriptFor(file, patient, scenario)?.opening ?? file.arrives

/** Every answer to the trainee's lines, in their order. */
export function answers(file: CaseFile, patient: Patient, scenario: ScenarioKey, lines: readonly string[]) {
  const turns = isIntake(scenario)
    ? talkWith(file, patient, lines)
    : meet(file, patient, scenario, lines)?.turns
  return (turns ?? []).map(({ reply }) => reply)
}
