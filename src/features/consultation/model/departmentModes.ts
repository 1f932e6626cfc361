import type { ClinicalDepartment } from '@/api/disease'
import type { DepartmentModes } from '@/store/types'

export function departmentModesOf(department: ClinicalDepartment | null | undefined): DepartmentModes | null {
  if (!department || typeof department !== 'object') return null
  return {
    blind: department.enable_blind_mode !== false,
    specified: department.enable_specified_mode !== false,
  }
}
