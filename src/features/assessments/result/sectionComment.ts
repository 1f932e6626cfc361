/** One dimension that a comment scores in its text. */
export interface CommentDimension {
  name: string
  score: number
  desc: string
}
export interface SectionComment {
  dims: CommentDimension[]
  strengths: string[]
  issues: string[]
  suggestions: string[]
  missing: string[]
  stats: string[]
  summary: string
  /** Scores of single questions. */
  subBlock: string[]
  /**
   * Lines that fit no known form, in their order. They alone don't make a result.
   */
  plain: string[]
}

const QUESTIONS = /^(📝\s*)?主观题逐题评分/u
const KEYED = /^(客观题卷面分|改进建议|薄弱环节|缺失字段|优点|问题|建议|总评|客观题)[：:]\s*(.*)$/
/**
 * A name of 2 to 14 characters, a score of up to three digits, then optionally a dash and a
 * remark. Other text after 分 breaks the match, so '沟通：80分，还行' stays plain.
 */
const DIMENSION = /^([^：:]{2,14})[：:]\s*(\d{1,3})\s*分(?:\s*[-—–]\s*(.*))?$/

const cut = (text: string, at: RegExp) =>
  text
    .split(at)
    .map((part) => part.trim())
    .filter(Boolean)
const SENTENCES = /[；;]/
const WORDS = /[,，、]/

/** Finds what graders write in a loose convention of lines; null for a text without any of it. */
export function parseSectionComment(text: string): SectionComment | null {
  const found: SectionComment = {
    dims: [],
    strengths: [],
    issues: [],
    suggestions: [],
    missing: [],
    stats: [],
    summary: '',
    subBlock: [],
    plain: [],
  }
  // Set by the heading over the single questions and cleared by the next keyed line. Without it,
  // '第1题：8分' would pass for a dimension.
  let inQuestions = false

  // A later 总评 replaces an earlier one, while the lists grow. Lines about 客观题 are kept whole, with
  // their key.
  function file(key: string, value: string, line: string) {
    if (key === '优点') found.strengths.push(...cut(value, SENTENCES))
    else if (key === '问题') found.issues.push(...cut(value, SENTENCES))
    else if (key === '薄弱环节') found.issues.push(...cut(value, WORDS))
    else if (key === '缺失字段') found.missing.push(...cut(value, WORDS))
    else if (key === '总评') found.summary = value
    else if (key.startsWith('客观题')) found.stats.push(line)
    else found.suggestions.push(...cut(value, SENTENCES))
  }

  for (const line of cut(text, /[\r\n]+/)) {
    // A failed match yields an empty array, so key and name are undefined and the branches below
    // can test them.
    const [, key, value = ''] = KEYED.exec(line) ?? []
    const [, name, score, desc = ''] = DIMENSION.exec(line) ?? []
    if (QUESTIONS.test(line)) inQuestions = true
    else if (key) {
      inQuestions = false
      file(key, value, line)
    } else if (name && !inQuestions)
      found.dims.push({ name: name.trim(), score: Math.min(100, Number(score)), desc: desc.trim() })
    else found[inQuestions ? 'subBlock' : 'plain'].push(line)
  }
  const { plain: _plain, ...known } = found
  // `length` serves the lists and the summary string alike, so one entry or a non-empty summary is
  // enough.
  return Object.values(known).some(({ length }) => length) ? found : null
}
