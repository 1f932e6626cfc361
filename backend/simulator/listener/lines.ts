import { readFileSync } from 'node:fs'
import { join } from 'node:path'

/** One of the tables beside this module, without its remarks. */
const rows = (file: string) =>
  readFileSync(join(import.meta.dirname, '../talk', file), 'utf8')
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line && !line.startsWith('='))

/** Lines under the heading they stand under: "[fever]". */
export function sections(file: string) {
  const found = new Map<string, string[]>()
  let current: string[] = []
  for (const row of rows(file)) {
    const heading = /^\[(.+)\]$/.exec(row)?.[1]
    if (heading) found.set(heading, (current = found.get(heading) ?? []))
    else current.push(row)
  }
  return found
}

/** "疼 = 痛 疼痛" or "fever: 发烧 发热": a name and its words. */
export const listing = (lines: readonly string[], mark: string) =>
  lines.map((line) => {
    const at = line.indexOf(mark)
    return [
      line.slice(0, at).trim(),
      line
        .slice(at + mark.length)
        .trim()
        .split(/\s+/),
    ] as const
  })

export const table = (file: string, mark: string) => listing(rows(file), mark)
