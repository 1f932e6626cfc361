/*
 * Runs useGeneratedEmr in a setup with the API mocked, and holds the answers back so that the test
 * decides when each one arrives.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { inSetup } from '@/ui/testing'
import { useGeneratedEmr } from './useGeneratedEmr'

const generateMemberEmr = vi.hoisted(() => vi.fn())
vi.mock('@/api/consultation', () => ({ consultationAPI: { generateMemberEmr } }))
vi.mock('vue-router', () => ({ useRouter: () => ({ push: vi.fn() }) }))

it('makes the type that was chosen during a generation when that one ends, and each type once', async () => {
  // Each call leaves its resolver here: the first answers for type a, the second for b.
  const waiting: Array<() => void> = []
  generateMemberEmr.mockImplementation(
    ({ doc_type }: { doc_type: string }) =>
      new Promise((resolve) => waiting.push(() => resolve({ success: true, emr: { notes: doc_type } }))),
  )
  const { result: emr } = inSetup(() => useGeneratedEmr('c1'))
  emr.choose('a')
  // a is still being made, so this choice starts no call yet.
  emr.choose('b')
  expect(generateMemberEmr).toHaveBeenCalledTimes(1)
  waiting[0]?.()
  await flushPromises()
  expect([emr.making, emr.made.a]).toEqual(['b', { notes: 'a' }])
  waiting[1]?.()
  await flushPromises()
  // a has its document already, so choosing it again leaves the count at 2.
  emr.choose('a')
  expect([emr.making, generateMemberEmr.mock.calls.length]).toEqual(['', 2])

  // When making a anew fails, the server's detail becomes the error and the earlier document
  // stays.
  generateMemberEmr.mockRejectedValueOnce({ response: { data: { detail: '对话还没有结束' } } })
  await emr.generate(true)
  expect([emr.error, emr.made.a]).toEqual(['对话还没有结束', { notes: 'a' }])
})
