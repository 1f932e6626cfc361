/*
 * Reads the mode flags of a department and works out which disease modes a scenario offers. An
 * unknown department gives null, which offeredModes treats as both modes open.
 */
import type { ClinicalDepartment } from '@/api/disease'
import type { DepartmentModes } from '@/store/types'
import { isBlindScenario, scenarioLabel } from './scenarios'

export function departmentModesOf(department: ClinicalDepartment | null | undefined): DepartmentModes | null {
  if (!department || typeof department !== 'object') return null
  return {
    blind: department.enable_blind_mode !== false,
    specified: department.enable_specified_mode !== false,
  }
}

const SPECIFIED = '指定病种针对训练'

/** The disease modes to choose from: a department that closes both closes none. */
export function offeredModes(scenario: string, modes: DepartmentModes | null) {
  // Outside the blind scenarios the department's flags are not consulted: specified is offered
  // even where they close it.
  if (!isBlindScenario(scenario))
    return { blind: false, specified: true, subtitle: `${scenarioLabel(scenario)}场景 · ${SPECIFIED}` }
  const blind = modes?.blind !== false
  const specified = modes?.specified !== false
  if (blind === specified)
    return { blind: true, specified: true, subtitle: `选择训练方式：盲盒诊断挑战 / ${SPECIFIED}` }
  // Exactly one mode is open at this point, so blind alone settles the text.
  return { blind, specified, subtitle: `本科室仅开放：${blind ? '盲盒诊断挑战' : SPECIFIED}` }
}
