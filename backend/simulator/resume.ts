import type { CaseFile, Patient } from './case'

interface Talk {
  hear(line: string): void
}

/** So many people of one case are remembered. */
const MOST = 50

/** Goes on with a talk where it was left, so that every new line is heard once and the old ones aren't heard again. */
export function resuming<One extends Talk, Where extends readonly string[]>(
  begin: (file: CaseFile, patient: Patient, ...where: Where) => One,
) {
  const kept = new WeakMap<CaseFile, Map<string, { talk: One; heard: string[] }>>()
  return (file: CaseFile, patient: Patient, lines: readonly string[], ...where: Where) => {
    const people = kept.get(file) ?? new Map<string, { talk: One; heard: string[] }>()
    kept.set(file, people)
    const key = JSON.stringify([patient, ...where])
    let own = people.get(key)
    people.delete(key)
    if (!own || !own.heard.every((line, at) => line === lines[at]))
      own = { talk: begin(file, patient, ...where), heard: [] }
    for (const line of lines.slice(own.heard.length)) {
      own.talk.hear(line)
      own.heard.push(line)
    }
    people.set(key, own)
    if (people.size > MOST) people.delete(people.keys().next().value!)
    return own.talk
  }
}
