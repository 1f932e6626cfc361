import { diseaseAPI } from '@/api/disease'
import { refuseFailed } from '@/lib/reply'
import { remembered } from '@/store/remembered'
import type { Disease } from '@/store/types'
import { useLoaded } from '@/ui/useLoaded'

/** The diseases of a department, a guest's included that are closed to guests. */
export const useDiseases = (department: string) =>
  useLoaded<Disease[]>(async () => refuseFailed(await diseaseAPI.getList(department)).diseases ?? [], {
    into: remembered(`diseases ${department}`),
    immediate: Boolean(department),
  })
