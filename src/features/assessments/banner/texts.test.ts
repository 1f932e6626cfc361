/*
 * Pins the wording and the thresholds of the banner's texts against a fixed moment.
 */
import { expect, it } from 'vitest'
import { countdownText, progressOf, timeLabel, urgencyOf } from './texts'

// Now is 23:30 on the last day of the year, so midnight half an hour later already reads 明天.
it.each([
  ['2026-12-31T08:05:00', '今天 08:05'],
  ['2027-01-01T00:00:00', '明天 00:00'],
  ['2027-01-02T09:30:00', '1/2 09:30'],
  ['2026-12-30T23:59:00', '12/30 23:59'],
  [null, '-'],
])('labels %s', (time, label) => {
  expect(timeLabel(time, new Date('2026-12-31T23:30:00').getTime())).toBe(label)
})

// 300 is the highest count that still warns; 'ending_soon' is urgent at any count.
it.each([
  [3900, '1h5m', 'normal'],
  [303, '5m3s', 'normal'],
  [300, '5m0s', 'warning'],
  [42, '42s', 'urgent'],
])('counts %i seconds down', (seconds, text, urgency) => {
  expect(countdownText(seconds)).toBe(text)
  expect(urgencyOf('upcoming', seconds)).toBe(urgency)
  expect(urgencyOf('ending_soon', seconds)).toBe('urgent')
})

it('measures a span, also an empty or unknown one', () => {
  expect([
    progressOf(0, 200, 50),
    progressOf(0, 200, 500),
    progressOf(200, 100, 0),
    progressOf(NaN, 9, 1),
  ]).toEqual([25, 100, 100, 100])
})
