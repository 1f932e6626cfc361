import type { ScenarioKey } from '../scenarios'
import { caseDiscussion, handover, referral, wardRound } from './colleagues'
import { procedure } from './hands'
import { discharge, informedConsent } from './relatives'
import type { Maker } from './script'

/** Who sits opposite where it isn't the patient. */
export const SCRIPTS: Partial<Record<ScenarioKey, Maker>> = {
  ward_round: wardRound,
  case_discussion: caseDiscussion,
  referral,
  handover,
  informed_consent: informedConsent,
  discharge,
  procedure,
}
export type { Item, Memory, Said, Script } from './script'
export { NOTED } from './urgent'
