/*
 * Grades a document against what the encounter brought. The material is narrowed to the elements
 * that this type of document owes, the joined text is searched for each of them, and the manner of
 * writing is judged apart. Four scores result and are weighed into a total, while the same lists
 * of found and missing things feed comments, breakdown and suggestions. The checklist for writers
 * goes through the same narrowing, so it names what will be graded.
 */
import type { MedicalEvaluation, MedicalEvaluationBody } from '@/api/medical'
import { saysElement, type CaseElement } from '../../src/lib/caseElements'
import { listed, points, share } from '../simulator/marks'
import type { DocumentField, DocumentType, Part } from './docTypes'
import type { Piece } from './recordMaterial'

type Texts = Record<string, string>

/** What this document owes its reader: nothing that its writer couldn't know. */
export const elementsOf = ({ fields }: DocumentType, material: readonly Piece[]) =>
  material.filter(
    ({ part, text, learnt }, index) =>
      (text || !learnt) &&
      fields.some(({ of }) => of.includes(part)) &&
      material.findIndex(({ element }) => element === material[index]?.element) === index,
  )

/** The same for whoever writes: what each document of this kind should say. */
export const checklist = (types: readonly DocumentType[], material: readonly Piece[]): CaseElement[] =>
  types.flatMap((type) =>
    elementsOf(type, material).map(({ element, keywords }) => ({
      element,
      keywords,
      case_type: type.doc_type,
    })),
  )

/**
 * The g flag makes `match` return every hit as plain text, which the count of lay words in
 * `manner` relies on.
 */
const LAY = /肚子|拉稀|发烧|脑袋|心口|老毛病|吃坏|大夫|(头|胃|腰|腿|牙)疼|啥|咋/g
/**
 * A digit is enough, but a Chinese numeral needs a unit after it: "三天" passes, "三" alone does not.
 */
const TIME = /\d|[一二两三四五六七八九十半]+(个|天|年|月|周|小时|日)/
/**
 * Elements of these parts are the ones that count for clinical relevance.
 */
const REASONING: readonly Part[] = [
  '诊断',
  '鉴别诊断',
  '治疗',
  '观察',
  '会诊目的',
  '必要性',
  '风险',
  '警示症状',
]

/** A field of four lines is no place for three words. */
const least = ({ rows = 3 }: DocumentField) => (rows <= 2 ? 3 : rows * 8)

function manner(type: DocumentType, texts: Texts) {
  const written = type.fields.filter(({ key }) => texts[key]?.trim())
  // A field without `rows` counts as three lines and needs 24 characters, one of two lines needs
  // 3. Empty fields are not short; `gradeRecord` treats them as missing.
  const short = written.filter((field) => (texts[field.key]?.trim().length ?? 0) < least(field))
  // Each lay word counts once however often it is used. The line break keeps the end of one field
  // and the start of the next from forming a word together.
  const lay = [...new Set(Object.values(texts).join('\n').match(LAY) ?? [])]
  const chief = texts.chief_complaint?.trim() ?? ''
  const brief = written.length > 0 && Object.values(texts).join('').trim().length < 40
  const faults = [
    ...(brief ? ['全文太短，还看不出书写习惯'] : []),
    ...(short.length ? [`${listed(short.map(({ label }) => label))}写得过于简单`] : []),
    ...(lay.length ? [`“${lay.slice(0, 3).join('”“')}”是口语，应换成医学术语`] : []),
    ...(chief.length > 20 ? [`主诉有 ${chief.length} 个字，一般不超过 20 字`] : []),
    ...(chief && !TIME.test(chief) ? ['主诉没有写出持续时间'] : []),
  ]
  // Short fields cost up to 45 by their share, each lay word 6 and each other fault 10; the two
  // subtractions keep the first two kinds from being charged again as faults. A quarter of the
  // fields short and two lay words lose 11.25 + 12, so 74.75 goes on to `points`.
  const lost =
    share(short.length, Math.max(1, written.length)) * 45 +
    lay.length * 6 +
    (faults.length - (short.length ? 1 : 0) - (lay.length ? 1 : 0)) * 10
  // A brief text pays twice, 10 as a fault and then the factor: with no other fault it comes to
  // (98 - 10) * 0.6 = 52.8.
  return { score: written.length ? points((98 - lost) * (brief ? 0.6 : 1)) : 0, faults }
}

/** Reads a document as a teacher's assistant would: what is there, what is missing, how it is written. */
export function gradeRecord(type: DocumentType, texts: Texts, material: readonly Piece[]): MedicalEvaluation {
  const whole = Object.values(texts).join(' ')
  const has = ({ key }: DocumentField) => Boolean(texts[key]?.trim())
  const required = type.fields.filter((field) => field.required)
  const empty = required.filter((field) => !has(field))
  const extra = type.fields.filter((field) => !field.required)
  const skipped = extra.filter((field) => !has(field))

  const elements = elementsOf(type, material)
  const said = elements.filter((one) => saysElement(whole, one))
  const missed = elements.filter((one) => !said.includes(one))
  const reasons = elements.filter(({ part }) => REASONING.includes(part))
  const reasoned = reasons.filter((one) => said.includes(one))
  const { score: norm, faults } = manner(type, texts)
  const names = (some: readonly { element: string }[]) => listed(some.map(({ element }) => element))
  // Without this factor a blank document would still get the base of 35 for relevance.
  const begun = whole.trim() ? 1 : 0

  const body: MedicalEvaluationBody = {
    structure_completeness: {
      score: points(
        85 * share(required.length - empty.length, required.length) +
          15 * begun * share(extra.length - skipped.length, extra.length),
      ),
      comment: empty.length
        ? `必备项目缺少${listed(empty.map(({ label }) => label))}。`
        : skipped.length
          ? `必备项目齐全；${listed(skipped.map(({ label }) => label))}可以补上。`
          : '各项目齐全。',
    },
    content_accuracy: {
      score: points(100 * begun * share(said.length, elements.length)),
      comment: missed.length
        ? `本次接诊的要点写到 ${said.length}/${elements.length}，缺少${names(missed)}。`
        : '本次接诊的要点都写到了。',
    },
    normative_writing: {
      score: norm,
      comment: faults.length ? `${faults.join('；')}。` : '用语规范，详略得当。',
    },
    clinical_relevance: {
      score: points(begun * (35 + 65 * share(reasoned.length, reasons.length))),
      comment:
        reasoned.length === reasons.length
          ? '病史、检查和结论能互相印证。'
          : `还看不出${names(reasons.filter((one) => !reasoned.includes(one)))}方面的思考。`,
    },
  }
  // The scores are taken by position, so the properties of `body` must keep their order; moving
  // one would silently give it another weight.
  const [structure = 0, content = 0, writing = 0, relevance = 0] = Object.values(body).map(
    (one) => (one as { score: number }).score,
  )
  // The weights add up to 1: scores of 80, 60, 90 and 70 give 24 + 21 + 13.5 + 14 = 72.5.
  const total_score = points(structure * 0.3 + content * 0.35 + writing * 0.15 + relevance * 0.2)
  // `elementsOf` leaves these pieces out, so they cost no points and only turn into advice.
  const unasked = material.filter(
    ({ text, learnt, part }) => learnt && !text && type.fields.some(({ of }) => of.includes(part)),
  )
  // An element named like a required field is not listed again in the breakdown. Suggestions run
  // from empty fields to things never asked, and the cut at five drops the last ones first.
  return {
    evaluation: {
      total_score,
      ...body,
      element_breakdown: [
        ...required.map((field) => ({
          element: field.label,
          hit: has(field),
          comment: has(field) ? '' : '没有填写',
        })),
        ...elements
          .filter(({ element }) => !required.some(({ label }) => label === element))
          .map((one) => ({ element: one.element, hit: said.includes(one), comment: '' })),
      ],
      strengths: [
        ...(empty.length || !required.length ? [] : ['必备项目没有遗漏']),
        ...(said.length > 2 && share(said.length, elements.length) >= 0.6 ? [`写清了${names(said)}`] : []),
        ...(begun && !faults.length ? ['用语规范，篇幅得当'] : []),
      ],
      improvement_suggestions: [
        ...(empty.length ? [`先把${listed(empty.map(({ label }) => label))}写上`] : []),
        ...(missed.length ? [`补充${names(missed)}`] : []),
        ...faults,
        ...(unasked.length ? [`接诊时没有了解${names(unasked)}，下次记得问到、查到`] : []),
      ].slice(0, 5),
    },
    total_score,
  }
}
