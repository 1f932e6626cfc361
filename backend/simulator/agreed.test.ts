/*
 * Requests must come back as a promise, with 你 and 我 exchanged where needed; a plain report or a
 * question must give null.
 */
import { expect, test } from 'vitest'
import { agreed } from './agreed'

test.each([
  ['夜里重点看血氧，低于92叫二线', '好，夜里重点看血氧，低于92叫二线。'],
  ['大便今天解没解我忘记问了，你帮我问一声好吧？', '行，我帮你问一声。'],
  ['没接到的话你再催一下，拖久了怕穿孔', '好，没接到的话我再催一下。'],
  ['有事打我电话，他儿子想给他吃中药，拦着点', '好，我拦着点。'],
  ['听了没有啰音，你过半小时再去听一次？', '行，我过半小时再去听一次。'],
  // Nothing to do, or something is asked.
  ['血钾4.2，血压平稳', null],
  ['他半夜要是喊疼，你打算给什么？', null],
  ['你今晚几个人值班', null],
])('%s → %s', (line, reply) => {
  expect(agreed(line)).toBe(reply)
})
