/*
 * Runs whole lines through hear and flattens the clauses into one string, so a missing, extra or
 * reordered clause fails too.
 */
import { expect, test } from 'vitest'
import { hear } from './hear'

const heard = (line: string) =>
  hear(line)
    .map(({ act, meaning, side, claim }) => {
      const asked = side ? `${meaning}.${side}` : meaning
      // An undefined claim adds no sign, while false adds a minus: "您没有发烧吧？" gives "fever-".
      return act === 'ask' ? asked + (claim === undefined ? '' : claim ? '+' : '-') : `!${meaning}`
    })
    .join(' ')

// No context is passed, so a question that names no topic falls back to "it".
test.each([
  ['什么时候开始的？', 'it.onset'],
  ['发烧多久了？最高烧到多少度？', 'fever.onset fever.severity'],
  ['有没有咳嗽、咳痰？痰是什么颜色的？', 'cough sputum sputum.colour'],
  ['咳嗽的时候胸口疼吗？', 'chestPain.breathing'],
  ['有没有吃止疼的药？', 'medication'],
  ['开过刀没？哪一年的？', 'surgery surgery.onset'],
  ['会不会觉得活着挺累的？', 'selfHarm'],
  ['您没有发烧吧？', 'fever-'],
  ['家里有没有人得过高血压？', 'family'],
  ['饭先别吃了，水也别喝', '!advise.fast !advise.fast'],
  ['要不要给您倒杯水？', '!offer.water'],
])('hears "%s"', (line, meanings) => {
  expect(heard(line)).toBe(meanings)
})
