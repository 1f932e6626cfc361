/*
 * Serves captchas, texted codes, sign-in, registration, password reset, sign-out and the profile.
 * The posted forms run inside `form`, which turns a `Declined` thrown at any depth into an
 * unsuccessful answer, so each handler reads as a straight list of conditions. The core's fault
 * functions give a message or null, and `check` makes a message into a throw. Both sign-ins,
 * registration and reset spend the captcha before they look at anything else. Both sign-ins end in
 * `enter`, which alone opens a session here.
 */
import type { Context, Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { CaptchaChallenge } from '@/api/captcha'
import type { SmsConfig } from '@/api/sms'
import type { FormReply, LoginResult, UserProfile } from '@/api/user'
import {
  SMS_SETTINGS,
  captchaFault,
  closeSession,
  endSessions,
  hashPassword,
  loginUser,
  mine,
  newCaptcha,
  newPerson,
  nextId,
  openSession,
  passwordFault,
  people,
  refuse,
  reply,
  sendSmsCode,
  setPassword,
  signedIn,
  smsCodeFault,
  type Person,
} from '../core'
import { chosenDepartments, organizationById } from './organizations'

export type Body = Record<string, unknown>

/** A sign-in or a form that isn't accepted: an answer, not an error. */
class Declined extends Error {
  constructor(
    message: string,
    readonly status?: LoginResult['status'],
  ) {
    super(message)
  }
}

/**
 * Never returns, so it can stand after `??`: `byPhone(phone) ?? decline(…)` has the type of a
 * person, without null.
 */
export function decline(message: string, status?: LoginResult['status']): never {
  throw new Declined(message, status)
}
export const check = (fault: string | null) => fault && decline(fault)

/** Answers a form with what `accept` gives, or with the reason why it was declined. */
export const form =
  <T extends FormReply>(accept: (body: Body, c: Context) => Omit<T, 'success'>) =>
  async (c: Context) => {
    // `accept` must answer at once: a promise spread here would add no fields, and its rejection
    // would miss the `catch`.
    try {
      return reply<FormReply>(c, { success: true, ...accept(await c.req.json<Body>(), c) })
    } catch (error) {
      // Anything else, such as a body that isn't JSON, is a real error and goes on to the caller.
      if (!(error instanceof Declined)) throw error
      return reply<FormReply & Pick<LoginResult, 'status'>>(c, {
        success: false,
        message: error.message,
        status: error.status,
      })
    }
  }

const PHONE = /^1[3-9]\d{9}$/
/**
 * One letter and 3 to 19 more characters make the 4 to 20 of the message.
 */
const USERNAME = /^[a-zA-Z][a-zA-Z0-9]{3,19}$/
/**
 * `checkPassword` counts how many of these match. A character outside all four, such as a space,
 * adds to the length but to no kind.
 */
const KINDS = [/[A-Z]/, /[a-z]/, /\d/, /[!@#$%^&*()_+\-=[\]{}|;:,.<>?/~`]/]

/**
 * Turns a missing field or one of another type into an empty string, so the checks below decline
 * it instead of failing on it.
 */
export const text = (value: unknown) => (typeof value === 'string' ? value : '')
/**
 * Without the test for an empty `phone`, a form that names no number would find a person who has
 * none.
 */
const byPhone = (phone: string) => people.all().find((person) => phone && person.phone === phone)

const answerCaptcha = ({ captcha_id, captcha_code }: Body) => check(captchaFault(captcha_id, captcha_code))

export function checkPhone(phone: string) {
  if (!PHONE.test(phone)) decline('请输入有效的11位手机号')
}

export function checkUsername(username: string) {
  if (!USERNAME.test(username)) decline('用户名需以字母开头，仅可包含字母和数字，长度 4-20 位')
}

/**
 * 'Abcdefg1' passes with 8 characters and three kinds; 'abcdefg1' has only two kinds and is
 * declined.
 */
export function checkPassword(password: string) {
  const kinds = KINDS.filter((kind) => kind.test(password)).length
  if (password.length < 8 || password.length > 16 || kinds < 3)
    decline('密码需为8-16位，并包含大写字母、小写字母、数字、特殊字符中的至少3种')
}

/**
 * Called only after the password or the code was accepted, so the state of an account is told to
 * nobody who merely knows its number.
 */
function enter(person: Person, { client_channel }: Body) {
  if (person.status === 'pending') decline('您的账号正在审核中，请耐心等待', 'pending')
  if (person.status === 'rejected') decline('您的注册申请未通过审核，请联系所在机构管理员', 'rejected')
  const loginToken = openSession(person, text(client_channel) || 'pc')
  return { loginToken, userId: person.id, user: loginUser(person) }
}

/**
 * Looks the person up by phone if one is given, otherwise by username. An unknown account and a
 * wrong password get the same message, so the answer doesn't show which accounts exist.
 */
function login(body: Body) {
  answerCaptcha(body)
  const person = text(body.phone)
    ? byPhone(text(body.phone))
    : people.all().find(({ username }) => username === text(body.name))
  const wrong = body.phone ? '手机号或密码不正确' : '用户名或密码不正确'
  if (!person) return decline(wrong)
  check(passwordFault(person, text(body.password), wrong))
  return enter(person, body)
}

function loginWithSms(body: Body) {
  answerCaptcha(body)
  const phone = text(body.phone)
  check(smsCodeFault(phone, 'login', body.sms_code))
  // The code has been checked by now, so only the holder of the phone learns that the number isn't
  // registered.
  return enter(byPhone(phone) ?? decline('该手机号尚未注册，请先注册'), body)
}

function register(body: Body) {
  answerCaptcha(body)
  const [username, phone, password] = [text(body.name), text(body.phone), text(body.password)]
  const displayName = text(body.display_name)
  checkUsername(username)
  checkPhone(phone)
  checkPassword(password)
  const organization = organizationById(body.organization_id) ?? decline('所选机构不存在，请重新选择')
  // first, for whoever registers again because the reply was lost
  if (byPhone(phone)) decline('该手机号已注册，请直接登录')
  if (people.all().some((person) => person.username === username)) decline('用户名已被使用，请换一个')
  // Stands after the other conditions because an accepted code can't be used twice: a username
  // already taken shouldn't cost the person their code.
  if (SMS_SETTINGS.register_required) check(smsCodeFault(phone, 'register', body.sms_code))
  // Without a display name, `name` falls back to the username while `display_name` stays empty.
  people.add(
    newPerson({
      id: nextId('u2'),
      username,
      name: displayName || username,
      display_name: displayName,
      phone,
      password: hashPassword(password),
      organization_id: organization.id,
      organization_name: organization.name,
      departments: chosenDepartments(organization, body.departments),
    }),
  )
  return { message: '注册成功' }
}

function resetPassword(body: Body) {
  answerCaptcha(body)
  const phone = text(body.phone)
  checkPassword(text(body.new_password))
  const person = byPhone(phone) ?? decline('该手机号尚未注册')
  // Follows the check of the new password for the same reason as in `register`: a weak password
  // must not use up the code.
  check(smsCodeFault(phone, 'reset_password', body.sms_code))
  setPassword(person, text(body.new_password))
  // Ends the sessions opened with the old password too, so whoever holds one has to sign in again.
  endSessions(person)
  return { message: '密码重置成功' }
}

/**
 * Registration needs a number nobody has, every other purpose one that somebody has. A form
 * without a purpose counts as registration.
 */
function sendCode({ phone, purpose = 'register' }: Body) {
  checkPhone(text(phone))
  const known = byPhone(text(phone))
  if (purpose === 'register' && known) decline('该手机号已注册，请直接登录')
  if (purpose !== 'register' && !known) decline('该手机号尚未注册')
  check(sendSmsCode(text(phone), text(purpose)))
  return { message: '验证码已发送' }
}

/**
 * Picks fields by name instead of spreading the person, whose record also holds the password hash.
 * The first department counts as the main one, and an empty string stands for none.
 */
const profile = (person: Person) => ({
  id: person.id,
  ...loginUser(person),
  avatar: person.avatar,
  role: person.role,
  organization_name: person.organization_name,
  departments: person.departments,
  department: person.departments[0] ?? '',
  secretary_ids: [],
  secretary_names: [],
  secretary_name: '',
  created_at: person.created_at,
})

export default function area(api: Hono) {
  api.get('/captcha/generate', (c) =>
    reply<ApiResult<CaptchaChallenge>>(c, { success: true, data: newCaptcha() }),
  )
  api.get('/sms/config', (c) => reply<ApiResult<SmsConfig>>(c, { success: true, data: SMS_SETTINGS }))
  api.post('/sms/send', form(sendCode))

  api.post('/user/login', form<LoginResult>(login))
  api.post('/user/login-sms', form<LoginResult>(loginWithSms))
  api.post('/user/register', form(register))
  api.post('/user/reset-password', form(resetPassword))

  api.post('/user/session/logout', (c) => {
    // Called for its check alone; the person it returns isn't needed.
    signedIn(c)
    closeSession(c.req.header('x-login-token'))
    return c.json({ success: true })
  })

  api.get('/user/profile/:id', (c) => {
    const id = c.req.param('id')
    // Comes before the lookup, so asking for someone else's id is refused whether or not that
    // person exists.
    mine(c, id)
    const person = people.get(id) ?? refuse(404, '用户不存在')
    return reply<ApiResult<UserProfile>>(c, { success: true, data: profile(person) })
  })
}
