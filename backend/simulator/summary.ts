import type { CaseFile, Patient } from './case'
import { mentions } from './listen'
import { recall } from './recall'
import { elapsed } from './spans'
import { SYMPTOMS } from './symptoms'

const RIGHT = ['对，是这样。', '对对，就是这么回事。', '嗯，没错。']

/** Possible replies to a summary: a nod, or the one thing that has to be put right. */
export function checked(line: string, file: CaseFile, patient: Patient): readonly string[] {
  for (const { symptom, denied } of mentions(line)) {
    const { answer, absent } = recall(file, patient, symptom)
    if (denied === absent) continue
    return [absent ? `有一点不对，${answer[0]}` : `不对，${SYMPTOMS[symptom].name}是有的。${answer[0]}`]
  }
  const told = elapsed(line)
  const real = elapsed(file.complaint)
  if (told && real && (told > real * 1.6 || told < real / 1.6))
    return [`时间不对，${recall(file, patient, file.main, 'onset').answer[0]}`]
  return RIGHT
}
