/*
 * Checks namesDisease with longer and shorter names that count, and with fragments, bare
 * qualifiers, denials and an empty disease that don't.
 */
import { expect, test } from 'vitest'
import { namesDisease } from './diagnosis'

test.each([
  ['肺炎', '社区获得性肺炎', true],
  ['社区获得性肺炎伴胸腔积液', '社区获得性肺炎', true],
  [' 阑尾炎 ', '急性阑尾炎', true],
  ['炎', '急性阑尾炎', false],
  ['急性', '急性阑尾炎', false],
  ['阑尾', '急性阑尾炎', false],
  ['不是急性阑尾炎', '急性阑尾炎', false],
  ['溃疡', '十二指肠溃疡', false],
  ['胃炎', '急性阑尾炎', false],
  ['急性阑尾炎', '', false],
])('"%s" for %s', (diagnosis, disease, right) => {
  expect(namesDisease(diagnosis, disease)).toBe(right)
})
