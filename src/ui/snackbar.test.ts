/*
 * Drives snackbars and toasts with a fake clock and looks for them in the real document by their
 * status role. Because the current notice is shared module state, the clock is run out after each
 * test, which also proves that no notice stays behind for the next one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showSnackbar } from './snackbar'
import { toast } from './toast'

/**
 * Extra milliseconds allowed for a notice to go after its time is up.
 */
const LEAVE = 200
const notices = () => [...document.querySelectorAll<HTMLElement>('[role="status"]')]

beforeEach(() => void vi.useFakeTimers())
afterEach(async () => {
  await vi.runAllTimersAsync()
  expect(notices()).toHaveLength(0)
  vi.useRealTimers()
})

test.each([
  ['a plain notice', () => showSnackbar('已保存'), 3000],
  ['one with an action', () => showSnackbar({ message: '已移出收藏', action: '撤销' }), 5000],
  ['one with its own time', () => showSnackbar({ message: '已保存', action: '撤销', duration: 800 }), 800],
  ['an information', () => toast.info('已复制'), 3000],
  ['a fault', () => toast.error('网络连接失败'), 4000],
  ['a toast with its own time', () => toast.success('已保存', 1500), 1500],
])('%s stays for its time', async (_, show, time) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  show()
  // For 3000 ms the notice must still be there at 2990 and be gone by 3240.
  await vi.advanceTimersByTimeAsync(time - 10)
  expect(notices()[0].textContent).not.toBe('')
  await vi.advanceTimersByTimeAsync(LEAVE + 50)
  expect(notices()).toHaveLength(0)
})

test('nothing to say shows nothing', () => {
  const warn = vi.spyOn(console, 'warn')
  // Even an empty message gives back a function, so a caller can call the result unchecked.
  showSnackbar('')()
  toast.error('')
  expect(notices()).toHaveLength(0)
  expect(warn).not.toHaveBeenCalled()
})

test('a newer notice replaces the current one, whose end leaves it alone', async () => {
  const removeFirst = showSnackbar('第一条')
  await vi.advanceTimersByTimeAsync(2900)
  showSnackbar('第二条')
  // At 3200 ms the first notice's 3000 have passed while the second is 300 old. Neither that end
  // nor the late removeFirst() may take the second away.
  await vi.advanceTimersByTimeAsync(300)
  removeFirst()
  expect(notices().map((notice) => notice.textContent)).toEqual(['第二条'])
})

test('the action runs once, however often it is tapped', async () => {
  const onAction = vi.fn()
  showSnackbar({ message: '已移出收藏', action: '撤销', onAction })
  await vi.advanceTimersByTimeAsync(0)
  const undo = document.querySelector('button')!
  undo.click()
  undo.click()
  expect(onAction).toHaveBeenCalledOnce()
})

test.each([
  ['above the tab bar', 64, '76px'],
  ['near the edge when the tab bar is hidden', 0, '24px'],
])('stands %s', async (_, height, distance) => {
  const bar = document.body.appendChild(document.createElement('nav'))
  bar.dataset.bottomTab = ''
  // The measured box is made up, its top at innerHeight - height. A bar of 64 puts the notice at
  // 64 + 12 = 76px; one of height 0 gives 24px, not 12.
  vi.spyOn(bar, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, innerHeight - height, 390, height))
  showSnackbar('已保存')
  await vi.advanceTimersByTimeAsync(0)
  expect(notices()[0].getAttribute('style')).toContain(distance)
  bar.remove()
})
