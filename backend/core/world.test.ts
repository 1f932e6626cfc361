import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { openSession, personByToken } from './callers'
import { LIN, personById } from './people'
import { nextId, openWorld, saveWorld } from './world'

let folder = ''
const file = () => join(folder, 'world.json')

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'world-'))
  openWorld(file())
})
afterEach(() => {
  openWorld(null)
  rmSync(folder, { recursive: true })
})

it('keeps sessions, changes and the count of ids over a restart', () => {
  const lin = personById(LIN)!
  const token = openSession(lin, 'pc')
  lin.display_name = '林医生'
  const id = nextId('x')
  saveWorld()
  openWorld(file())
  expect(personByToken(LIN, token).display_name).toBe('林医生')
  expect(nextId('x')).not.toBe(id)
})

it('loads whole after a crash in the middle of a write', () => {
  personById(LIN)!.display_name = '先写'
  saveWorld()
  const whole = readFileSync(file(), 'utf8')
  writeFileSync(`${file()}.new`, whole.slice(0, whole.length / 2))
  openWorld(file())
  expect(personById(LIN)?.display_name).toBe('先写')
  saveWorld()
  expect(existsSync(`${file()}.new`)).toBe(false)
})

it('ends the session of a replaced token and asks for a sign-in with an unknown one', () => {
  const lin = personById(LIN)!
  const older = openSession(lin, 'pc')
  openSession(lin, 'pc')
  expect(() => personByToken(LIN, older)).toThrow('FORCE_LOGOUT')
  expect(() => personByToken(LIN, 'made up')).toThrow('登录已过期')
})
