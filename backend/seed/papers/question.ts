/*
 * Turns short argument lists into assessment questions, with one function for each form of
 * question. The answer differs by form: choice splits its letters, so 'AC' becomes A and C and
 * makes a multiple choice; truth stores one letter, blanks a list of texts, and written has wanted
 * points and a reference answer instead.
 */
import type { AssessedQuestion } from '../assessmentPapers'

/**
 * Extra fields for written, spread last there, so they also replace what it sets itself.
 */
type Rest = Partial<AssessedQuestion>

/** A choice; its type follows from the number of right letters. */
export const choice = (
  id: string,
  knowledge_point: string,
  content: string,
  options: string[],
  letters: string,
  explanation: string,
): AssessedQuestion => ({
  id,
  question_type: letters.length > 1 ? 'multiple_choice' : 'single_choice',
  content,
  options: options.map((text, place) => `${'ABCDEF'[place]}. ${text}`),
  answer: [...letters],
  explanation,
  knowledge_point,
})

/**
 * A stands for true and B for false, though the question carries no options.
 */
export const truth = (
  id: string,
  knowledge_point: string,
  content: string,
  right: boolean,
  explanation: string,
): AssessedQuestion => ({
  id,
  question_type: 'true_false',
  content,
  answer: [right ? 'A' : 'B'],
  explanation,
  knowledge_point,
})

export const blanks = (
  id: string,
  knowledge_point: string,
  content: string,
  answer: string[],
  explanation: string,
): AssessedQuestion => ({ id, question_type: 'fill_blank', content, answer, explanation, knowledge_point })

/** An answer in words, read for its points. */
export const written = (
  id: string,
  knowledge_point: string,
  content: string,
  points_wanted: AssessedQuestion['points_wanted'],
  reference_answer: string,
  explanation: string,
  rest: Rest = {},
): AssessedQuestion => ({
  id,
  question_type: 'short_answer',
  content,
  points_wanted,
  reference_answer,
  explanation,
  knowledge_point,
  ...rest,
})
