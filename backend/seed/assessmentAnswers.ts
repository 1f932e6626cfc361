/*
 * Makes up the answers that a candidate of a given skill would hand in for an assessment.
 * `answersOf` goes through the sections in order, lets the builder for each type produce its part
 * and collects the results by section id. A written document draws on the answers collected so
 * far, so the order of the sections matters. What succeeds is decided by `manages`, which hashes
 * the candidate's name with the item instead of using chance, so that repeated runs agree.
 */
import type { SectionData } from '@/api/assessment'
import { assessedPatient } from '../model/assessedPatients'
import {
  documentOf,
  materialFor,
  recordUnderReview,
  scenarioKey,
  type Answers,
} from '../model/attemptGrading'
import { unfold } from '../model/qcRecords'
import { draftRecord } from '../model/recordDraft'
import { hash } from '../simulator/dice'
import { assessmentPapers, type AssessedQuestion } from './assessmentPapers'
import type { AssessmentSection } from './assessments'
import { play } from './consultations'
import { marksOf } from './qcSessions'

/** Somebody who manages this share of what is asked, always the same share under the same name. */
interface Candidate {
  /**
   * Part of every hash: another name succeeds at other items, even with equal skill.
   */
  name: string
  /**
   * From 0 to 1.
   */
  skill: number
}
/**
 * With skill 0.75, remainders 0 to 74 succeed and 75 to 99 fail.
 */
const manages = ({ name, skill }: Candidate, what: string) => hash(`${name}:${what}`) % 100 < skill * 100

function talk(section: AssessmentSection, candidate: Candidate, start: string): Partial<SectionData> {
  const found = assessedPatient(section.patient_id)
  if (!found) return {}
  const { file } = found
  const plan = { disease: file.disease, skill: candidate.skill, expert: true, scenario: scenarioKey(section) }
  const { chat } = play(file, plan, `${candidate.name}${section.id}`, start)
  // The wrong diagnosis for a candidate who misses the right one: the first name in the first
  // entry, so "甲或乙" gives "甲".
  const [neighbour = ''] = file.care.against[0]?.[0].split(/[或、]/) ?? []
  return {
    messages: chat.map(({ sender, ...message }) =>
      sender === 'system'
        ? { sender, ...message }
        : { role: sender === 'doctor' ? 'user' : 'assistant', ...message },
    ),
    diagnosis: { disease: manages(candidate, file.id) ? file.disease : neighbour },
  }
}

function document(
  section: AssessmentSection,
  candidate: Candidate,
  sections: AssessmentSection[],
  answers: Answers,
): Partial<SectionData> {
  const type = documentOf(section)
  const { info_gaps: _gaps, ...texts } = draftRecord(type, materialFor(section, sections, answers), false)
  // Required fields are always filled in; skill only decides about the optional ones.
  const written = type.fields.filter(({ key, required }) => required || manages(candidate, key))
  return Object.fromEntries(written.map(({ key }) => [key, texts[key] ?? '']))
}

function review(section: AssessmentSection, candidate: Candidate): Partial<SectionData> {
  const record = recordUnderReview(section)
  if (!record) return {}
  // Several defects can share a rule; spotting one of them is enough to mark it, and the set keeps
  // it from being marked twice.
  const seen = unfold(record).defects.filter(({ why }) => manages(candidate, why))
  return { annotations: marksOf(record, [...new Set(seen.map(({ rule }) => rule))]) }
}

function answer(question: AssessedQuestion, candidate: Candidate): unknown {
  const { id, question_type, answer: key = [], options = [], reference_answer = '' } = question
  // Hashed by the wording, so the same question under another id turns out the same.
  const right = manages(candidate, question.content ?? id)
  // Each blank is decided by itself. "|" separates accepted wordings, of which the first is used.
  if (question_type === 'fill_blank')
    return key.map((one, place) => (manages(candidate, `${id}${place}`) ? one.split('|')[0] : ''))
  if (question_type === 'true_false') return [right ? key[0] : key[0] === 'A' ? 'B' : 'A']
  if (question_type === 'single_choice') {
    // The wrong letters to choose from: four options with key "B" leave "ACD", and the hash picks
    // one of the three.
    const others = 'ABCDEF'.slice(0, options?.length).replace(key[0] ?? '', '')
    return right ? key[0] : others[hash(`${candidate.name}${id}`) % others.length]
  }
  // A wrong answer lacks the first right option: A, C, D becomes C, D.
  if (question_type === 'multiple_choice') return right ? key : key.slice(1)
  // The lookbehind leaves each punctuation mark on its piece, so the pieces that are kept join up
  // again without repair.
  const sentences = reference_answer.split(/(?<=[；。：，])/)
  return sentences.filter((sentence) => manages(candidate, sentence)).join('')
}

function paper({ paper: name = 'cardiology' }: AssessmentSection, candidate: Candidate) {
  // A question with parts gets no entry of its own, only one per part under "question:part".
  const answers = (assessmentPapers[name] ?? []).flatMap((question) =>
    question.sub_questions
      ? question.sub_questions.map((sub) => [`${question.id}:${sub.id}`, answer(sub, candidate)])
      : [[question.id, answer(question, candidate)]],
  )
  return { answers: Object.fromEntries(answers) as Record<string, unknown> }
}

/** What a candidate hands in for these sections, one after the other from `start`. */
export function answersOf(sections: AssessmentSection[], candidate: Candidate, start: string) {
  const answers: Answers = {}
  for (const section of sections) {
    // Functions, so that only the builder for this section's type runs.
    const own = {
      consultation: () => talk(section, candidate, start),
      medical_case: () => document(section, candidate, sections, answers),
      medical_qc: () => review(section, candidate),
      exam: () => paper(section, candidate),
    }[section.type]()
    answers[section.id] = { ...own, type: section.type, completed: true }
  }
  return answers
}
