/*
 * Read-only calls for the disease catalogue: diseases are listed by department, one is opened by
 * id, and the departments have a call of their own. The detail is requested without a reply type.
 */
import type { Disease } from '@/store/types'
import { at, get, type Id } from './call'

export interface ClinicalDepartment {
  name: string
  description: string
  emoji?: string
  /** A mode is open unless its flag is false. */
  enable_blind_mode?: boolean
  enable_specified_mode?: boolean
}

export interface DiseaseList {
  success: boolean
  diseases?: Disease[]
}

export interface DepartmentList {
  success: boolean
  departments?: ClinicalDepartment[]
}

export const diseaseAPI = {
  getList: (department: string) => get<DiseaseList>('/disease/diseases', { department }),
  getDetail: (id: Id) => get(at`/disease/diseases/${id}`),
  getDepartments: () => get<DepartmentList>('/disease/departments'),
}
