import type { CaseFile, Patient } from './case'
import { atFirst, recovered } from './condition'
import { meet, scriptFor } from './counterpart'
import { talkWith } from './patient'
import { attend } from './rescue'
import { isIntake, sceneOf, type ScenarioKey } from './scenarios'

/** The first words of whoever sits opposite. */
export const opening = (file: CaseFile, patient: Patient, scenario: ScenarioKey) =>
  scenario === 'emergency'
    ? sceneOf(file, patient)
    : (scriptFor(file, patient, scenario)?.opening ?? file.arrives)

function played(file: CaseFile, patient: Patient, scenario: ScenarioKey, lines: readonly string[]) {
  if (isIntake(scenario)) return talkWith(file, patient, lines)
  if (scenario === 'emergency') return attend(file, patient, lines)
  return meet(file, patient, scenario, lines)?.turns ?? []
}

/** Every answer to the trainee's lines, in their order. */
export const answers = (...talk: Parameters<typeof played>) => played(...talk).map(({ reply }) => reply)

/** The case as an examination finds it after these lines. */
export function present(file: CaseFile, patient: Patient, scenario: ScenarioKey, lines: readonly string[]) {
  if (scenario === 'discharge') return recovered(file, patient)
  if (scenario !== 'emergency') return file
  return attend(file, patient, lines).at(-1)?.now ?? atFirst(file)
}
