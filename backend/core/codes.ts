import { randomInt, randomUUID } from 'node:crypto'
import { reveal } from './control'
import { table, type Table } from './table'
import { MINUTE } from './time'

interface Code {
  id: string
  text: string
  sent: number
}

export const SMS_SETTINGS = {
  register_required: false,
  login_enabled: true,
  code_length: 6,
  expire_seconds: 300,
}

const RESEND_MS = MINUTE
const SMS_MS = SMS_SETTINGS.expire_seconds * 1000
const CAPTCHA_MS = 5 * MINUTE
// without characters that look like each other
const ALPHABET = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'

const captchas = table<Code>('captchas', () => [])
/** By purpose and phone number. */
const messages = table<Code>('smsCodes', () => [])
const messageId = (phone: string, purpose: string) => `${purpose}:${phone}`

const age = (code: Code) => Date.now() - code.sent

function keep(codes: Table<Code>, code: Code, lifetime: number) {
  for (const one of codes.all()) if (age(one) > 2 * lifetime) codes.remove(one.id)
  codes.put(code)
}

function picture(text: string) {
  const letters = [...text].map((letter, index) => {
    const at = `${9 + index * 27},${31 + randomInt(-3, 4)}`
    return `<text transform="translate(${at}) rotate(${randomInt(-18, 19)})">${letter}</text>`
  })
  const strokes = Array.from({ length: 3 }, () => {
    const y = () => randomInt(6, 39)
    return `<path d="M0 ${y()}C40 ${y()} 80 ${y()} 120 ${y()}"/>`
  })
  const svg = [
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 44">',
    '<rect width="120" height="44" fill="#eef7f5"/>',
    `<g fill="none" stroke="#76bcb1" stroke-width="1.5">${strokes.join('')}</g>`,
    `<g font-family="Georgia,serif" font-size="27" font-weight="700" fill="#0f5550">${letters.join('')}</g>`,
    '</svg>',
  ].join('')
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
}

export function newCaptcha() {
  const id = randomUUID()
  const text = Array.from({ length: 4 }, () => ALPHABET[randomInt(ALPHABET.length)]).join('')
  keep(captchas, { id, text, sent: Date.now() }, CAPTCHA_MS)
  reveal('captcha', id, text)
  return { captcha_id: id, image: picture(text) }
}

/** What is wrong with an answer to a captcha, or nothing. Each captcha takes one answer. */
export function captchaFault(id: unknown, answer: unknown) {
  const captcha = captchas.get(id)
  if (captcha) captchas.remove(captcha.id)
  if (!captcha || age(captcha) > CAPTCHA_MS) return '图形验证码已失效，请输入新的验证码'
  return String(answer).toUpperCase() === captcha.text ? null : '图形验证码不正确，请重新输入'
}

/** Texts a code to a phone; the text is on the server's console. Answers why not, or nothing. */
export function sendSmsCode(phone: string, purpose: string) {
  const id = messageId(phone, purpose)
  const former = messages.get(id)
  const wait = former ? Math.ceil((RESEND_MS - age(former)) / 1000) : 0
  if (wait > 0) return `发送太频繁了，请 ${wait} 秒后再试`
  const text = String(randomInt(1_000_000)).padStart(SMS_SETTINGS.code_length, '0')
  keep(messages, { id, text, sent: Date.now() }, SMS_MS)
  reveal('sms', phone, text)
  console.log(`[sms] ${phone}：验证码 ${text}，5 分钟内有效`)
  return null
}

/** What is wrong with a code that a person typed, or nothing. A right one is used up. */
export function smsCodeFault(phone: string, purpose: string, answer: unknown) {
  const code = messages.get(messageId(phone, purpose))
  if (!code?.text) return '请先获取短信验证码'
  if (age(code) > SMS_MS) return '短信验证码已过期，请重新获取'
  if (answer !== code.text) return '短信验证码不正确，请核对后重试'
  // the record stays: it holds off the next message
  messages.change(code.id, (used) => (used.text = ''))
  return null
}
