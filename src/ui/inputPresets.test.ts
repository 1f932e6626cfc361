/*
 * Feeds single elements written as HTML to detectInputPreset and checks which kind comes back,
 * null standing for a field that gets no preset.
 */
import { expect, it } from 'vitest'
import { detectInputPreset } from './inputPresets'

// Some rows set two clues against each other: type tel beats a 验证码 placeholder, and "telescope"
// stays text because tel has to be a whole word.
it.each([
  ['<textarea></textarea>', 'textarea'],
  ['<select></select>', null],
  ['<input type="checkbox">', null],
  ['<input type="PASSWORD">', 'password'],
  ['<input type="password" autocomplete="new-password">', 'newPassword'],
  ['<input type="tel" placeholder="验证码">', 'phone'],
  ['<input autocomplete="one-time-code" name="phone">', 'code'],
  ['<input placeholder="请输入手机验证码">', 'code'],
  ['<input name="mobile">', 'phone'],
  ['<input name="telescope">', 'text'],
  ['<input id="idCard">', 'idcard'],
  ['<input placeholder="提现金额">', 'decimal'],
  ['<input placeholder="搜索病种">', 'search'],
  ['<input>', 'text'],
])('gives %s the keyboard "%s"', (html, preset) => {
  document.body.innerHTML = html
  expect(detectInputPreset(document.body.firstElementChild)).toBe(preset)
})
