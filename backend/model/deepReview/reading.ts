import type { DeepReview } from '@/api/consultation'
import { listed } from '../../simulator/marks'

/** One line of the trainee with what was right about it and what would have been better. */
export interface Turn {
  line: string
  good: string[]
  improve: string[]
}

/** Something that never came, and the moment where it belonged. */
export interface Gap {
  label: string
  why: string
  /** How an experienced doctor puts it, where there is more to it than the label. */
  words?: string
  /** Index of the turn that it should have followed. */
  after: number
}

/** What a reader of the talk notes down. */
export interface Reading {
  turns: Turn[]
  /** What the trainee does with a point in this scene, and what the points are called. */
  verb: string
  points: string
  /** How many there are. */
  total: number
  gaps: Gap[]
  suggestions: string[]
  comparison: string
  /** Habits to work on, in a few words each. */
  habits: string[]
}

const MOST_AT_ONCE = 2
const MOST_SUGGESTIONS = 4
const MOST_FOCUS = 4

/** Tells at each line what belonged there; whoever left out a lot finds the rest among the missing questions. */
const placed = ({ turns, gaps, verb }: Reading) =>
  turns.map((turn, index): Turn => {
    const here = gaps.filter(({ after }) => after === index).slice(0, MOST_AT_ONCE)
    const better = here.map(
      ({ label, words }, place) =>
        `${place ? '还有' : `这里该${verb}`}「${label}」${words ? `：“${words}”` : ''}`,
    )
    return { ...turn, improve: [...turn.improve, ...better] }
  })

function summaryOf({ turns, points, total, gaps }: Reading) {
  if (!turns.length) return `这次对话里没有你自己说的话，${total} 个${points}都还没有涉及。`
  const covered = total - gaps.length
  const [worst] = gaps
  return [
    `你说了 ${turns.length} 句，${total} 个${points}完成了 ${covered} 个。`,
    worst ? `最该补上的是「${worst.label}」：${worst.why}。` : '要点没有遗漏，可以把力气放在说法和顺序上。',
  ].join('')
}

const sentence = (parts: readonly string[]) =>
  parts.map((part) => (/[。！？]”?$/.test(part) ? part : `${part}。`)).join('')

/** The most important ones first; each further edition goes on where the one before ended. */
function shared(suggestions: readonly string[], edition: number) {
  const pages = Math.ceil(suggestions.length / MOST_SUGGESTIONS)
  const from = pages ? (edition % pages) * MOST_SUGGESTIONS : 0
  return suggestions.slice(from, from + MOST_SUGGESTIONS)
}

export function written(reading: Reading, edition: number): DeepReview {
  const { gaps, suggestions, comparison, habits } = reading
  const [first, ...others] = gaps.map(({ label }) => label)
  return {
    summary: summaryOf(reading),
    per_question: placed(reading)
      .filter(({ good, improve }) => good.length || improve.length)
      .map(({ line, good, improve }) => ({
        question: line,
        good: sentence(good),
        improve: sentence(improve),
      })),
    missing_questions: gaps.map(({ label, why }) => `${label}：${why}`),
    followup_suggestions: shared(suggestions, edition),
    standard_comparison: comparison,
    next_focus: [...(first ? [first] : []), ...habits, ...others].slice(0, MOST_FOCUS),
  }
}

/** Names what a line brought, and why the first of it matters. */
export const credit = (verb: string, found: readonly { label: string; why?: string }[]) =>
  found.length
    ? [
        `${verb}${listed(found.map(({ label }) => `「${label}」`))}${found[0]?.why ? `，${found[0].why}` : ''}`,
      ]
    : []

/** The word that the other side asked back for. */
export const unclearWord = (reply: string) => /『(.+?)』/.exec(reply)?.[1] ?? ''
