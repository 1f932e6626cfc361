import { isIntake } from '../../simulator/scenarios'
import type { Consultation } from '../consultations'
import { readInterview } from './interview'
import { written } from './reading'
import { readReport } from './report'
import { readRescue } from './rescue'

/** Reviews a finished talk line by line. It names the illness, so it is for talks whose verdict has been given. */
export function deepReviewOf(one: Consultation, edition = 0) {
  const read = isIntake(one.scenario_type)
    ? readInterview
    : one.scenario_type === 'emergency'
      ? readRescue
      : readReport
  return written(read(one), edition)
}
