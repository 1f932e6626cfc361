import type { PersonalExam } from '@/api/exam'
import { table } from '../core'
import { firstOwnPapers } from '../seed/questionBank'
import type { Paper } from './papers'
import { questionById } from './questions'

/** A paper that was made for one person: by the AI, or from the wrong questions for practice. */
export interface OwnPaper {
  id: string
  doctor_id: string
  kind: 'ai' | 'practice'
  title: string
  question_ids: string[]
  created_at: string
  build_mode?: PersonalExam['build_mode']
  time_limit_seconds?: number
}

export const ownPapers = table<OwnPaper>('ownPapers', firstOwnPapers, { owner: (row) => row.doctor_id })

/** The newest first. */
export const ownPapersOf = (userId: string, kind: OwnPaper['kind']) =>
  ownPapers
    .all()
    .filter((one) => one.doctor_id === userId && one.kind === kind)
    .toReversed()

/** The same with its questions, as public papers have them. */
export const asPaper = ({
  id,
  title,
  question_ids,
  time_limit_seconds,
  doctor_id,
  kind,
}: OwnPaper): Paper => ({
  id,
  title,
  description: kind === 'ai' ? '根据你的练习记录生成。' : '',
  questions: question_ids.flatMap((one) => questionById(one) ?? []),
  time_limit_seconds,
  owner: doctor_id,
})
