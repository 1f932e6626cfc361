import {
  closeSync,
  existsSync,
  fsyncSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from 'node:fs'
import { dirname, join } from 'node:path'

/** Everything the backend remembers: plain data, one slice per area. */
interface World {
  /** Midnight of the day the world was made; seeded times are relative to it. */
  day: number
  counters: Record<string, number>
  slices: Record<string, unknown>
}

/** What a slice's first content is made from. */
export interface Seed {
  /** ISO time so long before now; never in the future. */
  ago(span: { days?: number; hours?: number; minutes?: number }): string
  /** ISO time on the day `days` from the world's first day (negative: before it), at "HH:mm". */
  at(days: number, clock: string): string
}

const HOUR = 3_600_000
let file: string | null = null
let world = emptyWorld()

/** When today began, in milliseconds. */
export function midnight() {
  return new Date().setHours(0, 0, 0, 0)
}

function emptyWorld(): World {
  return { day: midnight(), counters: {}, slices: {} }
}

/** Keeps the world in a file from now on, or in memory only when there is none. */
export function openWorld(path: string | null) {
  file = path
  world = path && existsSync(path) ? (JSON.parse(readFileSync(path, 'utf8')) as World) : emptyWorld()
}

/** Where another file of this world lives; null while the world is in memory only. */
export function besideWorld(name: string) {
  if (!file) return null
  mkdirSync(dirname(file), { recursive: true })
  return join(dirname(file), name)
}

export function resetWorld() {
  world = emptyWorld()
  saveWorld()
}

/** Writes beside the old file and then takes its place, so that a crash leaves one of the two whole. */
export function saveWorld() {
  if (!file) return
  mkdirSync(dirname(file), { recursive: true })
  const fresh = `${file}.new`
  const handle = openSync(fresh, 'w')
  writeFileSync(handle, JSON.stringify(world))
  fsyncSync(handle)
  closeSync(handle)
  renameSync(fresh, file)
}

const seedTimes: Seed = {
  ago: ({ days = 0, hours = 0, minutes = 0 }) =>
    new Date(Date.now() - days * 24 * HOUR - hours * HOUR - minutes * 60_000).toISOString(),
  at(days, clock) {
    const [hours = 0, minutes = 0] = clock.split(':').map(Number)
    const time = new Date(world.day)
    time.setDate(time.getDate() + days)
    time.setHours(hours, minutes)
    return time.toISOString()
  },
}

/** A named part of the world. The seed makes its first content; mutate what the function returns in place. */
export function slice<T>(name: string, seed: (times: Seed) => T): () => T {
  return () => (world.slices[name] ??= seed(seedTimes)) as T
}

/** Adds reports to a list that only ever grows; the oldest make room. */
export function keep<T>(rows: T[], most: number, ...fresh: T[]) {
  rows.push(...fresh)
  rows.splice(0, rows.length - most)
}

/** Fresh ids of one kind: "c1001", "c1002" … for the prefix "c". */
export function nextId(prefix: string) {
  const count = (world.counters[prefix] ?? 1000) + 1
  world.counters[prefix] = count
  return `${prefix}${count}`
}
