import { LIN, STUDENT, type Seed } from '../core'

/** One question that somebody answered, in the question bank or in a paper. */
export interface Answer {
  id: string
  doctor_id: string
  question_id?: string
  knowledge_point: string
  correct: boolean
  seconds: number
  answered_at: string
}

/** So many minutes ago, but never before today. */
function today(seed: Seed, minutes: number) {
  const time = seed.ago({ minutes })
  const midnight = seed.at(0, '00:00')
  return time > midnight ? time : midnight
}

/** Right and wrong answers (1 and 0) of each knowledge point, the oldest first; the last ones are today's. */
const points: ReadonlyArray<readonly [owner: string, label: string, answers: string, fresh: number]> = [
  [LIN, '酸碱失衡判读', '0010010001', 2],
  [LIN, '抗心律失常药物', '0100110001', 2],
  [LIN, '急性肾损伤分期', '10010011', 1],
  [LIN, '心脏杂音鉴别', '0110101001', 2],
  [LIN, '糖尿病酮症酸中毒', '110101101', 1],
  [LIN, '自身免疫性肝病', '0111011', 0],
  [LIN, '急性冠脉综合征', '1101111111', 3],
  [LIN, '社区获得性肺炎', '11101111', 1],
  [STUDENT, '围手术期补液', '0100101', 0],
  [STUDENT, '急腹症鉴别', '0110110', 0],
]

export const seedAnswers = (seed: Seed): Answer[] =>
  points.flatMap(([doctor_id, knowledge_point, answers, fresh], point) =>
    [...answers].map((mark, index) => {
      const back = answers.length - index
      const earlier = seed.at(-Math.ceil((back - fresh) / 2), `20:${10 + point * 4 + (index % 2)}`)
      return {
        id: `qa${point}-${index}`,
        doctor_id,
        knowledge_point,
        correct: mark === '1',
        seconds: 45 + ((index * 37 + point * 23) % 50),
        answered_at: back > fresh ? earlier : today(seed, 90 + point * 5 + back),
      }
    }),
  )
