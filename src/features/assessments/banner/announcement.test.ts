/*
 * Plays notifications into the announcement banner and checks what it shows, on a fake clock and
 * with a mocked summary request. The banner's memory of dismissed and submitted assessments is in
 * localStorage, which a new instance shares with the one before, so starting twice in a test
 * stands for a restart.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { hearNotification } from './hearNotification'
import { useAnnouncement } from './useAnnouncement'

/**
 * vi.mock is lifted above the imports, so the mock it refers to has to be hoisted as well.
 */
const getSummary = vi.hoisted(() => vi.fn())
vi.mock('@/api/assessment', () => ({ assessmentAPI: { getSummary } }))

const MINUTE = 60_000
const soon = (minutes: number) => new Date(Date.now() + minutes * MINUTE).toISOString()

/**
 * The scope gives the composable's effects an owner without mounting a component.
 */
const start = () => effectScope().run(useAnnouncement)!

/**
 * By default the assessment starts in ten minutes and ends in thirty. Extras override that;
 * without an assessment_name the name is taken from the title, as in "考核 a1".
 */
function hear(
  announcement: ReturnType<typeof start>,
  type: string,
  assessment_id: string,
  extras: object = {},
) {
  return hearNotification(
    {
      id: 'n1',
      title: `新考核通知: 考核 ${assessment_id}`,
      content: '',
      is_read: false,
      notification_type: type,
      created_at: soon(-1),
      extras: { assessment_id, start_time: soon(10), end_time: soon(30), ...extras },
    },
    announcement,
  )
}
const shown = ({ visible, mode, currentAssessment }: ReturnType<typeof start>) =>
  visible.value && `${mode.value} ${currentAssessment.value?.assessment_name}`

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  // An empty summary adds nothing, so the banner has only the notification to go by.
  getSummary.mockReset().mockResolvedValue({})
  return () => vi.useRealTimers()
})

it('stays closed after a restart, until the assessment is about to end', async () => {
  const first = start()
  await hear(first, 'assessment_scheduled', 'a1')
  expect(shown(first)).toBe('upcoming 考核 a1')
  first.dismissBanner()

  const second = start()
  await hear(second, 'assessment_scheduled', 'a1')
  expect(shown(second)).toBe(false)
  // The dismissal from the first instance still holds, but an assessment about to end breaks
  // through it.
  await hear(second, 'assessment_ending_soon', 'a1', { assessment_name: '出科考核' })
  expect(shown(second)).toBe('ending_soon 出科考核')
  // The end lies thirty minutes ahead, so after 31 the banner must close with no further
  // notification.
  vi.advanceTimersByTime(31 * MINUTE)
  expect(shown(second)).toBe(false)
})

it('never turns back into an upcoming one', async () => {
  const announcement = start()
  await hear(announcement, 'assessment_ending_soon', 'a1')
  // An older kind of notice for the same assessment must not weaken the banner, whereas one for a
  // different assessment replaces it.
  await hear(announcement, 'assessment_scheduled', 'a1')
  expect(shown(announcement)).toMatch('ending_soon')
  await hear(announcement, 'assessment_scheduled', 'a2')
  expect(shown(announcement)).toBe('upcoming 考核 a2')
})

it('never announces what was just submitted on this device', async () => {
  const announcement = start()
  // Written after the start, so the list has to be noticed when the notification is heard and not
  // only at setup.
  localStorage.setItem('submittedAssessmentIds', '["a1"]')
  await hear(announcement, 'assessment_ending_soon', 'a1')
  expect(shown(announcement)).toBe(false)
})

it('follows changes, a cancellation and a refusal', async () => {
  const announcement = start()
  await hear(announcement, 'assessment_scheduled', 'a1')
  // This update is about an assessment that isn't on show, so it must leave the banner as it is.
  await hear(announcement, 'assessment_updated', 'a2', { assessment_name: '另一场' })
  await hear(announcement, 'assessment_updated', 'a1', { assessment_name: '改了名' })
  expect(shown(announcement)).toBe('upcoming 改了名')
  await hear(announcement, 'assessment_cancelled', 'a1')
  expect(shown(announcement)).toBe(false)

  // A 404 counts like a cancellation: a3 isn't shown and is stored as dismissed beside a1.
  getSummary.mockRejectedValue({ response: { status: 404 } })
  await hear(announcement, 'assessment_scheduled', 'a3')
  expect(JSON.parse(localStorage.getItem('dismissedAssessments')!)).toEqual(['a1', 'a3'])
})

// Neither failure says that the assessment is gone, so the banner falls back on the notification
// and nothing is marked as dismissed.
it.each([
  ['without the network', { message: 'Network Error' }],
  ['after the login has ended', { response: { status: 403, data: { detail: { code: 'FORCE_LOGOUT' } } } }],
])('shows what the notification says %s', async (_, failure) => {
  getSummary.mockRejectedValue(failure)
  const announcement = start()
  await hear(announcement, 'assessment_scheduled', 'a1')
  expect(shown(announcement)).toBe('upcoming 考核 a1')
  expect(localStorage.getItem('dismissedAssessments')).toBeNull()
})
