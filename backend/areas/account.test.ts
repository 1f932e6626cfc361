import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openWorld } from '../core/world'
import { backend } from '../testing'

const { call } = backend()
const PASSWORD = 'Yqz2026demo'
const PHONE = '13800000001'

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => vi.useRealTimers())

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
  expect(await call('/user/login', { ...login, ...used })).toEqual(fault)
  const old = await captcha()
  wait(301)
  expect(await call('/user/login', { ...login, ...old })).toEqual(fault)
})

it('texts a code once a minute, and takes it once within five', async () => {
  const send = () => call('/sms/send', { phone: PHONE, purpose: 'login' })
  const enter = async (sms_code: unknown) =>
    call('/user/login-sms', { phone: PHONE, sms_code, ...(await captcha()) })
  expect(JSON.stringify(await send())).not.toMatch(/\d{6}/)
  wait(59)
  expect(await send()).toMatchObject({ success: false, message: '发送太频繁了，请 1 秒后再试' })
  const { text: first } = await call(`/__control/sms/${PHONE}`)
  wait(242)
  expect(await enter(first)).toMatchObject({ message: '短信验证码已过期，请重新获取' })
  await send()
  const { text } = await call(`/__control/sms/${PHONE}`)
  expect(await enter(text)).toMatchObject({ success: true })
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
  openWorld(file)
  expect(readFileSync(file, 'latin1')).not.toContain(account.password)
  const login = { name: account.name, password: account.password }
  expect(await call('/user/login', { ...login, ...(await captcha()) })).toMatchObject({
    success: true,
    user: { name: 'newdoctor', display_name: '', organization_id: 'org0' },
  })
})
