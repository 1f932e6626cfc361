/*
 * Replays written talks against the simulated patient and the ward scenes and compares each reply
 * with the sheet. A section's heading chooses case and person, its rows become lines with what is
 * wanted and what is free, and all lines of a talk are played in one call, in order. Both checks
 * return how many lines were judged and those that failed.
 */
import { cases } from '../seed/cases'
import type { CaseFile, Emotion, Patient } from './case'
import { answers } from './encounter'
import { sections } from './listener/lines'
import { talkWith } from './patient'
import { SCENARIOS } from './scenarios'
import { sheetIn, sheetOf, type Entry } from './sheet'

interface Line {
  text: string
  /** Things to be answered, each by any of these wordings. */
  wanted: string[][]
  /** What may be said besides. */
  free: string[]
}

/**
 * Drops the marker in front: "> a | b" gives "a" and "b".
 */
const wordings = (row: string) =>
  row
    .slice(1)
    .split(' | ')
    .map((one) => one.trim())

function linesIn(rows: readonly string[]) {
  const lines: Line[] = []
  for (const row of rows) {
    const last = lines.at(-1)
    // Each ">" row is one more thing to be answered, while "~" rows share one list. Either belongs
    // to the line above it; before the first line it is ignored.
    if (row.startsWith('>')) last?.wanted.push(wordings(row))
    else if (row.startsWith('~')) last?.free.push(...wordings(row))
    else lines.push({ text: row, wanted: [], free: [] })
  }
  return lines
}

/** "急性阑尾炎 男 30 calm": whom a written talk is played with; what isn't said is as the case has it first. */
export function playedWith(heading: string): [CaseFile, Patient] {
  const [disease, gender, age, emotion = 'calm'] = heading.split(' ')
  const file = cases.find((one) => one.disease === disease)
  if (!file) throw new Error(`No such case: ${heading}`)
  // An unknown or absent gender gives -1, which is raised to 0, the first person of the case.
  const persona = Math.max(
    0,
    file.people.findIndex((one) => one.gender === gender),
  )
  const person = file.people[persona]!
  const patient: Patient = {
    id: file.id,
    name: '李明',
    gender: person.gender,
    age: age ? Number(age) : person.age[0],
    persona,
    difficulty: 'normal',
    comm_style: 'cooperative',
    emotion: emotion as Emotion,
    comorbidity: 'none',
  }
  return [file, patient]
}

/** What is answered to a wording. */
function answersIn(entries: readonly Entry[]) {
  // The first entry that lists a wording wins. An unknown wording comes back unchanged, so a row
  // may also hold the words expected in the reply.
  const answers = new Map<string, string>()
  for (const { asks, says } of entries)
    for (const text of asks) if (!answers.has(text)) answers.set(text, says)
  return (wording: string) => answers.get(wording) ?? wording
}

/** Plays talks that no sheet was taught and finds the replies that leave something out or add what nobody asked. */
export function answered() {
  const missed: string[] = []
  let count = 0
  for (const [heading, rows] of sections('answered.txt')) {
    const [file, patient] = playedWith(heading)
    const said = answersIn(sheetOf(file, patient).entries.flatMap((entry) => [entry, ...entry.follows]))
    const lines = linesIn(rows)
    const turns = talkWith(
      file,
      patient,
      lines.map(({ text }) => text),
    )
    lines.forEach(({ text, wanted, free }, index) => {
      const { told, reply } = turns[index]!
      // Both sides are translated into answers, so different wordings with the same answer count
      // as equal.
      const given = told.map(said)
      // A "*" in any row switches off both checks, though the line is still counted.
      const elsewhere = wanted.flat().includes('*')
      const lost =
        !elsewhere &&
        wanted.some((row) => !row.map(said).some((one) => given.includes(one) || reply.includes(one)))
      const fitting = new Set([...wanted.flat(), ...free].map(said))
      // An answer nobody asked for counts only if its first eight characters are really in the
      // reply.
      const odd = !elsewhere && given.some((one) => !fitting.has(one) && reply.includes(one.slice(0, 8)))
      count++
      if (lost || odd) missed.push(`${file.disease}: ${text} → ${reply}`)
    })
  }
  return { count, missed }
}

/** The same with relatives and colleagues, as far as the sheets answer there. */
export function answeredOnWard() {
  const missed: string[] = []
  let count = 0
  // Applied to replies and sheet alike, so a differing pronoun is no failure.
  const plainly = (text: string) => text.replaceAll('她', '他')
  for (const [heading, rows] of sections('answeredOnWard.txt')) {
    const [scene, disease = ''] = heading.split(' ')
    const { key } = SCENARIOS.find(({ name }) => name === scene)!
    const [file, patient] = playedWith(disease)
    const { entries } = sheetIn(key, file)
    const said = answersIn(entries)
    const lines = linesIn(rows)
    const replies = answers(
      file,
      patient,
      key,
      lines.map(({ text }) => text),
    ).map(plainly)
    lines.forEach(({ text, wanted, free }, index) => {
      const reply = replies[index]!
      // Unlike in answered, such a line isn't counted.
      if (wanted.flat().includes('*')) return
      const gives = (says: string) => reply.includes(plainly(says))
      const fitting = new Set([...wanted.flat(), ...free].map(said))
      const lost = wanted.some((row) => !row.map(said).some(gives))
      // An answer that is part of a fitting one is no addition.
      const odd = entries.some(({ says }) => gives(says) && ![...fitting].some((one) => one.includes(says)))
      count++
      if (lost || odd) missed.push(`${heading}: ${text} → ${reply}`)
    })
  }
  return { count, missed }
}
