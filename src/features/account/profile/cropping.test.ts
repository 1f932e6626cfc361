/*
 * Checks the arithmetic of the first framing, the slider and the size limit with plain numbers,
 * without a canvas.
 */
import { expect, it, vi } from 'vitest'
import { firstFraming, fit, zoomRange } from './cropping'

it('shows the middle at first, and the slider finds that framing again', () => {
  // 200 / 1000 * 1.2 is 0.24, so the picture is 240 wide and (280 - 240) / 2 leaves 20 on each
  // side.
  expect(firstFraming(1000, 1000)).toEqual({ zoom: 0.24, x: 20, y: 20 })
  expect(firstFraming(100, 150)).toMatchObject({ x: 20, y: -40 })
  const photo = firstFraming(4000, 3000)
  expect(zoomRange(photo)).toMatchObject({ min: photo.zoom, max: 3 })
  expect(zoomRange(photo).step).toBeLessThan(photo.zoom / 4)
  expect(zoomRange(firstFraming(100, 100))).toEqual({ min: 0.5, max: 3, step: 0.1 })
  expect(zoomRange(firstFraming(40, 40)).max).toBe(6)
})

it('encodes more coarsely until the picture fits, and smaller when it never does', () => {
  const encode = vi.fn((side: number, quality: number) => 'x'.repeat(side * quality * 100))
  // The limit is 11,000 * 1.37 = 15,070 characters; 18,000 and 16,000 are too long, and the third
  // try of 14,000 fits.
  expect(fit(encode, 200, 11_000)).toHaveLength(14_000)
  expect(encode).toHaveBeenCalledTimes(3)
  encode.mockClear()
  fit(encode, 200, 10)
  expect(encode.mock.calls.map(([side, quality]) => [side, Math.round(quality * 10)])).toEqual([
    ...[9, 8, 7, 6, 5, 4, 3, 2].map((quality) => [200, quality]),
    [140, 8],
  ])
})
