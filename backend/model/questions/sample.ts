/*
 * Makes up an answer, right or wrong, by bending the key of the question to the shape its type
 * expects.
 */
import { isWritten, type BankQuestion } from '.'

/** An answer as somebody might have given it, right or wrong. */
export function sampleAnswer(question: BankQuestion, right: boolean): unknown {
  const { type, options = [], correct_answer: key, reference_answer = '' } = question
  const keys = Array.isArray(key) ? (key as string[]) : []
  if (isWritten(question)) return right ? reference_answer : reference_answer.slice(0, 12)
  if (type === 'fill_blank') return keys.map((accepted) => (right ? accepted.split('|')[0] : '不清楚'))
  if (right) return keys
  // Dropping the first letter leaves the choice incomplete: a key of A, B and C is answered with B
  // and C.
  if (type === 'multiple') return keys.slice(1)
  if (type === 'true_false') return keys[0] === 'A' ? ['B'] : ['A']
  return [options.length && keys[0] === 'A' ? 'B' : 'A']
}
