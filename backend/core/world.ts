import { existsSync, mkdirSync, renameSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { setImmediate } from 'node:timers'
import Database from 'libsql'

/** Everything the backend remembers lies in one database: the rows of all tables, and files. */
const FRESH = `
  CREATE TABLE IF NOT EXISTS rows (
    place INTEGER PRIMARY KEY, kind TEXT NOT NULL, id TEXT NOT NULL, version INTEGER NOT NULL,
    value TEXT NOT NULL, UNIQUE (kind, id, version)
  );
  CREATE TABLE IF NOT EXISTS seeded (kind TEXT PRIMARY KEY);
  CREATE TABLE IF NOT EXISTS files (id TEXT PRIMARY KEY, type TEXT NOT NULL, bytes BLOB NOT NULL);
`

interface World {
  path: string | null
  base: Database.Database
  statements: Map<string, Database.Statement>
}

/** Changes that aren't on the disk yet. */
interface Pending {
  saved: Promise<void>
  kept: () => void
  lost: (error: unknown) => void
}

let world: World | null | undefined
let pending: Pending | null = null
const readers: Array<() => void> = []

/** Hears when what was read from the world no longer holds. */
export const onForget = (forget: () => void) => readers.push(forget)
const forget = () => {
  for (const one of readers) one()
}

function open(path: string | null): World {
  const base = new Database(path ?? ':memory:')
  try {
    base.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = FULL')
    base.prepare('PRAGMA journal_mode = WAL').get()
    // takes the lock, which stays until the world is closed
    base.exec(`BEGIN IMMEDIATE; ${FRESH} COMMIT`)
    const { quick_check: fault } = base.prepare('PRAGMA quick_check(1)').get() as { quick_check: string }
    if (fault !== 'ok') throw Object.assign(new Error(fault), { code: 'SQLITE_CORRUPT' })
  } catch (error) {
    base.close()
    throw error
  }
  return { path, base, statements: new Map() }
}

/** Keeps the world in a file from now on, or in memory only when there is none. */
export function openWorld(path: string | null) {
  closeWorld()
  if (path) mkdirSync(dirname(path), { recursive: true })
  try {
    world = open(path)
  } catch (error) {
    const { code } = error as { code?: string }
    if (code === 'SQLITE_BUSY')
      throw new Error(
        `${path} is in use by another server. End that one, or name another file in LOCAL_WORLD.`,
        { cause: error },
      )
    if (code !== 'SQLITE_CORRUPT' && code !== 'SQLITE_NOTADB') throw error
    for (const part of ['', '-wal'])
      if (existsSync(path + part)) renameSync(path + part, `${path}.damaged${part}`)
    console.error(
      `[backend] ${path} is damaged and now lies in ${path}.damaged. A new world begins. (${String(error)})`,
    )
    world = open(path)
  }
}

/** Lets go of the file; nothing can be read or written until another world is opened. */
export function closeWorld() {
  if (!world) return
  commit()
  // Statements outlive their connection and would keep the lock; only in this order it is given up.
  if (world.path) {
    world.base.prepare('PRAGMA journal_mode = DELETE').get()
    world.base.exec('PRAGMA locking_mode = NORMAL; SELECT count(*) FROM seeded')
  }
  world.base.close()
  world = null
  forget()
}

export const worldIsOpen = () => Boolean(world)

function current() {
  if (world === undefined) openWorld(null)
  if (!world) throw new Error('The world is closed')
  return world
}

function statement(sql: string) {
  const { base, statements } = current()
  const known = statements.get(sql) ?? base.prepare(sql)
  statements.set(sql, known)
  return known
}

export const read = <Row>(sql: string, ...values: unknown[]) => statement(sql).all(...values) as Row[]

/** Changes the world. What happens without a pause in between is kept together or not at all. */
export function write(sql: string, ...values: unknown[]) {
  const change = statement(sql)
  if (!pending) {
    current().base.exec('BEGIN')
    pending = {} as Pending
    pending.saved = new Promise((kept, lost) => Object.assign(pending!, { kept, lost }))
    pending.saved.catch((error: unknown) => console.error('[backend] changes are lost:', error))
    setImmediate(commit)
  }
  change.run(...values)
}

function commit() {
  if (!pending) return
  const { kept, lost } = pending
  pending = null
  const { base } = current()
  try {
    base.exec('COMMIT')
    kept()
  } catch (error) {
    if (base.inTransaction) base.exec('ROLLBACK')
    forget()
    lost(error)
  }
}

/** Waits until every change so far lies on the disk. Calls that come together share one write. */
export const saved = () => pending?.saved ?? Promise.resolve()

/** Where another file of this world lives; null while the world is in memory only. */
export function besideWorld(name: string) {
  const { path } = current()
  return path && join(dirname(path), name)
}

export function resetWorld() {
  for (const kind of ['rows', 'seeded', 'files']) write(`DELETE FROM ${kind}`)
  forget()
}
