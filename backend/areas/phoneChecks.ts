/*
 * Lets signed-in users prove that they hold the phone number of their account, by a texted code or
 * an operator's token. Each proof is stored with the number it was given for, and `proofOf`
 * compares that number with the current one on every reading. Changing the number therefore voids
 * the proof without any clean-up.
 */
import type { Hono } from 'hono'
import type { PhoneCodeReply, PhoneProofReply, PhoneVerifyStatus } from '@/api/user'
import {
  LIN,
  now,
  refuse,
  reply,
  secondsToWait,
  sendSmsCode,
  signedIn,
  smsCodeFault,
  table,
  type Person,
} from '../core'

interface PhoneCheck {
  /**
   * The user's id, so there is at most one proof per person and a new one replaces the old.
   */
  id: string
  phone: string
  method: 'sms' | 'jverification'
  verified_at: string
}

/**
 * Sending and checking must name the same purpose, or a code that was sent would not be found.
 */
const PURPOSE = 'phone_verify'

/** Who has proved which number; a changed number is to be proved again. */
const phoneChecks = table<PhoneCheck>('phoneChecks', (seed) => [
  { id: LIN, phone: '13800000001', method: 'sms', verified_at: seed.at(-30, '10:20') },
])

const proofOf = ({ id, phone }: Person) => {
  const proof = phoneChecks.get(id)
  // An account without a number is never verified, even if an old proof exists.
  return phone && proof?.phone === phone ? proof : null
}
export const phoneVerified = (person: Person) => Boolean(proofOf(person))
/**
 * Hides the four digits after the first three: 13800000001 becomes 138****0001. Fewer than seven
 * digits in a row stay as they are, and null becomes ''.
 */
export const maskPhone = (phone: string | null) => phone?.replace(/(\d{3})\d{4}/, '$1****') ?? ''

export default function area(api: Hono) {
  const bound = (person: Person) => person.phone ?? refuse(400, '您的账号尚未绑定手机号')

  api.get('/user/phone-verify/status', (c) => {
    const user = signedIn(c)
    const proof = proofOf(user)
    return reply<PhoneVerifyStatus>(c, {
      has_phone: Boolean(user.phone),
      masked_phone: maskPhone(user.phone),
      verified: Boolean(proof),
      verified_at: proof?.verified_at ?? null,
      method: proof?.method ?? null,
    })
  })

  api.post('/user/phone-verify/send-code', (c) => {
    const phone = bound(signedIn(c))
    // Read before sending, so that it tells the wait left by an earlier code; it is passed on only
    // if sending fails.
    const wait_seconds = secondsToWait(phone, PURPOSE)
    const error = sendSmsCode(phone, PURPOSE)
    return reply<PhoneCodeReply>(c, error ? { success: false, error, wait_seconds } : { success: true })
  })

  api.post('/user/phone-verify', async (c) => {
    const user = signedIn(c)
    const phone = bound(user)
    const { method, code, token } = await c.req.json<Record<string, unknown>>()
    // the operator's side isn't here: whoever holds one of its tokens holds the number
    const fault = method === 'jverification' ? !token && '取号凭证无效' : smsCodeFault(phone, PURPOSE, code)
    if (fault) return reply<PhoneProofReply>(c, { success: false, error: fault })
    const { verified_at } = phoneChecks.put({
      id: user.id,
      phone,
      method: method === 'jverification' ? method : 'sms',
      verified_at: now(),
    })
    return reply<PhoneProofReply>(c, { success: true, verified_at })
  })
}
