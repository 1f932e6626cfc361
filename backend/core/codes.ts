import { randomInt, randomUUID } from 'node:crypto'
import { reveal } from './control'
import { guesses } from './guesses'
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
/** The strokes of each letter through points of a grid, four wide and six high. None look alike. */
const LETTERS: Record<string, string> = {
  A: '062046 1434',
  B: '00063645443303 3342413000',
  C: '4130100105163645',
  D: '00062644422000',
  E: '40000646 0333',
  F: '400006 0333',
  G: '41301001051636454323',
  H: '0006 4046 0343',
  J: '2040 4045361605',
  K: '0006 400346',
  M: '0600234046',
  N: '06004640',
  P: '06003041423303',
  Q: '103041453616050110 2446',
  R: '06003041423303 2346',
  S: '413010010213334445361605',
  T: '0040 2026',
  U: '000516364540',
  V: '002640',
  W: '0016233640',
  X: '0046 4006',
  Y: '002340 2326',
  Z: '00400646',
  3: '01103041423323 334445361605',
  4: '36300444',
  6: '3011040516364544331304',
  7: '004016',
  9: '1635424130100102133342',
}

const alphabet = Object.keys(LETTERS)

const captchas = table<Code>('captchas', () => [])
/** By purpose and phone number. */
const messages = table<Code>('smsCodes', () => [])
const wrongCodes = guesses('sms', 5, SMS_SETTINGS.expire_seconds / 60)
const messageId = (phone: string, purpose: string) => `${purpose}:${phone}`

const age = (code: Code) => Date.now() - code.sent

function keep(codes: Table<Code>, code: Code, lifetime: number) {
  for (const one of codes.all()) if (age(one) > 2 * lifetime) codes.remove(one.id)
  codes.put(code)
}

function picture(text: string) {
  const near = (value: number) => (value + randomInt(-8, 9) / 10).toFixed(1)
  const letters = [...text].map((letter, index) => {
    const lines = LETTERS[letter]!.replaceAll(/\d\d/g, (point) => {
      return `${near(Number(point[0]) * 4.5)},${near(Number(point[1]) * 4)} `
    })
    const at = `${12 + index * 26},${10 + randomInt(-3, 4)}`
    const d = lines.split('  ').map((line) => `M${line.trim()}`)
    return `<path transform="translate(${at}) rotate(${randomInt(-14, 15)} 9 12)" d="${d.join('')}"/>`
  })
  const strokes = Array.from({ length: 3 }, () => {
    const y = () => randomInt(6, 39)
    return `<path d="M0 ${y()}C40 ${y()} 80 ${y()} 120 ${y()}"/>`
  })
  const svg = [
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 44">',
    '<rect width="120" height="44" fill="#eef7f5"/>',
    `<g fill="none" stroke="#76bcb1" stroke-width="1.5">${strokes.join('')}</g>`,
    `<g fill="none" stroke="#0f5550" stroke-width="3" stroke-linecap="round" stroke-linejoin="round">${letters.join('')}</g>`,
    '</svg>',
  ].join('')
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
}

export function newCaptcha() {
  const id = randomUUID()
  const text = Array.from({ length: 4 }, () => alphabet[randomInt(alphabet.length)]).join('')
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

/** How long until this phone may get another code. */
export function secondsToWait(phone: string, purpose: string) {
  const former = messages.get(messageId(phone, purpose))
  return former ? Math.max(0, Math.ceil((RESEND_MS - age(former)) / 1000)) : 0
}

/** Texts a code to a phone; the text is on the server's console. Answers why not, or nothing. */
export function sendSmsCode(phone: string, purpose: string) {
  const id = messageId(phone, purpose)
  const wait = secondsToWait(phone, purpose)
  if (wait > 0) return `发送太频繁了，请 ${wait} 秒后再试`
  const text = String(randomInt(1_000_000)).padStart(SMS_SETTINGS.code_length, '0')
  wrongCodes.forget(id)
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
  if (wrongCodes.spent(code.id)) return '验证码错误次数过多，请重新获取'
  if (answer !== code.text) {
    wrongCodes.wrong(code.id)
    return '短信验证码不正确，请核对后重试'
  }
  // the record stays: it holds off the next message
  messages.change(code.id, (used) => (used.text = ''))
  return null
}
