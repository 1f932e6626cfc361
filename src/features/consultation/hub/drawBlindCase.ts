import { diseaseAPI, type ClinicalDepartment } from '@/api/disease'
import { limited } from '@/lib/limited'
import { openDiseases } from '@/store/guestLimits'
import { draw, drawIndex } from '../model/draw'

function shuffled<Item>(items: Item[]) {
  const order = [...items]
  for (let last = order.length - 1; last > 0; last--) {
    const other = drawIndex(last + 1)
    ;[order[last], order[other]] = [order[other]!, order[last]!]
  }
  return order
}

/** A random disease of a random department, or null when no department has any. */
export async function drawBlindCase(departments: ClinicalDepartment[], alive: () => boolean) {
  for (const department of shuffled(departments)) {
    if (!alive()) return null
    try {
      const { success, diseases } = await limited(() => diseaseAPI.getList(department.name))
      const disease = draw(openDiseases((success && diseases) || []))
      if (disease) return { department, disease }
    } catch {
      // the next department may have one
    }
  }
  return null
}
