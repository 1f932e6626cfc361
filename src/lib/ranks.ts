interface Rank {
  name: string
  icon: string
  /** Fills the rank's card or badge behind the icon. */
  gradient: string
}

const rank = (name: string, icon: string, from: string, to: string): Rank => ({
  name,
  icon,
  gradient: `linear-gradient(135deg, ${from} 0%, ${to} 100%)`,
})

const ENTRY = rank('医徒', '🌱', '#8B7355', '#A0826D')

/** The five ranks from the first up. */
const RANKS = new Map([
  ['yi_tu', ENTRY],
  // without the variation selector some phones draw the tools as a plain letter
  ['yi_gong', rank('医工', '\u2692\uFE0F', '#228B22', '#32CD32')],
  ['yi_shi', rank('医师', '💊', '#4169E1', '#6495ED')],
  ['shen_yi_chuan_ren', rank('神医传人', '🌟', '#9932CC', '#BA55D3')],
  ['yun_qi_zhou', rank('云岐舟', '👑', '#FFD700', '#FFA500')],
])

type Code = string | null | undefined

const rankOf = (code: Code) => RANKS.get(code ?? '') ?? ENTRY

export const isRankCode = (code: unknown): code is string => RANKS.has(code as string)

// Each takes a rank code; one that isn't known counts as the first rank.
export const RANK_NAMES = (code: Code) => rankOf(code).name
export const RANK_ICONS = (code: Code) => rankOf(code).icon
export const RANK_GRADIENTS = (code: Code) => rankOf(code).gradient

/** The gradient as a ground for text: a little darker, but for the gold one, whose text is dark itself. */
export function RANK_GROUNDS(code: Code) {
  const gradient = RANK_GRADIENTS(code)
  return code === 'yun_qi_zhou'
    ? { background: gradient, color: '#3f2d0a' }
    : { background: `linear-gradient(#00000059, #00000059), ${gradient}`, color: '#fff' }
}
