/*
 * Mounts the voice button with a fake microphone and fake timers, clicks once to start and once to
 * stop, and checks the single event that comes out. The rows cover a short recording, recognised
 * text, an empty result and a failed request.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { fakeMicrophone } from '@/lib/fakeMicrophone'
import VoiceInputButton from './VoiceInputButton.vue'

const recognize = vi.hoisted(() => vi.fn())
vi.mock('@/api/speech', () => ({ speechAPI: { recognize } }))

beforeEach(() => {
  vi.useFakeTimers()
  fakeMicrophone()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it.each([
  [500, {}, 'error', '录音时间太短，请至少录制1秒'],
  [900, { success: true, text: '胸痛两小时' }, 'result', '胸痛两小时'],
  [900, { success: true, text: '' }, 'error', '语音识别未能识别到内容，请重试'],
  [900, null, 'error', '语音识别失败，请重试'],
])('after %i ms and the answer %o it tells %s %s', async (ms, answer, event, text) => {
  // A null answer becomes a rejection; the empty object in the first row is not null and stays an
  // answer.
  recognize.mockReset().mockImplementation(async () => answer ?? Promise.reject(new Error('offline')))
  const button = mount(VoiceInputButton)
  await button.get('button').trigger('click')
  await flushPromises()
  vi.advanceTimersByTime(ms)
  await button.get('button').trigger('click')
  await flushPromises()
  expect(button.emitted()).toMatchObject({ [event]: [[text]] })
  // The 500 ms row must end without a request, the 900 ms rows with exactly one.
  expect(recognize).toHaveBeenCalledTimes(ms < 800 ? 0 : 1)
  expect(button.get('button').attributes('disabled')).toBeUndefined()
})
