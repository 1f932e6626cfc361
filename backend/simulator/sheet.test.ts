/*
 * Tests how a sheet finds the answer to what was said, first on a small one written out here,
 * where wording and context are controlled. Then wordings sampled from the sheets of all cases are
 * looked up again, and a small share may miss.
 */
import { describe, expect, test } from 'vitest'
import { cases } from '../seed/cases'
import { hash } from './dice'
import { entriesIn, Sheet, sheetOf } from './sheet'

const SMALL = `= 一个人
[烟酒]
抽烟吗 / 烟抽得多不多 = 退休就戒了。
  那时候一天抽多少 / 抽几根 = 一天一包。
喝酒吗 / 平时喝点酒不 = 不怎么喝酒。
  一次喝多少 / 几两 = 过年二两。
[女]
怀孕了吗 = 没怀孕。
[大夫的话]
把烟戒了吧 / 不能再抽烟了 = 早就戒了。`

describe('a sheet', () => {
  const sheet = new Sheet(entriesIn(SMALL))

  test('answers other words by their meaning, and a remark unlike a question', () => {
    expect(sheet.find('平时有没有抽烟的习惯')?.entry.says).toBe('退休就戒了。')
    expect(sheet.find('以后烟可别抽了', { asks: false })?.entry.says).toBe('早就戒了。')
  })

  // Indented entries aren't among the sheet's own entries; they become candidates only through the
  // entry answered before, which is why each lookup passes it as last.
  test('goes on with what was answered last', () => {
    const last = (text: string) => ({ last: sheet.find(text)!.entry, anew: true })
    expect(sheet.find('一天多少', last('抽烟吗'))?.entry.says).toBe('一天一包。')
    expect(sheet.find('一次多少', last('喝酒吗'))?.entry.says).toBe('过年二两。')
  })
})

/** Doublets may answer for each other, but hardly ever may another question. */
test('nearly every wording of every sheet finds its own answer', () => {
  const missed: string[] = []
  let tried = 0
  for (const file of cases) {
    const { gender } = file.people[0]!
    const sheet = sheetOf(file, { gender })
    for (const entry of sheet.entries)
      for (const text of entry.asks) {
        // Topic entries carry no answer text to compare. Of the rest, only wordings whose hash is
        // a multiple of 150 are tried.
        if (entry.topic || hash(text) % 150) continue
        tried++
        const found = entry.whole
          ? sheet.message(text, () => true)?.entry
          : sheet.find(text, { asks: !entry.remark })?.entry
        // Another entry with the same answer counts as a hit; finding nothing is a miss.
        if (found !== entry && found?.says !== entry.says) missed.push(`${file.id} ${text}`)
      }
  }
  // The limit is strict: 10 missed of 200 already fails. So does an empty sample, since 0 / 0 is
  // NaN.
  expect(missed.length / tried, missed.join('\n')).toBeLessThan(0.05)
})
