import type { CaseFile, Patient } from './case'
import type { Question } from './listen'
import { matter, recall } from './recall'
import { isSymptom, PAINS } from './symptoms'
import { isFact, type Topic } from './topics'

/** Whoever asks what is taken for these means the daily pills. */
const ILLNESSES: ReadonlySet<Topic> = new Set<Topic>([
  'past',
  'hypertension',
  'diabetes',
  'heart',
  'lipids',
  'lung',
  'stomach',
  'thyroid',
  'stroke',
])

const EVERYWHERE: ReadonlySet<Topic> = new Set<Topic>([
  'limbWeak',
  'numb',
  'swelling',
  'rash',
  'itch',
  'jointPain',
])

/** What a question is about for this patient at this point of the talk: "it", "pain" and "before" depend on both. */
export function meant(question: Question, file: CaseFile, patient: Patient, focus: Topic): Topic {
  const { topic, facet, earlier, implied } = question
  const knows = (one: Topic) => Boolean(facet && matter(file, patient, one)?.[facet])
  const absent = (one: Topic) => recall(file, patient, one).absent
  if (earlier) {
    // "以前吐过血吗": never, or as it is now.
    const now = meant({ topic }, file, patient, focus)
    return isFact(now) || absent(now) ? now : 'before'
  }
  if (topic === 'it') return !facet || knows(focus) || !knows(file.main) ? focus : file.main
  if (topic === 'pain') {
    const hurts = (one: Topic) =>
      (PAINS as readonly string[]).includes(one) &&
      (one !== 'dysuria' || recall(file, patient, one).answer.some((text) => /疼|痛/.test(text)))
    return [focus, file.main].find(hurts) ?? PAINS.find((one) => !absent(one)) ?? 'aches'
  }
  // "腿呢" after a weak arm asks whether the leg is weak.
  if (implied && !facet && EVERYWHERE.has(focus)) return focus
  if (implied && isSymptom(topic) && !knows(topic) && knows(file.main)) return file.main
  if (facet === 'treatment' && isFact(topic))
    return ILLNESSES.has(topic) ? 'medication' : topic === 'before' ? topic : file.main
  // Parents who died of something are the family history.
  const lost = () => recall(file, patient, 'family').answer.some((text) => /走[了的]|没了/.test(text))
  return topic === 'parents' && lost() ? 'family' : topic
}
