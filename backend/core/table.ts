import { DAY, HOUR, MINUTE, midnight } from './time'
import { onForget, read, write } from './world'

interface Row {
  id: string
}

/** What a table's first rows are made from. */
export interface Seed {
  /** ISO time so long before now; never in the future. */
  ago(span: { days?: number; hours?: number; minutes?: number }): string
  /** ISO time on the day `days` from the world's first day (negative: before it), at "HH:mm". */
  at(days: number, clock: string): string
}

/** Plain data, in the order in which it was added. What a table hands out is frozen: `change` changes it. */
export interface Table<T extends Row> {
  name: string
  all(): readonly T[]
  get(id: unknown): T | undefined
  /** Adds a row under a new id. */
  add(row: T): T
  /** Adds a row, or takes the place of the one with its id. */
  put(row: T): T
  /** Hands out a copy to be changed and puts it in place. */
  change(id: string, change: (row: T) => void): T
  remove(id: string): void
}

interface Shape<T> {
  /** Goes up when older rows no longer fit; 1 at first. */
  version?: number
  /** Brings an older row up to date, or drops it with null. Without it, older rows stay in the file unread. */
  upgrade?: (old: unknown, version: number) => T | null
  /**
   * Whose row this is; it goes with the person's account. Without it, rows belong to the person in `user_id`, or
   * to the one whose id they have.
   */
  owner?: (row: T) => string | null | undefined
}

const ownerOf = (row: Row) => (row as { user_id?: string | null }).user_id ?? row.id
/** What each table does when somebody's account is deleted. */
const forgetters: Array<(userId: string) => Row[]> = []

const tables = new Map<string, (rows: Row[]) => void>()

function freeze<T>(value: T): T {
  if (typeof value === 'object' && value !== null) {
    for (const inner of Object.values(value)) freeze(inner)
    Object.freeze(value)
  }
  return value
}

/** A table of the world. Its rows stay in memory to be read, and lie in the world's file to be kept. */
export function table<T extends Row>(
  name: string,
  seed: (times: Seed) => readonly T[],
  { version = 1, upgrade, owner = ownerOf }: Shape<T> = {},
): Table<T> {
  let rows: Map<string, T> | null = null
  let list: readonly T[] | null = null
  onForget(() => (rows = list = null))

  function store(known: Map<string, T>, row: T) {
    const text = JSON.stringify(row)
    // the same that a restart would read
    const kept = freeze(JSON.parse(text) as T)
    write(
      `INSERT INTO rows (kind, id, version, value) VALUES (?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET value = excluded.value`,
      name,
      row.id,
      version,
      text,
    )
    known.set(row.id, kept)
    list = null
    return kept
  }

  function fill(first: readonly T[]) {
    const known = new Map<string, T>()
    for (const row of first) {
      if (known.has(row.id)) throw new Error(`${name}: two first rows have the id ${row.id}`)
      store(known, row)
    }
    write('INSERT OR IGNORE INTO seeded VALUES (?)', name)
    return known
  }

  function load() {
    if (!read('SELECT kind FROM seeded WHERE kind = ?', name).length) return fill(seed(times))
    const known = new Map<string, T>()
    const stored = read<{ place: number; id: string; version: number; value: string }>(
      'SELECT place, id, version, value FROM rows WHERE kind = ? ORDER BY place',
      name,
    )
    const current = new Set(stored.flatMap((row) => (row.version === version ? [row.id] : [])))
    let unread = 0
    for (const { place, id, version: age, value } of stored) {
      try {
        if (age === version) {
          known.set(id, freeze(JSON.parse(value) as T))
        } else if (upgrade && age < version && !current.has(id)) {
          const row = upgrade(JSON.parse(value), age)
          if (row) {
            const text = JSON.stringify(row)
            write(
              'UPDATE rows SET id = ?, version = ?, value = ? WHERE place = ?',
              row.id,
              version,
              text,
              place,
            )
            known.set(row.id, freeze(JSON.parse(text) as T))
          } else write('DELETE FROM rows WHERE place = ?', place)
        } else unread++
      } catch {
        unread++
      }
    }
    if (unread) console.warn(`[backend] ${name}: ${unread} rows of another version stay in the file unread`)
    return known
  }

  const loaded = () => (rows ??= load())
  function found(id: string) {
    const row = loaded().get(id)
    if (!row) throw new Error(`${name} has no row ${id}`)
    return row
  }

  tables.set(name, (first) => {
    write('DELETE FROM rows WHERE kind = ?', name)
    rows = fill(first as T[])
    list = null
  })

  const remove = (id: string) => {
    found(id)
    write('DELETE FROM rows WHERE kind = ? AND id = ?', name, id)
    loaded().delete(id)
    list = null
  }

  forgetters.push((userId) => {
    const own = [...loaded().values()].filter((row) => owner(row) === userId)
    for (const { id } of own) remove(id)
    return own
  })

  return {
    name,
    all: () => (list ??= [...loaded().values()]),
    get: (id) => loaded().get(id as string),
    add(row) {
      if (loaded().has(row.id)) throw new Error(`${name} already has a row ${row.id}`)
      return store(loaded(), row)
    },
    put: (row) => store(loaded(), row),
    change(id, change) {
      const copy = JSON.parse(JSON.stringify(found(id))) as T
      change(copy)
      if (copy.id !== id) throw new Error(`${name}: the id of row ${id} can't change`)
      return store(loaded(), copy)
    },
    remove,
  }
}

/** Takes away every row that belongs to a person, in all tables, and gives them back to whoever cleans up after them. */
export const forgetPerson = (userId: string) => forgetters.flatMap((forget) => forget(userId))

/** Puts other rows in the place of everything that a table holds. */
export function replaceTable(name: string, rows: Row[]) {
  const replace = tables.get(name)
  if (!replace) throw new Error(`There is no table ${name}, only ${[...tables.keys()].toSorted().join(', ')}`)
  replace(rows)
}

const ROOM = 5_000_000

/** Adds reports to a table that only ever grows. Beyond so many, or so much text, the oldest make room. */
export function keep<T extends Row>(rows: Table<T>, most: number, ...fresh: T[]) {
  for (const row of fresh) rows.add(row)
  const sizes = read<{ id: string; size: number }>(
    'SELECT id, length(value) AS size FROM rows WHERE kind = ? ORDER BY place DESC',
    rows.name,
  )
  let [left, room] = [most, ROOM]
  for (const { id, size } of sizes) {
    left--
    room -= size
    if ((left < 0 || room < 0) && rows.get(id)) rows.remove(id)
  }
}

const firstDay = table('firstDay', () => [{ id: 'day', began: midnight() }])

const times: Seed = {
  ago: ({ days = 0, hours = 0, minutes = 0 }) =>
    new Date(Date.now() - days * DAY - hours * HOUR - minutes * MINUTE).toISOString(),
  at(days, clock) {
    const [hours = 0, minutes = 0] = clock.split(':').map(Number)
    const time = new Date(firstDay.get('day')!.began)
    time.setDate(time.getDate() + days)
    time.setHours(hours, minutes)
    return time.toISOString()
  },
}

const counters = table<{ id: string; last: number }>('counters', () => [])

/** Fresh ids of one kind: "c1001", "c1002" … for the prefix "c". */
export function nextId(prefix: string) {
  const last = (counters.get(prefix)?.last ?? 1000) + 1
  counters.put({ id: prefix, last })
  return `${prefix}${last}`
}
