import type { Encounter, EvaluationData } from './marks'
import { isIntake } from './scenarios'
import { scoreInterview } from './scoreInterview'
import { scoreReport } from './scoreReport'

/** Scores an encounter from what was really asked, told and ordered. */
export const evaluate = (encounter: Encounter): EvaluationData =>
  isIntake(encounter.scenario) ? scoreInterview(encounter) : scoreReport(encounter)

export type { EvaluationData } from './marks'
