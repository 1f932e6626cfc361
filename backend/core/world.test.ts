// @vitest-environment node
import { execFileSync } from 'node:child_process'
import { copyFileSync, existsSync, mkdtempSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { consultationById } from '../model/consultations'
import { app } from './app'
import { openSession, personByToken } from './callers'
import { dropFile, keepFile } from './files'
import { LIN, people } from './people'
import { nextId, table } from './table'
import { openWorld, read, saved } from './world'

interface Note {
  id: string
  text: string
  tags: string[]
}
/**
 * Kept in a variable so that a later test can check that changes to the row never reach the seed
 * object.
 */
const shared: Note = { id: 'n1', text: '第一条', tags: ['早'] }
/**
 * Made once for all tests. Opening a world makes the table forget its rows, and the next access
 * loads or seeds them again.
 */
const notes = table<Note>('notes', () => [shared, { id: 'n2', text: '第二条', tags: [] }])

let folder = ''
const file = () => join(folder, 'world.db')

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'world-'))
  openWorld(file())
})
afterEach(() => {
  // Closes the file before its folder is deleted, and leaves an empty world in memory.
  openWorld(null)
  rmSync(folder, { recursive: true })
})

it('keeps rows, their order, files, sessions and the count of ids over a restart', async () => {
  const token = openSession(people.get(LIN)!, 'pc')
  const id = nextId('x')
  notes.add({ id: 'n3', text: '第三条', tags: [] })
  notes.change('n1', (note) => note.tags.push('晚'))
  notes.remove('n2')
  const [kept, dropped] = [
    keepFile(Buffer.from([0, 255]), 'audio/mp4'),
    keepFile(Buffer.from('a'), 'text/plain'),
  ]
  dropFile(dropped)
  // Acts as a restart: closing commits what is pending and drops the rows from memory, so
  // everything checked below comes from the file.
  openWorld(file())
  expect(notes.all()).toEqual([
    { id: 'n1', text: '第一条', tags: ['早', '晚'] },
    { id: 'n3', text: '第三条', tags: [] },
  ])
  expect(personByToken(LIN, token).id).toBe(LIN)
  expect(nextId('x')).not.toBe(id)
  const sound = await app.request(kept, { headers: { Range: 'bytes=1-' } })
  // The range starts at the second of two bytes. That byte, 255, is never valid in UTF-8, so it
  // would not survive being stored as text.
  expect(sound.headers.get('Content-Range')).toBe('bytes 1-1/2')
  expect([...new Uint8Array(await sound.arrayBuffer())]).toEqual([255])
  expect((await app.request(dropped)).status).toBe(404)
})

it('answers, also in a stream, only once the change lies on the disk', async () => {
  // Copies the database and its write-ahead log while the world is still open, which is what a
  // crash at this moment would leave behind. Changes not yet committed are missing from the copy.
  const crash = () => {
    const copy = join(folder, `${Math.random()}.db`)
    for (const part of ['', '-wal']) copyFileSync(file() + part, copy + part)
    return copy
  }
  const post = (path: string, body: object) =>
    app.request(`/api/consultation/${path}`, { method: 'POST', body: JSON.stringify(body) })
  const talk = { doctorId: 'guest_1', symptom: '急性阑尾炎', department: '外科' }
  const begun = await post('start', talk)
  const afterReply = crash()
  const { consultationId } = (await begun.json()) as { consultationId: string }

  const answer = (await post('reply/stream', { consultationId, message: '哪里疼？' })).body!.getReader()
  let heard = ''
  // Frames may arrive in pieces, so the text is gathered until the done frame shows up. `sse`
  // awaits `saved` before each frame, so the copy taken next must hold what was said.
  while (!heard.includes('"done"')) heard += new TextDecoder().decode((await answer.read()).value)
  const afterStream = crash()

  const linesIn = (copy: string) => {
    openWorld(copy)
    return consultationById(consultationId)?.chat_history.length
  }
  // Opening a copy closes the live world, so both copies are counted only now, after the talk is
  // over. The history has one line after the start and two more after the streamed reply.
  expect([linesIn(afterReply), linesIn(afterStream)]).toEqual([1, 3])
})

it('refuses changes past the table, and keeps seeds apart from worlds', () => {
  expect(() => notes.get('n1')!.tags.push('偷偷')).toThrow(TypeError)
  expect(() => (notes.all()[0]!.text = '偷偷')).toThrow(TypeError)
  notes.change('n1', (note) => note.tags.push('晚'))
  // A new world in memory has no seeded tables, so the next read runs the seed function again.
  openWorld(null)
  expect(notes.get('n1')).toEqual(shared)
  expect(shared.tags).toEqual(['早'])
})

it('forgets what could not be written, and says so', async () => {
  const silent = vi.spyOn(console, 'error').mockReturnValue()
  await saved()
  notes.change('n1', (note) => (note.text = '写不下'))
  // Ends the transaction that `write` began, so the COMMIT that follows fails. `commit` then makes
  // the tables forget their rows and rejects `saved`. The seeding of `notes` lay in the same
  // transaction, so the next `get` seeds again and finds the first text.
  read('ROLLBACK')
  await expect(saved()).rejects.toThrow()
  expect(notes.get('n1')?.text).toBe('第一条')
  expect(silent).toHaveBeenCalled()
})

it('brings older rows up to date, and leaves those in the file that it cannot read', () => {
  const warned = vi.spyOn(console, 'warn').mockReturnValue()
  // Puts the seed rows into the file as version 1. Without this the newer table would find its
  // name unseeded and begin with its own empty seed.
  notes.all()
  const upgrade = (old: unknown) => {
    const { id, text } = old as Note
    if (id === 'n2') throw new Error('unreadable')
    return { id, title: text }
  }
  const newer = table<{ id: string; title: string }>('notes', () => [], { version: 2, upgrade })
  // The first round upgrades n1 and rewrites it as version 2; the second reads it back without an
  // upgrade. n2 throws in both rounds and stays as it was.
  for (let restart = 0; restart < 2; restart++) {
    openWorld(file())
    expect(newer.all()).toEqual([{ id: 'n1', title: '第一条' }])
  }
  expect(warned).toHaveBeenCalledWith(expect.stringContaining('1 rows'))
  openWorld(file())
  // The version 1 table now passes over n1, whose row has become version 2, and still reads the
  // untouched n2.
  expect(notes.all()).toEqual([{ id: 'n2', text: '第二条', tags: [] }])
})

it.each([
  ['cut off', () => truncateSync(file(), 5000)],
  ['something else', () => writeFileSync(file(), '{}'.repeat(100))],
])('sets a damaged file aside and begins anew: %s', (_, damage) => {
  const said = vi.spyOn(console, 'error').mockReturnValue()
  notes.remove('n1')
  // Closing commits the removal and ends the write-ahead log, so the damage hits a complete file
  // that nobody holds open.
  openWorld(null)
  damage()
  openWorld(file())
  // n1 had been removed, so two rows show that the world was seeded anew rather than recovered.
  expect(notes.all()).toHaveLength(2)
  expect(existsSync(`${file()}.damaged`)).toBe(true)
  expect(said).toHaveBeenCalledWith(expect.stringContaining(`${file()}.damaged`))
})

it('lets only one server into a world', () => {
  // Runs in a process of its own, against the exclusive lock that this test's world took on
  // opening and holds until it is closed.
  const second = `import Database from 'libsql'
    try { new Database(${JSON.stringify(file())}).exec('BEGIN IMMEDIATE') } catch (error) { console.log(error.code) }`
  expect(execFileSync('node', ['--input-type=module', '-e', second], { encoding: 'utf8' })).toBe(
    'SQLITE_BUSY\n',
  )
})

it('ends the session of a replaced token and asks for a sign-in with an unknown one', () => {
  const lin = people.get(LIN)!
  const older = openSession(lin, 'pc')
  openSession(lin, 'pc')
  expect(() => personByToken(LIN, older)).toThrow('FORCE_LOGOUT')
  expect(() => personByToken(LIN, 'made up')).toThrow('登录已过期')
})
