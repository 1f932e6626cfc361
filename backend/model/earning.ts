import type { CreditRecord, NewCredit } from './credits'

export type CreditModule = 'consultation' | 'medical_record' | 'exam' | 'other'

interface Rule {
  type: string
  amount: number
  /** The least score. */
  from?: number
  /** So many times a day, else once for each kind. */
  daily?: number
}

/** What training earns; the credit centre tells people the same. */
const RULES = {
  consultation: [
    { type: 'basic', amount: 10, from: 60, daily: 5 },
    { type: 'extra', amount: 15, from: 85, daily: 3 },
    { type: 'first_time', amount: 20 },
  ],
  medical_record: [
    { type: 'basic', amount: 15, from: 60, daily: 5 },
    { type: 'extra', amount: 20, from: 85, daily: 3 },
    { type: 'first_time', amount: 20 },
  ],
  paper: [
    { type: 'basic', amount: 15, daily: 3 },
    { type: 'extra', amount: 20, from: 90, daily: 2 },
  ],
  questions: [{ type: 'daily_goal', amount: 10, from: 20, daily: 1 }],
  wrong_questions: [{ type: 'basic', amount: 5, daily: 2 }],
  medical_qc: [{ type: 'basic', amount: 5, daily: 2 }],
} satisfies Record<string, Rule[]>

export interface Finished {
  what: keyof typeof RULES
  /** Of what was finished: the same thing earns once. */
  id?: string
  /** As the list of credits calls it. */
  title: string
  /** Out of 100 as pages show it; for `questions` how many were answered today. */
  score?: number | null
  /** The name of the scenario or document type; the first of each kind earns more. */
  kind?: string
}

const moduleOf = (what: Finished['what']): CreditModule =>
  what === 'consultation' || what === 'medical_record' ? what : 'exam'

/** The lines that something finished adds to a person's ledger, of which `own` is what it holds so far. */
export function rewards(own: readonly CreditRecord[], done: Finished, at: string): NewCredit[] {
  const { what, id, title, score, kind } = done
  const alike = own.filter((one) => one.what === what)
  if (id && alike.some((one) => one.about === id)) return []
  const day = new Date(at).setHours(0, 0, 0, 0)
  const rules: Rule[] = RULES[what]
  return rules.flatMap(({ type, amount, from = 0, daily }) => {
    const before = alike.filter((one) => one.credit_type === type)
    const spent = daily
      ? before.filter(({ created_at }) => Date.parse(created_at) >= day).length >= daily
      : !kind || before.some((one) => one.kind === kind)
    if (spent || (score ?? 0) < from) return []
    const description = daily ? title : `首次完成「${kind}」`
    return {
      module: moduleOf(what),
      credit_type: type,
      amount,
      description,
      created_at: at,
      what,
      about: id,
      kind,
    }
  })
}
