import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { learn, type Group } from './listener/learn'
import { sections } from './listener/lines'
import { CASES, read } from './sheet'

const TABLES = ['symptoms.txt', 'history.txt', 'sides.txt', 'acts.txt']
/** The tables sort by topic, not by question: only lines that stand together mean much the same. */
const TOGETHER = 6

/** All lines that somebody has written down as meaning the same. */
function groups(): Group[] {
  const sheets = ['sheets', 'ward'].flatMap((folder) =>
    readdirSync(join(CASES, folder)).map((name) => join(folder, name)),
  )
  const asked = sheets.flatMap((place) =>
    read(place).flatMap(({ asks, part, follows }) => [
      // whoever reports is never taken for whoever asks a relative
      { lines: asks, place: place.startsWith('ward') ? `${place} ${part}` : place },
      ...follows.map((entry) => ({ lines: entry.asks, place: `${place} on` })),
    ]),
  )
  const sorted = TABLES.flatMap((place) =>
    [...sections(place).values()].flatMap((lines) =>
      Array.from({ length: Math.ceil(lines.length / TOGETHER) }, (_, part) => ({
        lines: lines.slice(part * TOGETHER, (part + 1) * TOGETHER),
        place,
      })),
    ),
  )
  return [...asked, ...sorted]
}

/** The table of likeness, made anew out of them. */
export const studied = () => learn(groups())
