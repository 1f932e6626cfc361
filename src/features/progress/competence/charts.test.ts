/*
 * Pins the radar's geometry in numbers: with the middle at 130 and a radius of 94, the top vertex
 * lies at y = 130 - 94 = 36.
 */
import { expect, test } from 'vitest'
import { radarAnchor, radarPoint, radarShape } from './charts'

test('five full scores make a pentagon that stands on its side, its first vertex at the top', () => {
  expect(radarPoint(0, 5, 1)).toEqual({ x: 130, y: 36 })
  expect(radarShape([1, 1, 1, 1, 1]).split(' ')[0]).toBe('130.0,36.0')
  expect([0, 1, 2, 3, 4].map((axis) => radarAnchor(radarPoint(axis, 5, 1).x))).toEqual([
    'middle',
    'start',
    'start',
    'end',
    'end',
  ])
})
