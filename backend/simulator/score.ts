import type { Encounter, EvaluationData } from './marks'
import { isIntake } from './scenarios'
import { scoreInterview } from './scoreInterview'
import { scoreReport } from './scoreReport'
import { scoreRescue } from './scoreRescue'

/** Scores an encounter from what was really asked, told and ordered. */
export function evaluate(encounter: Encounter): EvaluationData {
  if (encounter.scenario === 'emergency') return scoreRescue(encounter)
  return isIntake(encounter.scenario) ? scoreInterview(encounter) : scoreReport(encounter)
}

export type { EvaluationData } from './marks'
