import type { Question, SubQuestion } from '@/api/exam'
import { letterAt } from '../../../src/lib/questionAnswers'
import { hash } from '../../simulator/dice'
import { pictureAddress } from '../../simulator/pictures'

export interface BankQuestion extends Question {
  id: string
  type: string
  content: string
  explanation: string
  knowledge_point: string
  tags: string[]
  points: number
  /** Of a written answer: for each scoring point the words that show it. */
  words?: string[][]
}

/** The knowledge point comes first, then what else the question is found by. */
type Tags = string
interface Rest {
  points?: number
  picture?: string
  /** The options follow from each other and stay as they are. */
  ordered?: boolean
}

const common = (id: string, tags: Tags, explanation: string, { points = 1, picture }: Rest = {}) => {
  const all = tags.split(' ')
  return {
    id,
    knowledge_point: all[0]!,
    tags: all,
    points,
    explanation,
    ...(picture && { image_urls: [pictureAddress(picture)] }),
  }
}

const lettered = (options: string[]) => options.map((text, place) => `${letterAt(place)}. ${text}`)

/** The places of the options as they are shown: always the same, but no habit of the author. */
const mixed = (id: string, options: string[]) =>
  options
    .map((_, place) => place)
    .toSorted((one, other) => hash(id + options[one]) - hash(id + options[other]))

/** One right answer, or several: "ABC". */
export function choice(
  id: string,
  tags: Tags,
  content: string,
  options: string[],
  key: string,
  explanation: string,
  rest?: Rest,
): BankQuestion {
  const places = rest?.ordered ? options.map((_, place) => place) : mixed(id, options)
  return {
    ...common(id, tags, explanation, { points: key.length > 1 ? 2 : 1, ...rest }),
    type: key.length > 1 ? 'multiple' : 'single',
    content,
    options: lettered(places.map((place) => options[place]!)),
    correct_answer: places.flatMap((place, at) => (key.includes(letterAt(place)) ? [letterAt(at)] : [])),
  }
}

/** Options as many uploaded papers have them, without letters. */
export const bare = (question: BankQuestion): BankQuestion => ({
  ...question,
  options: question.options?.map((option) => String(option).slice(3)),
})

export const judge = (
  id: string,
  tags: Tags,
  content: string,
  right: boolean,
  explanation: string,
): BankQuestion => ({
  ...common(id, tags, explanation),
  type: 'true_false',
  content,
  correct_answer: [right ? 'A' : 'B'],
})

/** "___" for each gap; "|" between the answers that one accepts. */
export const blanks = (
  id: string,
  tags: Tags,
  content: string,
  keys: string[],
  explanation: string,
): BankQuestion => ({
  ...common(id, tags, explanation, { points: keys.length }),
  type: 'fill_blank',
  content,
  correct_answer: keys,
})

/** A written answer. Each scoring point names the words that show it: "吸氧 = 吸氧 给氧 氧疗". */
export function written(
  id: string,
  tags: Tags,
  content: string,
  reference_answer: string,
  scoring: string[],
  explanation: string,
  rest?: Rest,
): BankQuestion {
  const points = scoring.map((line) => line.split(' = '))
  return {
    ...common(id, tags, explanation, { points: 5, ...rest }),
    type: rest?.picture ? 'image_text' : 'essay',
    content,
    reference_answer,
    score_points: points.map(([name = '']) => name),
    words: points.map(([name = '', words = name]) => words.split(' ')),
  }
}

type Sub = [content: string, options: string[] | boolean, key?: string]

/** A case with several questions; `true` or `false` in place of options makes one to be judged. */
export const shared = (
  id: string,
  tags: Tags,
  content: string,
  subs: Sub[],
  explanation: string,
): BankQuestion => ({
  ...common(id, tags, explanation, { points: subs.length }),
  type: 'shared_stem',
  content,
  sub_questions: subs.map(([text, options, key = '']): SubQuestion => {
    if (typeof options === 'boolean')
      return { type: 'true_false', content: text, points: 1, correct_answer: [options ? 'A' : 'B'] }
    return {
      type: key.length > 1 ? 'multiple' : 'single',
      content: text,
      points: 1,
      options: lettered(options),
      correct_answer: [...key],
    }
  }),
})
