/**
 * Judges a password by its length and by how many of four kinds of characters it holds: ASCII
 * capitals, small letters, digits and a fixed set of marks. The same count feeds the acceptance
 * check, which gives a message, and the strength, whose name looks up the meter's label, colour
 * and width.
 */
export const hasUpperCase = (text: string) => /[A-Z]/.test(text)
export const hasLowerCase = (text: string) => /[a-z]/.test(text)
export const hasNumber = (text: string) => /[0-9]/.test(text)
export const hasSpecialChar = (text: string) => /[!@#$%^&*()_+\-=[\]{}|;:,.<>?/~`]/.test(text)

const TESTS = { hasUpperCase, hasLowerCase, hasNumber, hasSpecialChar }

/** How many of the four kinds of characters a password holds. */
export const countPasswordCharTypes = (text: string) =>
  Object.values(TESTS).filter((test) => test(text)).length

const SHORTEST = 8
const LONGEST = 16
const KINDS = 3

/** Whether a new password is acceptable, and the text that says so or why not. */
export function validatePassword(password: string) {
  const typeCount = countPasswordCharTypes(password)
  // The first broken rule wins, so a short password hears about its length before its kinds.
  const complaint = !password
    ? '请输入密码'
    : password.length < SHORTEST
      ? '密码长度不能少于8位'
      : password.length > LONGEST
        ? '密码长度不能超过16位'
        : typeCount < KINDS
          ? `密码需包含大写字母、小写字母、数字、特殊字符中的至少3种（当前仅包含${typeCount}种）`
          : ''
  return {
    valid: !complaint,
    message: complaint || '密码强度符合要求',
    details: {
      length: password.length >= SHORTEST && password.length <= LONGEST,
      hasUpperCase: hasUpperCase(password),
      hasLowerCase: hasLowerCase(password),
      hasNumber: hasNumber(password),
      hasSpecialChar: hasSpecialChar(password),
      typeCount,
    },
  }
}

export type PasswordStrength = 'weak' | 'medium' | 'strong' | 'very-strong'

export function getPasswordStrength(password: string): PasswordStrength {
  // Too short counts as no kind at all, so "Aa1!aaa" is weak despite its four. The upper limit
  // plays no part here.
  const kinds = password.length < SHORTEST ? 0 : countPasswordCharTypes(password)
  // The number of kinds is the index: 0 and 1 are weak, 4 is very strong.
  return (['weak', 'weak', 'medium', 'strong', 'very-strong'] as const)[kinds] ?? 'weak'
}

const METER = new Map([
  ['weak', { label: '弱', color: '#ef4444', width: '25%' }],
  ['medium', { label: '中', color: '#f59e0b', width: '50%' }],
  ['strong', { label: '强', color: '#22c55e', width: '75%' }],
  ['very-strong', { label: '很强', color: '#10b981', width: '100%' }],
])

export const passwordStrengthLabel = (strength: string) => METER.get(strength)?.label ?? ''
export const passwordStrengthColor = (strength: string) => METER.get(strength)?.color ?? '#9ca3af'
export const passwordStrengthWidth = (strength: string) => METER.get(strength)?.width ?? '0%'
