/*
 * Runs each password through both the acceptance check and the strength meter, which judge
 * separately: 17 characters are refused yet "very-strong".
 */
import { expect, it } from 'vitest'
import { getPasswordStrength, validatePassword } from './password'

/**
 * The refusal names the number of kinds found, so the rows pin the count too.
 */
const few = (kinds: number) =>
  `密码需包含大写字母、小写字母、数字、特殊字符中的至少3种（当前仅包含${kinds}种）`

it.each([
  ['', '请输入密码', 'weak'],
  ['Aa1!aaa', '密码长度不能少于8位', 'weak'],
  ['Aa1!aaaaaaaaaaaaa', '密码长度不能超过16位', 'very-strong'],
  ['Aa1!aaaaaaaaaaaa', '密码强度符合要求', 'very-strong'],
  ['abcdefgh', few(1), 'weak'],
  ['AbcdefghAbcd', few(2), 'medium'],
  ['Abcdefg1', '密码强度符合要求', 'strong'],
  // neither blanks, quotes, backslashes nor Chinese count as a kind
  ['ab12 "\'\\密码', few(2), 'medium'],
  // each of these does
  ...[...'!@#$%^&*()_+-=[]{}|;:,.<>?/~`'].map((mark) => [`abcdefg1${mark}`, '密码强度符合要求', 'strong']),
])('%j', (password, message, strength) => {
  // Validity is derived from the message, so the two can't drift apart.
  expect(validatePassword(password)).toMatchObject({ message, valid: message === '密码强度符合要求' })
  expect(getPasswordStrength(password)).toBe(strength)
})
