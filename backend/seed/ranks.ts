/**
 * Holds the ladder of ranks by credits, the breadth of practice that a rank asks for besides, and
 * the exchanges that a level opens. BREADTH is keyed by rank_code, and the level of an exchange
 * refers to rank_level, so both must follow changes to the ranks. The first rank has no entry in
 * BREADTH, and a lookup for it gives undefined.
 */
export interface Rank {
  rank_code: string
  rank_level: number
  rank_name: string
  color_theme: string
  credit_range: { min: number; max: number | null }
  description: string
}

const rank = (
  rank_level: number,
  rank_code: string,
  rank_name: string,
  credits: [number, number | null],
  colors: [string, string],
  description: string,
): Rank => ({
  rank_code,
  rank_level,
  rank_name,
  color_theme: `linear-gradient(135deg, ${colors[0]}, ${colors[1]})`,
  credit_range: { min: credits[0], max: credits[1] },
  description,
})

/**
 * The ranges join without a gap for whole credits: 199 ends the first rank and 200 begins the
 * second. Moving one limit means changing two rows. A null maximum leaves the last rank open.
 */
export const ranks: Rank[] = [
  rank(1, 'yi_tu', '医徒', [0, 199], ['#8B7355', '#A0826D'], '新手入门，夯实基础'),
  rank(2, 'yi_gong', '医工', [200, 799], ['#228B22', '#32CD32'], '勤学苦练，渐入佳境'),
  rank(3, 'yi_shi', '医师', [800, 1999], ['#4169E1', '#6495ED'], '独当一面，沉着应诊'),
  rank(4, 'shen_yi_chuan_ren', '神医传人', [2000, 4999], ['#9932CC', '#BA55D3'], '融会贯通，传承仁术'),
  rank(5, 'yun_qi_zhou', '云岐舟', [5000, null], ['#FFD700', '#FFA500'], '登峰造极，济世渡人'),
]

/**
 * The constant assertion keeps the module name as a literal, so the module tells the two kinds of
 * requirement apart in BREADTH.
 */
const talks = (kinds: number) =>
  ({ module: 'consultation', kinds, description: `练过 ${kinds} 种临床场景` }) as const
const documents = (kinds: number) =>
  ({ module: 'medical_record', kinds, description: `写过 ${kinds} 种病历文书` }) as const

/** What a rank takes besides credits: breadth. */
export const BREADTH: Record<string, ReadonlyArray<ReturnType<typeof talks | typeof documents>>> = {
  yi_gong: [talks(2)],
  yi_shi: [talks(4), documents(2)],
  shen_yi_chuan_ren: [talks(8), documents(8)],
  yun_qi_zhou: [talks(10), documents(14)],
}

export interface ExchangeOption {
  type: string
  name: string
  /** The level that opens it. */
  level: number
  system_credits_per_unit: number
  /** Continuing education credits in a year; null without a limit. */
  max_exchange: number | null
}

/**
 * Level 2 is the rank "yi_gong"; nothing here opens at level 1.
 */
export const exchangeOptions: ExchangeOption[] = [
  { type: 'city', name: '市级继教学分', level: 2, system_credits_per_unit: 50, max_exchange: 5 },
  { type: 'province', name: '省级继教学分', level: 3, system_credits_per_unit: 100, max_exchange: 10 },
  { type: 'nation', name: '国家级继教学分', level: 4, system_credits_per_unit: 200, max_exchange: 10 },
  { type: 'self_study', name: '自学类继教学分', level: 5, system_credits_per_unit: 100, max_exchange: null },
]
