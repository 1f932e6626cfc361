/*
 * Mounts AnswerFacts with answer keys written in different ways and checks the text that it
 * prints.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import AnswerFacts from './AnswerFacts.vue'

/**
 * "CT" stands second, so that key prints as B.
 */
const options = ['B超', 'CT', 'X线平片']

it.each([
  ['letters in one text', { type: 'multiple', options, correct_answer: ['CA'] }, 'A、C'],
  ['a whole option', { type: 'single', options, correct_answer: 'CT' }, 'B'],
  ['a small letter', { type: 'true_false', correct_answer: 'b' }, '错误'],
])('reads a key of %s', (_, question, text) => {
  expect(mount(AnswerFacts, { props: { question } }).get('b').text()).toBe(text)
})
