/*
 * Pins down where splitIntoPoints cuts a comment and where it leaves one whole. The lengths sit
 * around its two limits: 80 characters, from which a single line is cut, and 60, up to which a
 * piece stays whole.
 */
import { expect, it } from 'vitest'
import { splitIntoPoints } from './points'

/**
 * The ending counts towards the length: of(40, '。') is 39 characters and a full stop, so two such
 * pieces stay exactly predictable.
 */
const of = (length: number, end = '') => '问'.repeat(length - end.length) + end

it.each<[string, unknown, string[]]>([
  ['nothing', null, []],
  ['blanks', ' \n ', []],
  ['two short lines', '问诊全面\r\n 条理清晰', ['问诊全面', '条理清晰']],
  ['a line of 79', `${of(40, '。')}${of(39, '。')}`, [`${of(40, '。')}${of(39, '。')}`]],
  ['two sentences', of(43, '。') + of(46, '。'), [of(43, '。'), of(46, '。')]],
  ['clauses of a long sentence', of(40, '；') + of(50, ';'), [of(39), of(49)]],
  [
    'a short sentence with numbers',
    `${of(60, '。')}要点：1）${of(15)}，2）二。`,
    [of(60, '。'), `要点：1）${of(15)}，2）二。`],
  ],
  ['only a last semicolon', of(90, '；'), [of(90, '；')]],
  [
    'circled numbers',
    `主要问题：①${of(30)}②${of(30)}③${of(30)}`,
    ['主要问题：', `①${of(30)}`, `②${of(30)}`, `③${of(30)}`],
  ],
  [
    'numbers, but not those in brackets',
    `${of(20)}如下：1）${of(20)}，2）${of(20)}（如未排除1）类疾病），3）${of(20)}；`,
    [`${of(20)}如下：`, `1）${of(20)}，`, `2）${of(20)}（如未排除1）类疾病），`, `3）${of(20)}`],
  ],
  [
    'what only looks like a number',
    `${of(40)}，1)${of(20)}，123）${of(20)} 4）好`,
    [`${of(40)}，1)${of(20)}，123）${of(20)} 4）好`],
  ],
])('cuts %s', (_name, text, points) => expect(splitIntoPoints(text)).toEqual(points))
