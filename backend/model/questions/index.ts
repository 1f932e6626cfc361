import type { Question, QuestionBankCategory } from '@/api/exam'
import { SUBJECTIVE_TYPES, subQuestionId } from '../../../src/lib/questionAnswers'
import { births, children, women } from './families'
import { labs, practice, signs, tracings } from './diagnosis'
import { emergency } from './emergency'
import type { BankQuestion } from './forms'
import { belly, glands, heart, kidneys, lungs } from './medicine'
import { abdomen, aroundSurgery, bones } from './surgery'

export type { BankQuestion } from './forms'

/** By the codes of their categories: one letter for a field, more for its parts, none for what has no category. */
const BANK: ReadonlyArray<readonly [code: string, name: string, questions: BankQuestion[]]> = [
  ['A', '内科学', []],
  ['A01', '心血管内科', heart],
  ['A02', '呼吸内科', lungs],
  ['A03', '消化内科', belly],
  ['A04', '肾脏与水电解质', kidneys],
  ['A05', '内分泌与代谢', glands],
  ['B', '外科学', []],
  ['B01', '普通外科', abdomen],
  ['B02', '围手术期处理', aroundSurgery],
  ['B03', '骨科', bones],
  ['C', '妇产科学', []],
  ['C01', '妇科', women],
  ['C02', '产科', births],
  ['D', '儿科学', children],
  ['E', '急诊与重症', emergency],
  ['F', '诊断学', []],
  ['F01', '体格检查', signs],
  ['F02', '检验', labs],
  ['F03', '心电图', tracings],
  ['', '', practice],
]

export const ALL = 'all'
export const UNCATEGORIZED = '__uncategorized__'
/** Categories of one tag are named "tag:心电图". */
const TAG = 'tag:'

export const questions: readonly BankQuestion[] = BANK.flatMap(([, , own]) => own)

const categoryById = new Map(questions.map(({ id }) => [id, '']))
for (const [code, , own] of BANK) for (const { id } of own) categoryById.set(id, code)

const stand = questions.map((question, place) => ({ ...question, seq_no: place + 1 }))
const byId = new Map<string, BankQuestion>(stand.map((question) => [question.id, question]))

// a sub-question can also stand alone, with its case above it
for (const { sub_questions = [], ...parent } of stand)
  for (const [place, sub] of sub_questions.entries()) {
    const id = `${parent.id}:${subQuestionId(sub, place)}`
    byId.set(id, {
      ...parent,
      ...sub,
      id,
      type: sub.type ?? '',
      content: sub.content ?? '',
      points: sub.points ?? 1,
      parent_content: parent.content,
    })
    categoryById.set(id, categoryById.get(parent.id) ?? '')
  }

/** A question, or a part of one under its own id: "q108:sq2". */
export const questionById = (id: unknown) => byId.get(id as string)
/** The id of the question that a part belongs to. */
export const parentIdOf = (id: string) => (id.includes(':') ? id.slice(0, id.indexOf(':')) : null)

/** The questions of a category, with those of its parts; "all", "__uncategorized__" and "tag:…" are known too. */
export function questionsOf(categoryId: string): BankQuestion[] {
  if (!categoryId || categoryId === ALL) return stand
  if (categoryId.startsWith(TAG))
    return stand.filter(({ tags }) => tags.includes(categoryId.slice(TAG.length)))
  const code = categoryId === UNCATEGORIZED ? '' : categoryId
  return stand.filter(({ id }) => {
    const own = categoryById.get(id) ?? ''
    return code ? own.startsWith(code) : !own
  })
}

export const categories: Pick<QuestionBankCategory, 'id' | 'code' | 'name' | 'count'>[] = BANK.flatMap(
  ([code, name]) =>
    code ? [{ id: code, code, name: `${code} ${name}`, count: questionsOf(code).length }] : [],
)

/** Every tag of a category with the number of its questions, the most frequent first. */
export function tagsOf(categoryId = ALL) {
  const counts = new Map<string, number>()
  for (const tag of questionsOf(categoryId).flatMap(({ tags }) => tags))
    counts.set(tag, (counts.get(tag) ?? 0) + 1)
  return [...counts].map(([tag, count]) => ({ tag, count })).toSorted((one, other) => other.count - one.count)
}

/** A question as it is asked: nothing in it tells the answer. */
export function asked({ words: _words, ...question }: BankQuestion): Question {
  const {
    correct_answer: _key,
    reference_answer: _reference,
    score_points: _points,
    explanation: _explanation,
    ...open
  } = question
  const subs = open.sub_questions?.map(({ correct_answer: _sub, ...sub }) => sub)
  return { ...open, ...(subs && { sub_questions: subs }) }
}

/** A question with everything that may be read once it was answered. */
export const explained = ({ words: _words, ...question }: BankQuestion): Question => question

export const isWritten = ({ type }: { type: string }) => SUBJECTIVE_TYPES.has(type)
