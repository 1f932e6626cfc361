/*
 * Checks that limited gives calls up on time and cancels their requests. The adapter below records
 * each request and never answers, so only a timer or the page's signal can end a call. The tests
 * then compare the message with the recorded signal.
 */
import type { InternalAxiosRequestConfig } from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import { limited } from '@/lib/limited'
import { request } from '@/net/http'
import { diseaseAPI } from './disease'
import { patientWorkspaceAPI } from './patientWorkspace'
import { speechAPI } from './speech'

vi.stubGlobal('fetch', async () => Response.json({ enabled: false }))

/** A backend that takes every call and never answers. */
const calls: InternalAxiosRequestConfig[] = []
request.defaults.adapter = (config) => {
  calls.push(config)
  return new Promise(() => {})
}

/**
 * The returned object is filled in later: text stays undefined while the call is pending. The
 * catch also prevents an unhandled rejection.
 */
const outcome = (answer: Promise<unknown>) => {
  const seen = { text: undefined as string | undefined }
  answer.catch(({ friendlyMessage }) => (seen.text = friendlyMessage))
  return seen
}

beforeEach(() => {
  calls.length = 0
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Vitest runs a function returned from beforeEach as the clean-up after each test.
  return () => vi.useRealTimers()
})

const slow = '网络较慢，请求超时，请稍后重试'
const sound = new Blob(['ah'], { type: 'audio/webm' })

it.each<[string, () => Promise<unknown>, number]>([
  ['an ordinary call', () => diseaseAPI.getDepartments(), 30],
  ['a call with a longer limit of its own', () => patientWorkspaceAPI.generateDiagnosisHint(1), 120],
  ['a call with more patience inside', () => limited(() => diseaseAPI.getDepartments(), 60), 60],
  ['a call that first reads a recording', () => speechAPI.recognize(sound), 45],
])('%s is given up in time and cancelled', async (_, call, seconds) => {
  const seen = outcome(limited(call))
  // The clock may move only once the request is out; the speech call reads its recording first.
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  // With 30 seconds, nothing may have happened at 29,000 ms; the last 1,000 ms must end the call.
  vi.advanceTimersByTime(seconds * 1000 - 1000)
  await Promise.resolve()
  expect([seen.text, calls[0]!.signal?.aborted]).toEqual([undefined, false])
  vi.advanceTimersByTime(1000)
  await vi.waitFor(() => expect(seen.text).toBe(slow))
  expect(calls[0]!.signal?.aborted).toBe(true)
})

it('cancels the call when its page ends, and leaves other calls alone', async () => {
  const page = new AbortController()
  const inner = () => limited(() => diseaseAPI.getDepartments())
  // The signal is given to the outer limited alone and must reach the request through the inner
  // one.
  const seen = outcome(limited(inner, 30, page.signal))
  void diseaseAPI.getDepartments()
  await vi.waitFor(() => expect(calls).toHaveLength(2))
  page.abort()
  await vi.waitFor(() => expect(seen.text).toBe(''))
  // The second call ran outside limited, so it has no signal and gives undefined, not false.
  expect(calls.map(({ signal }) => signal?.aborted)).toEqual([true, undefined])
})
