/*
 * Drives captchas, texted codes, registration, password guessing and password reset through calls
 * to the backend. What a person would read from the picture or the phone comes from the
 * `/__control/` paths. Sign-in, registration and reset each use up a captcha, so the helpers fetch
 * a new one for every attempt. Expiry and lock-outs are reached by moving a fake clock forward,
 * and the number of seconds moved decides which side of a limit a test lands on.
 */
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openWorld } from '../core/world'
import { backend } from '../testing'

const { call, signIn } = backend()
const PASSWORD = 'Yqz2026demo'
const PHONE = '13800000001'

// Fakes `Date` alone: real timers keep running, so whatever awaits them still finishes.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => vi.useRealTimers())

/**
 * Lowercases the text, so every form sent with it also shows that case is ignored.
 */
async function captcha() {
  const { data } = (await call('/captcha/generate')) as { data: { captcha_id: string } }
  const { text } = await call(`/__control/captcha/${data.captcha_id}`)
  return { captcha_id: data.captcha_id, captcha_code: String(text).toLowerCase() }
}

const wait = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000)

it('takes one answer to a captcha, in either case of letters, for five minutes', async () => {
  const login = { phone: PHONE, password: PASSWORD }
  const used = await captcha()
  expect(await call('/user/login', { ...login, ...used })).toMatchObject({ success: true })
  const fault = { success: false, message: '图形验证码已失效，请输入新的验证码' }
  // The password is right here too; the captcha alone is to blame, as its first use spent it.
  expect(await call('/user/login', { ...login, ...used })).toEqual(fault)
  const old = await captcha()
  // 301 seconds is one past the five minutes.
  wait(301)
  expect(await call('/user/login', { ...login, ...old })).toEqual(fault)
})

it('texts a code once a minute, and takes it once within five', async () => {
  const send = () => call('/sms/send', { phone: PHONE, purpose: 'login' })
  const enter = async (sms_code: unknown) =>
    call('/user/login-sms', { phone: PHONE, sms_code, ...(await captcha()) })
  // The reply must not give the code away, so no run of six digits may appear anywhere in it.
  expect(JSON.stringify(await send())).not.toMatch(/\d{6}/)
  // 59 of the 60 seconds have gone, which leaves the 1 second named in the message.
  wait(59)
  expect(await send()).toMatchObject({ success: false, message: '发送太频繁了，请 1 秒后再试' })
  const { text: first } = await call(`/__control/sms/${PHONE}`)
  // 59 + 242 = 301 seconds since the first code was sent, one past its five minutes.
  wait(242)
  expect(await enter(first)).toMatchObject({ message: '短信验证码已过期，请重新获取' })
  await send()
  const { text } = await call(`/__control/sms/${PHONE}`)
  expect(await enter(text)).toMatchObject({ success: true })
  // Comes with a new captcha, so only the spent code can be the cause.
  expect(await enter(text)).toMatchObject({ success: false })
})

it('remembers a registration over a restart, without its password', async () => {
  const file = join(mkdtempSync(join(tmpdir(), 'world-')), 'world.db')
  openWorld(file)
  const account = { name: 'newdoctor', phone: '13912345678', password: 'Abcdefg1' }
  const registration = { ...account, organization_id: 'org0' }
  expect(await call('/user/register', { ...registration, ...(await captcha()) })).toMatchObject({
    success: true,
  })
  // Opening the same file again stands for the restart: the account must now come from the disk.
  openWorld(file)
  // Latin-1 turns each byte into one character, so a binary file can be searched for plain text.
  expect(readFileSync(file, 'latin1')).not.toContain(account.password)
  const login = { name: account.name, password: account.password }
  expect(await call('/user/login', { ...login, ...(await captcha()) })).toMatchObject({
    success: true,
    user: { name: 'newdoctor', display_name: '', organization_id: 'org0' },
  })
})

it('holds off whoever guesses a password or a code', async () => {
  const login = async (password: string) =>
    (await call('/user/login', { phone: PHONE, password, ...(await captcha()) })).message
  for (let times = 0; times < 10; times++) expect(await login('Wrong123')).toBe('手机号或密码不正确')
  expect(await login(PASSWORD)).toBe('密码错误次数过多，请15分钟后再试')
  wait(15 * 60 + 1)
  // A sign-in that succeeds carries no message.
  expect(await login(PASSWORD)).toBeUndefined()

  await call('/sms/send', { phone: PHONE, purpose: 'login' })
  const { text } = await call(`/__control/sms/${PHONE}`)
  const enter = async (sms_code: unknown) =>
    (await call('/user/login-sms', { phone: PHONE, sms_code, ...(await captcha()) })).message
  // After five wrong codes even the right one is refused.
  for (let times = 0; times < 5; times++) expect(await enter('x')).toContain('不正确')
  expect(await enter(text)).toBe('验证码错误次数过多，请重新获取')
})

it('ends every session of somebody who sets a new password', async () => {
  await signIn(PHONE)
  expect(await call('/points/account')).toHaveProperty('balance')
  await call('/sms/send', { phone: PHONE, purpose: 'reset_password' })
  const { text: sms_code } = await call(`/__control/sms/${PHONE}`)
  const reset = { phone: PHONE, sms_code, new_password: 'Another1', ...(await captcha()) }
  expect(await call('/user/reset-password', reset)).toMatchObject({ success: true })
  expect(await call('/points/account')).toMatchObject({ detail: '登录已过期，请重新登录' })
})
