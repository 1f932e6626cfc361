/*
 * Turns a marking result of loosely known shape into rows and lists that can be shown. Both
 * exported functions take the same object and read it defensively: dimensionRows scans its entries
 * for objects with a score or comment, while listGroups looks up a fixed set of keys and passes
 * their entries through itemOf. Whatever has an unexpected type becomes an empty text, a null
 * score or no entry at all, so nothing here throws on it.
 */
import type { Tone } from './tones'

type Evaluation = Record<string, unknown>
const isObject = (value: unknown): value is Evaluation =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
const words = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : ''

const DIMENSIONS = new Map([
  ['information_completeness', '信息完整性'],
  ['information_accuracy', '信息准确性'],
  ['logical_flow', '问诊逻辑'],
  ['clinical_relevance', '临床相关性'],
  ['diagnosis_accuracy', '诊断准确性'],
  ['structure_completeness', '结构完整性'],
  ['content_accuracy', '内容准确性'],
  ['normative_writing', '书写规范性'],
])

export interface DimensionRow {
  key: string
  label: string
  score: number | null
  comment: string
}

/** Whatever the evaluation scores or comments on, under the names that it brings along. */
export function dimensionRows(evaluation: Evaluation): DimensionRow[] {
  const meta = Array.isArray(evaluation.dimensions_meta) ? evaluation.dimensions_meta : []
  // An entry without a name maps its key to itself, and since this map is asked before DIMENSIONS,
  // such a key shows raw even where a built-in label exists.
  const names = new Map(
    meta.filter(isObject).map(({ key, name }) => [words(key), words(name) || words(key)] as const),
  )
  return Object.entries(evaluation).flatMap(([key, value]) => {
    // A plain number such as total_score: 80 is dropped here, and so is an object like { key_hit:
    // 3 } that has neither property.
    if (key === 'dimensions_meta' || !isObject(value) || !('score' in value || 'comment' in value)) return []
    const { score, comment } = value
    return {
      key,
      label: names.get(key) ?? DIMENSIONS.get(key) ?? key,
      score: typeof score === 'number' ? score : null,
      comment: typeof comment === 'string' ? comment : '',
    }
  })
}

/**
 * The order of these rows is the order of the groups on display, whatever order the evaluation
 * has.
 */
const LISTS: Array<[key: string, title: string, tone: Tone]> = [
  ['strengths', '✅ 做得好的地方', 'green'],
  ['key_issues', '⚠️ 主要问题', 'red'],
  ['weak_areas', '⚠️ 薄弱知识领域', 'red'],
  ['error_analysis', '🔍 错题剖析', 'red'],
  ['missing_fields', '📌 缺失内容', 'amber'],
  ['knowledge_points', '🎯 知识点掌握', 'grey'],
  ['improvement_suggestions', '💡 改进建议', 'blue'],
]

export interface EvaluationItem {
  title?: string
  body?: string
  advice?: string
  /** Of a knowledge point: how much of it is mastered, and "3/6". */
  mastery?: number
  count?: string
}

function itemOf(item: unknown): EvaluationItem {
  if (!isObject(item)) return { body: words(item) }
  // The first matching property decides the shape. With correct 3, total 6 and mastery 0.5 the
  // item gets count "3/6" and mastery 50, a percentage.
  if ('point' in item)
    return {
      title: words(item.point),
      count: `${Number(item.correct) || 0}/${Number(item.total) || 0}`,
      mastery: 100 * (typeof item.mastery === 'number' ? item.mastery : 0),
    }
  if ('area' in item) return { title: words(item.area), body: words(item.description) }
  if ('question_id' in item)
    return {
      title: `第 ${words(item.question_id)} 题`,
      body: words(item.reason),
      advice: words(item.suggestion),
    }
  return {}
}

/** Praise, problems and advice, each list that holds anything. */
export function listGroups(evaluation: Evaluation) {
  return LISTS.flatMap(([key, title, tone]) => {
    const given = evaluation[key]
    // Empty strings, null and objects of unknown shape end up without title and body and are
    // dropped here.
    const items = (Array.isArray(given) ? given : []).map(itemOf).filter((item) => item.title || item.body)
    return items.length ? [{ key, title, tone, items }] : []
  })
}
