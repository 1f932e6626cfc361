/*
 * Grades a trainee's marks on a teaching record against the defects planted in it. grade unfolds
 * the record, assign pairs defects with marks, and excuse then looks at the marks left over: those
 * with a reason cost nothing, the others are false and cost points. Score, dimension rates and the
 * closing comment are all derived from that pairing. Each mark counts for one defect at most, and
 * each defect for one mark.
 */
import type { QcAnnotation, QcReport } from '@/api/medicalQc'
import type { TeachingRecord } from '../seed/records/record'
import { DIMENSIONS, ruleOf, rules, type RuleCode } from '../seed/records/rules'
import { unfold, type Place, type Planted } from './qcRecords'

export type Mark = Pick<QcAnnotation, 'rule_code' | 'rule_name' | 'anchor'>

const FALSE_MARK_PENALTY = 2
const CRITICAL_WEIGHT = 2
/** Documents that a teaching record may simply leave out. */
const MISSING_DOCUMENT: unknown[] = ['W14', 'K01'] satisfies RuleCode[]

const round = (value: number) => Math.round(value * 10) / 10
const weightOf = ({ critical }: Planted) => (critical ? CRITICAL_WEIGHT : 1)
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

/**
 * A place is as strict as it is precise: one without a document wants a mark on the whole record,
 * one with only a document takes a mark anywhere in it, and one with a block wants that block.
 * Spans need only overlap, and a mark on the whole paragraph fits too. Ends are exclusive, so 5–10
 * and 10–12 do not meet.
 */
function fits({ document, block, span }: Place, { anchor }: Mark) {
  if (!document) return anchor.level === 'record'
  if (anchor.level === 'record' || anchor.document_id !== document) return false
  if (!block) return true
  if (anchor.block_id !== block) return false
  return !span || !anchor.span || (anchor.span.start < span.end && anchor.span.end > span.start)
}
/**
 * One fitting place is enough, so either end of a contradiction will do.
 */
const placeFits = ({ places }: Planted, mark: Mark) => places.some((place) => fits(place, mark))

/** How well a mark names a defect: plainly, in the wrong place, by a neighbouring rule, or not at all. */
function matchOf(defect: Planted, mark: Mark) {
  const here = placeFits(defect, mark)
  if (defect.rule === mark.rule_code) return here ? 'exact' : 'wrong_location'
  // A neighbouring rule counts only in the right place; the defect's own rule earns half even
  // elsewhere.
  return here && defect.near?.some((code) => code === mark.rule_code) ? 'ai_equivalent' : null
}
type Match = NonNullable<ReturnType<typeof matchOf>>
const WORTH: Record<Match, number> = { exact: 1, wrong_location: 0.5, ai_equivalent: 0.5 }

const LEVELS = ['span', 'block', 'document', 'record']

/** Gives each defect one mark, the best fits first; of two that fit alike the narrower one. */
function assign(defects: Planted[], marks: Mark[]) {
  // The sort is stable: marks of the same level keep the order in which they were given.
  const narrowFirst = marks.toSorted(
    (a, b) => LEVELS.indexOf(a.anchor.level) - LEVELS.indexOf(b.anchor.level),
  )
  const found = new Map<Planted, { mark: Mark; match: Match }>()
  const used = new Set<Mark>()
  // One full pass for each kind of match, so an exact mark gets its defect before a looser one can
  // take it. In a single pass, a misplaced mark that came first would leave the defect with half
  // its points.
  for (const match of ['exact', 'ai_equivalent', 'wrong_location'] as const)
    for (const mark of narrowFirst) {
      if (used.has(mark)) continue
      const defect = defects.find((one) => !found.has(one) && matchOf(one, mark) === match)
      if (!defect) continue
      found.set(defect, { mark, match })
      used.add(mark)
    }
  return { found, rest: marks.filter((mark) => !used.has(mark)) }
}

/** Why a mark that found no defect of its own still holds. */
function excuse(mark: Mark, found: ReadonlyMap<Planted, unknown>, trifles: Planted[]) {
  // Minor defects earn nothing, but naming one by its own rule and place is no mistake either.
  const small = trifles.find((defect) => matchOf(defect, mark) === 'exact')
  if (small) return small.why
  // Looking at found defects is enough: a mark that fitted an open one would have been given it in
  // assign. The right rule in the wrong place is not excused, so repeating a rule across the
  // record still costs points.
  const again = [...found.keys()].find((defect) =>
    ['exact', 'ai_equivalent'].includes(matchOf(defect, mark) ?? ''),
  )
  if (again) return `与「${ruleOf(again.rule).name}」指的是同一处，不重复计分`
  // Holds just for marks on the whole record; the same rule on a document or paragraph counts as
  // false.
  if (mark.anchor.level === 'record' && MISSING_DOCUMENT.includes(mark.rule_code))
    return '教学病案只收录了部分文书，未收录的不作为缺陷'
  return null
}

const ADVICE: Record<(typeof DIMENSIONS)[number]['code'], string> = {
  writing_standard: '逐项核对主诉、病史、查体和签名，尤其是同一件事在不同文书里的写法。',
  diagnostic_thinking: '把诊断依据逐条放回病史和检查中核对，再问一句：最危险的病排除了没有？',
  course_quality: '按日期连着读病程，看病情变化和异常结果有没有人分析、有没有下文。',
  safety_core_system: '遇到剂量、时间和侧别，停下来算一算、对一对。',
  consent_communication: '看清谁签的字、什么时候签的、方案变了有没有再告知。',
}

const QUOTE_LENGTH = 80

/** Grades marks by rule and place against the record's hidden defects. */
export function grade(record: TeachingRecord, marks: Mark[]) {
  const { documents, defects, trifles } = unfold(record)
  const blocks = documents.flatMap((document) => document.blocks)
  const { found, rest } = assign(defects, marks)
  const possible = sum(defects.map(weightOf))
  // A defect's share of 100 points: with 9 parts in all, a critical one gives 100 × 2 × 1 / 9 =
  // 22.2 when exact and 11.1 otherwise.
  const pointsOf = (defect: Planted) => {
    const match = found.get(defect)?.match
    return match ? (100 * weightOf(defect) * WORTH[match]) / possible : 0
  }

  const named = (defect: Planted) => {
    const { name, basis } = ruleOf(defect.rule)
    return { rule_code: defect.rule, rule_name: name, basis }
  }
  /** The words of a defect, or how its paragraph begins. */
  const quoteOf = ({ quote, places: [{ block }] }: Planted) => {
    // Looks at the first place, which is the defect's own; places that merely echo it are added
    // after it. Without a block the text is empty.
    const text = blocks.find(({ id }) => id === block)?.text ?? ''
    return quote ?? (text.length > QUOTE_LENGTH ? `${text.slice(0, QUOTE_LENGTH)}…` : text)
  }
  const placeOf = ({ anchor }: Mark) => {
    const document = documents.find(({ id }) => id === anchor.document_id)
    const block = blocks.find(({ id }) => id === anchor.block_id)
    return [document?.title ?? '整份病案', block?.label].filter(Boolean).join(' · ')
  }
  // Prefers the name from the rule list; the one sent with the mark serves only when its code is
  // not listed.
  const byMark = ({ rule_code, rule_name }: Mark) => ({
    rule_code,
    rule_name: rules.find(({ code }) => code === rule_code)?.name ?? rule_name,
  })

  const missed = defects.filter((defect) => !found.has(defect))
  // Holds all leftover marks; a null reason makes one false, and only those are penalised.
  const reasons = new Map(rest.map((mark) => [mark, excuse(mark, found, trifles)]))
  const wrong = rest.filter((mark) => !reasons.get(mark))
  const penalty = wrong.length * FALSE_MARK_PENALTY
  const dimensions = DIMENSIONS.flatMap(({ code, name }) => {
    const own = defects.filter(({ rule }) => ruleOf(rule).dimension === code)
    if (!own.length) return []
    // Turns shares of the whole record back into a percentage of this dimension. With 9 parts in
    // all and 3 here, an exact critical find gives 9 × 22.2 / 3, so 67. False marks do not lower
    // it.
    const rate = Math.round((possible * sum(own.map(pointsOf))) / sum(own.map(weightOf)))
    return [{ code, name, rate }]
  })

  // The score is rounded once, at the end, and the earned points one by one, so they may not add
  // up to it: three times 22.2 and three times 11.1 make 99.9, where the score says 100. The hit
  // rate counts half-credited finds as full ones.
  return {
    score: round(Math.max(0, sum(defects.map(pointsOf)) - penalty)),
    score_detail: {
      hit_rate: Math.round((100 * found.size) / defects.length),
      false_positive_penalty: penalty,
    },
    matched: defects.flatMap((defect) => {
      const match_type = found.get(defect)?.match
      return match_type ? [{ ...named(defect), match_type, earned: round(pointsOf(defect)) }] : []
    }),
    missed: missed.map((defect) => ({
      ...named(defect),
      is_critical: Boolean(defect.critical),
      quote: quoteOf(defect),
      explanation: defect.why,
    })),
    false_positives: wrong.map((mark) => ({ ...byMark(mark), note: placeOf(mark) })),
    extra_valid: [...reasons].flatMap(([mark, reason]) => (reason ? [{ ...byMark(mark), reason }] : [])),
    comment: comment({ total: defects.length, found: found.size, missed, wrong: wrong.length, dimensions }),
    dimension_scores: Object.fromEntries(dimensions.map(({ code, rate }) => [code, { rate }])),
  } satisfies QcReport
}
export type Grading = ReturnType<typeof grade>

function comment(result: {
  total: number
  found: number
  missed: Planted[]
  wrong: number
  dimensions: { code: keyof typeof ADVICE; name: string; rate: number }[]
}) {
  const { total, found, missed, wrong, dimensions } = result
  const lines = [
    missed.length
      ? `本份病案共有${total}处缺陷，你找到${found}处。`
      : `本份病案的${total}处缺陷你全部找到了，审阅得很仔细。`,
  ]
  // Two missed defects may break the same rule, so names are made unique before they are listed.
  const critical = missed.filter((defect) => defect.critical).map(({ rule }) => ruleOf(rule).name)
  if (critical.length)
    lines.push(`漏掉的严重缺陷：${[...new Set(critical)].join('、')}。它们直接关系到患者安全，应最先核对。`)
  // Of equally weak dimensions the one that comes first in DIMENSIONS is named; at a full 100 no
  // advice is given.
  const weakest = dimensions.toSorted((a, b) => a.rate - b.rate)[0]
  if (weakest && weakest.rate < 100) lines.push(`「${weakest.name}」还可以加强：${ADVICE[weakest.code]}`)
  if (wrong) lines.push(`有${wrong}处标注不成立。拿不准时先回到原文找依据，再下结论。`)
  return lines.join('\n')
}
