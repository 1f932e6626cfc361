import type { Id } from '../call'

export type QuestionType =
  'single' | 'multiple' | 'true_false' | 'fill_blank' | 'essay' | 'image_text' | 'shared_stem'

/** A text that begins with its letter as a rule, or a record in graded copies. */
export type QuestionOption = string | { key?: string; text?: string; content?: string; value?: string } | null

export interface SubQuestion {
  /** "sq1", "sq2" … by its place when it has none. */
  id?: string
  type?: string
  question_type?: string
  content?: string
  options?: QuestionOption[]
  points?: number
  correct_answer?: unknown
}

/** A question of a paper or of the bank. What tells the answer comes only where it may be seen. */
export interface Question {
  id: Id
  type?: string
  content?: string
  /** Older name of `content`. */
  question?: string
  options?: QuestionOption[]
  points?: number
  tags?: string[]
  image_urls?: string[]
  image_url?: string
  /** Letters; for blanks one entry each, with "|" between the accepted answers. */
  correct_answer?: unknown
  reference_answer?: string
  score_points?: string[]
  knowledge_point?: string
  explanation?: string
  sub_questions?: SubQuestion[]
  seq_no?: number
  /** The shared stem, where a sub-question stands alone. */
  parent_content?: string
}

/** One graded question of a paper that was handed in. */
export interface AnswerDetail extends Omit<Question, 'id' | 'type'> {
  id?: Id
  question_id?: Id
  question_type?: string
  question_text?: string
  /** Absent while a written answer waits for its score. */
  is_correct?: boolean | null
  max_points?: number
  user_answer?: unknown
  fill_blank_hit?: number
  fill_blank_total?: number
  ai_score?: number | null
  ai_comment?: string
}
