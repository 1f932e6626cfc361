/*
 * Holds the choices that describe a case: the style dimensions with their labels, one complete
 * style per difficulty, and the texts for the difficulties. The keys and values come from the
 * API's CaseStyle type, so dimensions and presets speak the same codes.
 */
import type { CaseStyle } from '@/api/consultation'

export type { CaseStyle }
export type Difficulty = 'easy' | 'normal' | 'hard'

/**
 * Where a CaseStyle field is a union of literals, the Record type demands a label for each of its
 * values, so a new value doesn't compile until it is named. Options keep the order in which they
 * are written: typical: '典型' becomes { value: 'typical', label: '典型' }.
 */
const dimension = <Key extends keyof CaseStyle>(
  key: Key,
  label: string,
  options: Record<CaseStyle[Key], string>,
) => ({
  key,
  label,
  options: Object.entries<string>(options).map(([value, name]) => ({ value, label: name })),
})

/**
 * The compiler checks the values within a dimension, but not that every key of CaseStyle has an
 * entry here. A new key has to be added to this list by hand.
 */
export const CASE_STYLE_DIMENSIONS = [
  dimension('typicality', '典型性', {
    typical: '典型',
    subtypical: '轻度不典型',
    atypical: '显著不典型',
  }),
  dimension('stage', '病程阶段', {
    acute: '急性发作期',
    progressive: '进展加重期',
    chronic_stable: '慢性稳定期',
    recovery: '恢复缓解期',
  }),
  dimension('comorbidity', '合并症', {
    none: '无合并症',
    one: '1 个合并症',
    multiple: '多个合并症',
  }),
  dimension('comm_style', '沟通配合度', {
    cooperative: '合作配合',
    verbose: '话痨型',
    reluctant: '寡言/防御',
    elderly_vague: '老年模糊',
    low_literacy: '低文化水平',
  }),
  dimension('emotion', '情绪状态', {
    calm: '平静',
    anxious: '焦虑紧张',
    depressed: '低落抑郁',
    fearful: '恐惧害怕',
    irritable: '易怒烦躁',
    denial: '回避否认',
  }),
  dimension('teaching_focus', '教学侧重', {
    comprehensive: '综合考核',
    history: '病史采集',
    differential: '鉴别诊断',
    urgent: '危急识别',
    communication: '医患沟通',
  }),
]

export const DIFFICULTY_STYLE_PRESETS: Record<Difficulty, CaseStyle> = {
  easy: {
    typicality: 'typical',
    stage: 'acute',
    comorbidity: 'none',
    comm_style: 'cooperative',
    emotion: 'calm',
    teaching_focus: 'comprehensive',
  },
  normal: {
    typicality: 'subtypical',
    stage: 'acute',
    comorbidity: 'one',
    comm_style: 'cooperative',
    emotion: 'anxious',
    teaching_focus: 'comprehensive',
  },
  hard: {
    typicality: 'atypical',
    stage: 'progressive',
    comorbidity: 'multiple',
    comm_style: 'reluctant',
    emotion: 'anxious',
    teaching_focus: 'differential',
  },
}

export const DIFFICULTY_OPTIONS: { value: Difficulty; icon: string; label: string; description: string }[] = [
  { value: 'easy', icon: '🌱', label: '简易', description: '病情典型，症状明显，易于诊断' },
  { value: 'normal', icon: '🌿', label: '普通', description: '病情表现适中，具有代表性' },
  { value: 'hard', icon: '🌳', label: '困难', description: '病情复杂，症状不典型，需要深入分析' },
]

/**
 * Keyed by plain string because it also accepts 'medium', which is no Difficulty and reads the
 * same as 'normal'.
 */
const DIFFICULTY_LABELS: Record<string, string> = {
  easy: '简易',
  normal: '普通',
  medium: '普通',
  hard: '困难',
}
/**
 * An unknown code is shown as it stands, and a missing one gives an empty text.
 */
export const difficultyLabel = (code = '') => DIFFICULTY_LABELS[code] ?? code
