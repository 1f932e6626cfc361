import { AxiosError, AxiosHeaders } from 'axios'
import { describe, expect, it } from 'vitest'
import { stringify } from './text'

const SECRET = 'Yqz"2026\\geheim'

function failedLogin() {
  const config = {
    method: 'post',
    url: '/user/login',
    data: JSON.stringify({ username: 'lin', password: SECRET }),
    headers: new AxiosHeaders({ 'X-Login-Token': SECRET }),
  }
  const response = { status: 401, statusText: '', data: { detail: '密码错误' }, headers: {}, config }
  return new AxiosError('Request failed', 'ERR_BAD_REQUEST', config, {}, response)
}

describe('what the log may not keep', () => {
  const error = failedLogin()
  const body = JSON.stringify({ password: SECRET })
  it.each<[string, unknown]>([
    ['a failed call', error],
    ['inside an object', { step: 1, error }],
    ['deep inside lists', [[{ tries: [{ reason: error }] }]]],
    ["a failed call's options", { config: error.config }],
    ['a reply', { reply: error.response }],
    ['a body as text', body],
    ['a body as text inside a text', { sent: JSON.stringify({ body }) }],
    ['a body within a sentence', `sent ${body} twice`],
    ['headers', { Authorization: `Bearer ${SECRET}`, 'Set-Cookie': SECRET, 'x-exam-session': SECRET }],
    ['personal data', { phone: SECRET, user: { id_card: SECRET, idCardNo: SECRET }, smsCode: SECRET }],
    ['an address', `wss://host/api/ws/connect?token=${encodeURIComponent(SECRET)}&user_id=1`],
    ['an error about an address', new Error(`no reply from /x?captcha_text=${encodeURIComponent(SECRET)}`)],
    ['a header line', `Authorization: Bearer ${encodeURIComponent(SECRET)}`],
  ])('%s', (_, value) => {
    const text = stringify(value)
    expect(text).not.toBe('')
    expect(text).not.toMatch(/geheim|2026/)
  })
})

it('tells a failed call by method, address, status and message at every depth', () => {
  const line = 'POST /user/login → 401: Request failed'
  expect(stringify(failedLogin())).toBe(line)
  expect(stringify({ code: 'E7', calls: [failedLogin()] })).toBe(
    JSON.stringify({ code: 'E7', calls: [line] }),
  )
})

it('ends cycles and cuts long texts', () => {
  const user: Record<string, unknown> = { name: '林', note: '长'.repeat(400), microphone: 'denied' }
  user.self = user
  expect(JSON.parse(stringify(user))).toEqual({
    name: '林',
    note: `${'长'.repeat(300)}…`,
    microphone: 'denied',
    self: '[circular]',
  })
})
