import { diseaseAPI } from '@/api/disease'
import type { Disease } from '@/store/types'
import { useChoices } from '../useChoices'

/** The diseases of a department, a guest's included that are closed to guests. */
export const useDiseases = (department: string) =>
  useChoices<Disease>(`diseases ${department}`, async () => {
    const { success, diseases } = await diseaseAPI.getList(department)
    return success ? (diseases ?? []) : null
  })
