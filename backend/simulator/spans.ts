/**
 * Turns the first span of time in a text into hours: a pattern finds number and unit, `amount`
 * reads the number, and the unit's hours multiply it. A digit's place in this string is its value.
 */
const DIGITS = '零一二三四五六七八九十'
const HOURS: Record<string, number> = {
  小时: 1,
  钟头: 1,
  天: 24,
  日: 24,
  周: 168,
  星期: 168,
  礼拜: 168,
  月: 720,
  年: 8760,
}

function amount(text: string) {
  if (/^\d/.test(text)) return Number(text)
  if (text === '半') return 0.5
  if (text === '两') return 2
  if (text === '几') return 3
  const [tens, ones] = text.split('十')
  if (ones === undefined) return DIGITS.indexOf(text)
  // "十" is 10, "十五" 15 and "三十" 30: missing tens count as one, missing ones as zero.
  return (tens ? DIGITS.indexOf(tens) : 1) * 10 + (ones ? DIGITS.indexOf(ones) : 0)
}

/** The first span of time in a text ("疼了三天", "2 小时"), in hours; null without one. */
export function elapsed(text: string) {
  const found =
    /(\d+(?:\.\d+)?|[一二三四五六七八九十]+|[两半几])\s*(?:多)?(?:个)?(?:多)?(小时|钟头|天|日|周|星期|礼拜|月|年)/.exec(
      text,
    )
  return found ? amount(found[1] ?? '') * (HOURS[found[2] ?? ''] ?? 0) : null
}
