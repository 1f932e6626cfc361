/*
 * Creates exam attempts with believable answers from a short pattern of right and wrong.
 * submission finds the paper, breaks its questions into answerable parts and asks sampleAnswer for
 * a right or wrong answer to each; firstSubmissions lists the seeded attempts with their dates and
 * teacher marks.
 */
import { LIN, STUDENT, type Seed } from '../core'
import { paperById } from '../model/papers'
import { partsOf } from '../model/questionGrading'
import { questionById } from '../model/questions'
import { sampleAnswer } from '../model/questions/sample'
import type { Submission } from '../model/submissions'
import { examIds, examSubmissionIds } from './ids'

/** An attempt at a paper; the marks tell which answers were right, over and over. */
export function submission(
  examId: string,
  marks: string,
  { doctor_id = LIN, ...fields }: Partial<Submission> & Pick<Submission, 'id' | 'submitted_at'>,
): Submission {
  const paper = paperById(examId, doctor_id)
  // Answers are stored per part, so a question with several parts adds several ids. A paper that
  // isn't found gives an empty list, and so no answers and a spent time of 0.
  const ids = paper?.questions.flatMap(partsOf) ?? []
  // The pattern repeats over the parts: '1101' on six parts gives right, right, wrong, right,
  // right, right. Time is 48 seconds a part, so ten parts take 480.
  return {
    doctor_id,
    exam_id: examId,
    exam_title: paper?.title ?? '',
    answers: ids.map((question_id, place) => ({
      question_id,
      answer: sampleAnswer(questionById(question_id)!, marks.charAt(place % marks.length) === '1'),
    })),
    spent_time: ids.length * 48,
    timed_out: false,
    read_at: fields.submitted_at,
    manual_score: null,
    manual_comment: '',
    manual_at: null,
    ...fields,
  }
}

/** The oldest first. */
export function firstSubmissions(seed: Seed): Submission[] {
  // Papers and attempts are both named by position, so the order of the id lists decides which
  // attempt is the marked one.
  const [firstDaily = '', secondDaily = '', mixed = '', written = ''] = examIds
  const [read = '', taught = '', old = ''] = examSubmissionIds
  return [
    submission(secondDaily, '1101', { id: old, submitted_at: seed.at(-28, '21:10') }),
    submission(written, '1011', {
      id: taught,
      submitted_at: seed.at(-12, '20:05'),
      manual_score: 84,
      manual_comment: '处理顺序清楚，能先稳定生命体征再找原因。问答题请写出药物的具体名称，少用“对症处理”。',
      manual_at: seed.at(-11, '19:26'),
    }),
    submission(mixed, '10110', { id: 'es104', submitted_at: seed.at(-9, '20:30') }),
    submission(mixed, '11011', { id: read, submitted_at: seed.at(-4, '20:58') }),
    submission('ch-B01', '1100', { id: 'es105', doctor_id: STUDENT, submitted_at: seed.at(-3, '19:20') }),
    submission('timed-10', '1110', { id: 'es106', submitted_at: seed.at(-2, '12:40'), timed_out: true }),
    submission(firstDaily, '101', { id: 'es107', submitted_at: seed.at(-1, '21:30') }),
  ]
}
