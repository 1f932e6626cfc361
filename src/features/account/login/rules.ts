import { watch } from 'vue'

const INVISIBLE = /[\u00A0\u200B\uFEFF\u3000]/g

/** What keyboards and clipboards slip into a text, and the blanks around it, are no part of an answer. */
export const stripInvisibleChars = (value: unknown) =>
  String(value ?? '')
    .replace(INVISIBLE, '')
    .trim()

/** Cleans the named fields in place. */
export function cleanFields<Form extends object>(form: Form, names: Array<keyof Form>) {
  for (const name of names) form[name] = stripInvisibleChars(form[name]) as Form[typeof name]
}

export const isPhone = (text: string) => /^1[3-9]\d{9}$/.test(text)
/** The mobile number in a copied text, however it is written there. */
export function phoneIn(text: string) {
  const digits = text.replace(/\D/g, '').replace(/^(00)?86(?=1)/, '')
  return isPhone(digits) ? digits : null
}
export const isUsername = (text: string) => /^[a-zA-Z][a-zA-Z0-9]{3,19}$/.test(text)

export const USERNAME_RULE = '需以字母开头，仅可包含字母和数字，长度 4-20 位'

/** Texts that several forms show. */
export const WRONG = {
  phone: '请输入有效的11位手机号',
  captcha: '请输入4位图形验证码',
  agreement: '请先阅读并同意隐私政策和服务条款',
  confirmation: '两次输入的密码不一致',
}

export function captchaError({ image, code, loading }: { image: string; code: string; loading: boolean }) {
  if (!image && !loading) return '请先点击获取图形验证码'
  return (!image || code.length !== 4) && WRONG.captcha
}

export type Errors<Field extends string> = Partial<Record<Field, string>>

/** Replaces the shown errors by these; true when there is none. */
export function showErrors<Field extends string>(shown: Errors<Field>, found: Record<Field, string | false>) {
  let valid = true
  for (const [field, text] of Object.entries(found) as Array<[Field, string | false]>) {
    shown[field] = text || ''
    valid &&= !text
  }
  return valid
}

/** Whoever changes what an error was said of has taken note of it. */
export function forgetWhenChanged<Field extends string>(
  errors: Errors<Field>,
  values: Record<Field, () => unknown>,
) {
  // at once: a form cleans its fields just before it writes new errors
  for (const [field, value] of Object.entries(values) as Array<[Field, () => unknown]>)
    watch(value, () => (errors[field] = ''), { flush: 'sync' })
}
