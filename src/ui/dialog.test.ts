/*
 * Checks dialogs that are opened by a call and answer through a promise: that they wait for one
 * another, that equal alerts merge, and what each way of closing answers. Every step is followed
 * by `settled`, which moves the fake clock far enough for one dialog to go and the next to show.
 * After each test the body has to be empty, so a dialog left open fails the test that opened it.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { alertDialog, confirmDialog, promptDialog } from './dialog'

const LEAVE = 160

const dialogs = () => [...document.querySelectorAll<HTMLElement>('[role="dialog"]')]
const button = (label: string) =>
  [...document.querySelectorAll('button')].find((one) => one.textContent?.trim() === label)!

const settled = () => vi.advanceTimersByTimeAsync(LEAVE + 50)
async function tap(label: string) {
  button(label).click()
  await settled()
}
async function pressEscape() {
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  await settled()
}

beforeEach(() => void vi.useFakeTimers())
// The real timers come back last, because `settled` moves the fake ones.
afterEach(async () => {
  await settled()
  expect(document.body.children).toHaveLength(0)
  vi.useRealTimers()
})

test('dialogs asked for together show one by one, each with its own answer', async () => {
  // All three are asked for in the same turn, before any is shown; the loop then finds just one at
  // a time, in the order of asking.
  const answers = Promise.all([confirmDialog('一'), confirmDialog('二'), confirmDialog('三')])
  for (const [body, label] of [
    ['一', '确定'],
    ['二', '取消'],
    ['三', '确定'],
  ]) {
    await settled()
    expect(dialogs().map((dialog) => dialog.querySelector('p')?.textContent)).toEqual([body])
    await tap(label)
  }
  expect(await answers).toEqual([true, false, true])
})

test('the same alert shows once while it is open, and again later', async () => {
  const expired = { title: '登录已失效', body: '请重新登录', confirmText: '重新登录' }
  const answers = Promise.all([alertDialog(expired), alertDialog(expired)])
  await settled()
  // One tap answers both callers, and no second copy waits behind the first.
  await tap('重新登录')
  expect(await answers).toEqual([true, true])
  expect(dialogs()).toHaveLength(0)

  const again = alertDialog(expired)
  await settled()
  // An alert has nothing to refuse, so Escape gives true just as its button does.
  await pressEscape()
  expect(await again).toBe(true)
})

test('a tap outside leaves a danger dialog open, Escape cancels it', async () => {
  const answer = confirmDialog({ title: '删除这份病历？', danger: true })
  await settled()
  // The parent of the dialog is the layer around it, so this is a tap outside.
  dialogs()[0].parentElement!.click()
  await settled()
  expect(dialogs()).toHaveLength(1)
  await pressEscape()
  expect(await answer).toBe(false)
})

test('the tip row answers "tip"', async () => {
  const answer = confirmDialog({ title: '次数已用完', tip: '开通会员' })
  await settled()
  // The row's text ends with an arrow sign, which has to be part of the label searched for.
  await tap('开通会员›')
  expect(await answer).toBe('tip')
})

describe('a prompt', () => {
  async function ask(typed: string, enter: KeyboardEventInit = {}) {
    const answer = promptDialog({ title: '修改床号', defaultValue: '12 床' })
    await settled()
    const input = document.querySelector('input')!
    expect([input.value, document.activeElement]).toEqual(['12 床', input])
    input.value = typed
    // Setting `value` in code fires no event, so the dialog would not learn of the typed text
    // without this one.
    input.dispatchEvent(new Event('input'))
    await nextTick()
    input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ...enter }))
    await settled()
    return answer
  }

  test('gives the text without surrounding blanks', async () => {
    expect(await ask('  7 床 ')).toBe('7 床')
  })

  // The Enter that ends a composition picks a word in the input method and must not send the
  // half-typed text.
  test.each([
    ['only blanks', '   ', {}],
    ['Enter that ends a composition', 'chuang', { isComposing: true }],
  ])('stays open with %s, and cancelling gives null', async (_, typed, enter) => {
    const answer = ask(typed, enter)
    // `ask` is still under way and waits twice itself, before typing and after Enter, so the test
    // gives it two rounds before looking.
    await settled()
    await settled()
    expect(dialogs()).toHaveLength(1)
    await tap('取消')
    expect(await answer).toBe(null)
  })
})

test('a dialog that fails to show rejects its own caller and holds up no other', async () => {
  // Just the first attempt to attach fails; the second dialog is attached as usual.
  vi.spyOn(document.body, 'appendChild').mockImplementationOnce(() => {
    throw new Error('no host')
  })
  // The expectation is attached at once, so that the rejection finds a handler when it comes
  // during `settled`.
  const broken = expect(confirmDialog('一')).rejects.toThrow('no host')
  const next = confirmDialog('二')
  await settled()
  await broken
  await tap('确定')
  expect(await next).toBe(true)
})
