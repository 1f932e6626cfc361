/*
 * Checks the readable phone names: known iPhone codes are translated and unknown ones kept, while
 * Android names get the brand in front unless they contain it already. A brand without any model
 * gives an empty name.
 */
import { expect, it } from 'vitest'
import { formatDeviceModel, normalizeBrand } from './device'

it.each([
  ['ios', { model: 'iPhone17,5' }, 'iPhone 16e'],
  ['ios', { model: 'iPhone99,1' }, 'iPhone99,1'],
  ['android', { brand: 'HUAWEI', marketName: 'HUAWEI Mate 60', model: 'ALN-AL00' }, 'HUAWEI Mate 60'],
  ['android', { brand: 'xiaomi', marketName: '小米 14' }, '小米 14'],
  ['android', { brand: 'xiaomi', marketName: '14 Pro' }, '小米 14 Pro'],
  ['android', { manufacturer: 'honor', model: 'PGT-AN10' }, '荣耀 PGT-AN10'],
  ['android', { model: 'X1' }, 'X1'],
  ['android', { brand: 'oppo' }, ''],
])('%s %o is %s', (platform, info, name) => expect(formatDeviceModel(info, platform)).toBe(name))

it('keeps a brand that it has no name for', () => expect(normalizeBrand(' Fairphone ')).toBe('Fairphone'))
