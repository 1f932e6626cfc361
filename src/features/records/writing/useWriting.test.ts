/*
 * Tests useWriting with its real drafts and document code, while the API modules are mocked.
 * Requests for document types stay open until a test answers them, which lets answers arrive late
 * or out of order. One test follows the suggested type, the other the stored texts and writing
 * time.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { inSetup } from '@/ui/testing'
import { useWriting } from './useWriting'

/**
 * Vitest lifts vi.mock above the imports, so the mock its factory uses must be hoisted too.
 */
const getDocTypes = vi.hoisted(() => vi.fn())
vi.mock('@/api/medical', () => ({ medicalAPI: { getDocTypes } }))
vi.mock('@/api/consultation', () => ({
  consultationAPI: { coach: async () => ({ success: true }), getScenarios: async () => ({ success: true }) },
}))

const type = (doc_type: string) => ({
  doc_type,
  name: doc_type,
  record_class: 'single_doc',
  fields: [{ key: 'notes', label: '备注' }],
})
/**
 * Holds one resolver per encounter id, or under "all" for the call without an id. Calling it
 * answers that request and lets the followers run.
 */
const answers: Record<string, (codes: string[]) => Promise<unknown>> = {}
beforeEach(() => {
  localStorage.clear()
  getDocTypes.mockImplementation(
    (id = 'all') =>
      new Promise((resolve) => {
        answers[id] = (codes) => {
          // The non-empty scenario makes useWriting prefer this offer to the full list.
          resolve({
            success: true,
            scenario: id === 'all' ? '' : 'x',
            doc_types: codes.map(type),
            groups: [],
          })
          return flushPromises()
        }
      }),
  )
})
const open = () => inSetup(useWriting).result
const encounter = (id: string) => ({ id, status: 'ended' })

it('suggests a type only for the encounter on screen, and only while nothing was chosen', async () => {
  const writing = open()
  await answers.all?.(['a', 'b', 'training_chief_complaint'])
  writing.begin(encounter('1'))
  writing.begin(encounter('2'))
  // Encounter 2 is already on screen, so this late answer must not bring a suggestion.
  await answers['1']?.(['a'])
  expect(writing.type).toBeUndefined()
  // The expected type stands second, which shows that the default wins over the first entry.
  await answers['2']?.(['b', 'training_chief_complaint'])
  expect(writing.type?.doc_type).toBe('training_chief_complaint')

  // the encounter's own offer comes after the trainee has chosen and gone on
  writing.begin(encounter('3'))
  writing.choose('a')
  writing.write()
  // The offer lacks "a", so the type is still found through the full list.
  await answers['3']?.(['b'])
  expect([writing.step, writing.type?.doc_type]).toEqual([3, 'a'])

  // for a second document nothing is suggested
  writing.done(true)
  await flushPromises()
  expect([writing.step, writing.type]).toEqual([2, undefined])
})

it('keeps texts and time for each encounter and type until they are handed in', async () => {
  // Only Date is faked, because elapsed() reads Date.now() while flushPromises needs real timers.
  vi.useFakeTimers({ toFake: ['Date'] })
  const writing = open()
  await answers.all?.(['a'])
  const write = async (id: string) => {
    writing.begin(encounter(id))
    writing.choose('a')
    writing.write()
    await flushPromises()
  }
  await write('1')
  writing.document.texts = { notes: '发热' }
  vi.advanceTimersByTime(90_000)
  await write('2')
  expect(writing.document.texts).toEqual({ notes: '' })
  // These ten minutes pass with encounter 2 open, so encounter 1 still reports 90 seconds below.
  vi.advanceTimersByTime(600_000)
  await write('1')
  expect(writing.document.texts).toEqual({ notes: '发热' })
  expect(writing.document.seconds()).toBe(90)
  // Handing in deletes the draft, so reopening starts with empty texts.
  writing.done(false)
  await write('1')
  expect(writing.document.texts).toEqual({ notes: '' })
  vi.useRealTimers()
})
