/*
 * Keeps the accounts, checks and replaces their passwords, and tells whether a membership still
 * runs. A password check asks the guess counter first, then compares scrypt hashes, and reports
 * the outcome back to the counter under the person's id. Rows that the table hands out are frozen,
 * so a new password has to go through `people.change`. The seed accounts are made only for a world
 * that has no people table yet.
 */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { guesses } from './guesses'
import { table } from './table'

export interface Person {
  id: string
  /** Signs in with it; replies call it `name`. */
  username: string
  /** What others see: the real name, else the user name. */
  name: string
  /** The real name, empty when none was given. */
  display_name: string
  phone: string | null
  /** Salt and hash, never the password. */
  password: string
  status: 'approved' | 'pending' | 'rejected'
  role: 'doctor' | 'student' | 'nurse'
  organization_id: string
  organization_name: string
  departments: string[]
  avatar: string | null
  member_until: string | null
  created_at: string
  ad_enabled: boolean
  apk_force: boolean
  ios_force: boolean
}

export const DEMO_PASSWORD = 'Yqz2026demo'

/**
 * Gives "salt:hash" in hex: 12 random bytes make 24 characters, the 32-byte key makes 64, so 89
 * with the colon. The salt goes into scrypt as its hex text, not decoded, and `passwordFits` has
 * to do the same.
 */
export function hashPassword(password: string, salt = randomBytes(12).toString('hex')) {
  return `${salt}:${scryptSync(password, salt, 32).toString('hex')}`
}

function passwordFits(password: string, stored: string) {
  const [salt = '', hash = ''] = stored.split(':')
  const given = scryptSync(password, salt, 32)
  const kept = Buffer.from(hash, 'hex')
  // `timingSafeEqual` throws when the lengths differ, so they are compared first. A stored value
  // without a colon leaves an empty hash and simply doesn't fit.
  return kept.length === given.length && timingSafeEqual(given, kept)
}

const passwords = guesses('password', 10, 15)

/** What is wrong with a password that somebody typed, or nothing. */
export function passwordFault(person: Person, password: string, wrong = '密码不正确') {
  // Asked before the hash is computed, so once the guesses are spent even the right password is
  // turned down.
  if (passwords.spent(person.id)) return '密码错误次数过多，请15分钟后再试'
  if (!passwordFits(password, person.password)) {
    passwords.wrong(person.id)
    return wrong
  }
  passwords.forget(person.id)
  return null
}

export function setPassword(person: Person, password: string) {
  passwords.forget(person.id)
  people.change(person.id, (one) => (one.password = hashPassword(password)))
}

/** The demo accounts, known to every area by these ids. */
export const LIN = 'u1001'
export const STUDENT = 'u1002'
export const PHONELESS = 'u1003'
export const FRESH = 'u1004'

/**
 * The picked fields have no default in `newPerson` and must be given. Any other field given
 * replaces its default, because the spread comes last there.
 */
type NewPerson = Partial<Person> & Pick<Person, 'id' | 'username' | 'name' | 'phone' | 'password'>

export const newPerson = (fields: NewPerson): Person => ({
  display_name: fields.name,
  status: 'approved',
  role: 'doctor',
  organization_id: 'org1',
  organization_name: '云岐医学院附属医院',
  departments: [],
  avatar: null,
  member_until: null,
  created_at: new Date().toISOString(),
  ad_enabled: false,
  apk_force: false,
  ios_force: false,
  ...fields,
})

export const people = table<Person>('people', (seed) => {
  // scrypt is slow, so one hash is made and shared by all the seeded rows.
  const password = hashPassword(DEMO_PASSWORD)
  const person = (fields: Omit<NewPerson, 'password'>) =>
    newPerson({ password, created_at: seed.at(-90, '09:00'), ...fields })
  return [
    person({
      id: LIN,
      username: 'linzhiyuan',
      name: '林知远',
      phone: '13800000001',
      departments: ['内科', '心内科'],
      member_until: seed.at(200, '00:00'),
    }),
    person({
      id: STUDENT,
      username: 'zhouxiaohe',
      name: '周小禾',
      phone: '13800000002',
      role: 'student',
      departments: ['外科'],
    }),
    person({ id: PHONELESS, username: 'wuming', name: '吴铭', phone: null }),
    person({
      id: FRESH,
      username: 'chenyichu',
      name: '陈一初',
      phone: '13800000004',
      role: 'nurse',
      created_at: seed.at(0, '08:00'),
    }),
    person({ id: 'u1005', username: 'heqian', name: '何其安', phone: '13800000005', status: 'pending' }),
    person({ id: 'u1006', username: 'songwen', name: '宋闻', phone: '13800000006', status: 'rejected' }),
    // may not go on with an old app
    person({
      id: 'u1007',
      username: 'jiangyuxin',
      name: '江予新',
      phone: '13800000007',
      apk_force: true,
      ios_force: true,
    }),
  ]
})

/**
 * False without a person or an end date, and also for a date that can't be parsed, since NaN is
 * never greater than now.
 */
export const isMember = (person: Person | null | undefined) =>
  Boolean(person?.member_until && Date.parse(person.member_until) > Date.now())
