/*
 * Fixes how exam options and answers of many shapes are brought to letters and texts. Options may
 * be strings or records, and answers may be letters, option texts or lists of either; the later
 * cases build on normalised options. The rows with medical terms matter most, as "B超" or "E. coli"
 * only look like lettered options.
 */
import { describe, expect, it } from 'vitest'
import {
  blankMatches,
  hasAnswer,
  normalizeOptions,
  optionLetters,
  parseAnswerLetters,
  stemPieces,
} from './questionAnswers'

const answersOf = (options: string[]) => normalizeOptions({ options }).map(({ answer }) => answer)
const textsOf = (options: string[]) => normalizeOptions({ options }).map(({ text }) => text)

describe('options', () => {
  // In these rows a leading letter counts where it fits the option's position: "E. coli" comes
  // first and stays whole, while "C 肽" comes third and is answered by C, yet keeps its full text.
  it.each([
    { options: ['A. 甲', 'b、乙', 'C：丙'], answers: ['A', 'B', 'C'], texts: ['甲', '乙', '丙'] },
    { options: ['A 甲', 'B 乙'], answers: ['A', 'B'], texts: ['甲', '乙'] },
    { options: ['B超', 'CT', 'MRI'], answers: ['B超', 'CT', 'MRI'], texts: ['B超', 'CT', 'MRI'] },
    { options: ['E. coli', 'B. 脆弱拟杆菌'], answers: ['E. coli', 'B'], texts: ['E. coli', '脆弱拟杆菌'] },
    {
      options: ['胰岛素', '胰高血糖素', 'C 肽'],
      answers: ['胰岛素', '胰高血糖素', 'C'],
      texts: ['胰岛素', '胰高血糖素', 'C 肽'],
    },
    { options: ['A. 甲', '以上都是'], answers: ['A', '以上都是'], texts: ['甲', '以上都是'] },
  ])('$options are answered by $answers', ({ options, answers, texts }) => {
    expect(answersOf(options)).toEqual(answers)
    expect(textsOf(options)).toEqual(texts)
  })

  it('reads records, and knows the two of a true or false question', () => {
    // A record without a key takes the letter of its position, so the second is B although the
    // first claims B too.
    const rows = normalizeOptions({ options: [{ key: 'B', text: '甲' }, { content: '乙' }, {}] })
    expect(rows.map(({ letter, text }) => letter + text)).toEqual(['B甲', 'B乙', 'C'])
    expect(normalizeOptions({ question_type: 'true_false' }).map(({ text }) => text)).toEqual([
      '正确',
      '错误',
    ])
    expect(normalizeOptions({ type: 'true_false', options: [] })).toHaveLength(2)
    expect(normalizeOptions({ question_type: 'single' })).toEqual([])
  })
})

it.each([
  ['A,C', 'AC'],
  ['A、C', 'AC'],
  ['ac', 'AC'],
  [['A. 甲', 'c'], 'AC'],
  ['A.B', 'A'],
  [null, ''],
])('%j holds the letters %s', (value, letters) => {
  expect(parseAnswerLetters(value).join('')).toBe(letters)
})

it.each([
  [['B超'], ['B超', 'CT', 'MRI'], 'A'],
  [['CT'], ['B超', 'CT', 'MRI'], 'B'],
  ['CT', ['B超', 'CT', 'MRI'], 'B'],
  ['C', ['B超', 'CT', 'MRI'], 'C'],
  [['以上都是'], ['A. 甲', '以上都是'], 'B'],
  ['乙', ['A. 甲', 'B. 乙'], 'B'],
  ['BA', ['A. 甲', 'B. 乙'], 'AB'],
  [['A', ''], ['A. 甲', 'B. 乙'], 'A'],
])('%j names among %j the options %s', (value, options, letters) => {
  // Sorted, so the order in which letters are found doesn't matter. "CT" names the second option
  // by its text, "C" the third by its letter.
  expect([...optionLetters(value, normalizeOptions({ options }))].toSorted().join('')).toBe(letters)
})

it('reads blanks and tells what holds an answer', () => {
  // The two underscores at the end are no blank, or there would be four pieces.
  expect(stemPieces('先___后______，不是__')).toHaveLength(3)
  expect(blankMatches(' Aspirin ', 'aspirin | 阿司匹林')).toBe(true)
  expect(blankMatches('', 'aspirin||')).toBe(false)
  expect([[' ', ''], ['', 'x'], {}, { sq1: [] }, ' ', null].map(hasAnswer)).toEqual([
    false,
    true,
    false,
    true,
    false,
    false,
  ])
})
