import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { CaseFile, Gender, Patient } from './case'
import { likeness, meaningOf, shared, unit, weigh, type Meaning } from './listener/likeness'
import { sections } from './listener/lines'
import { SCENARIOS, type ScenarioKey } from './scenarios'
import { asks as isQuestion } from './scripts/meaning'
import { numerals } from './scripts/urgent'
import type { Topic } from './topics'
import { phrasesOf } from './wording'

/** Works out once for each key what is asked for often. */
function once<Key, Made>(make: (key: Key) => Made) {
  const known = new Map<Key, Made>()
  return (key: Key) => {
    let made = known.get(key)
    if (made === undefined) known.set(key, (made = make(key)))
    return made
  }
}

/** What the doctor may say, in several wordings, and what this person answers. */
export interface Entry {
  asks: readonly string[]
  says: string
  /** Known of the patient himself instead. */
  topic?: Topic
  /** The heading it stands under. */
  part: string
  /** The doctor asks nothing with it: he explains, advises, comforts. Open where both stand together. */
  remark?: boolean | undefined
  /** Stands for a whole message, whatever is told and asked in it. */
  whole?: boolean
  /** Written about this one illness. */
  own?: boolean
  only?: Gender
  /** What may be asked on, each only after this one was answered. */
  follows: Entry[]
  /** The entry that it goes on from. */
  after?: Entry
}

const SCENES: readonly string[] = SCENARIOS.map(({ name }) => name)
/** Under the name of a scene, or "整句", stand whole messages, with all that is told and asked in them. */
const isWhole = (part: string) => part.startsWith('整句') || SCENES.includes(part)
/** Headings under which nobody asks anything. */
const REMARKS = /^大夫的话$| 说$/

/** "抽烟吗 / 烟抽得多不多 = 退休就戒了。", what is asked on below it, set in by two spaces. */
export function entriesIn(text: string) {
  const entries: Entry[] = []
  let part = ''
  for (const row of text.split('\n')) {
    const heading = /^\[(.+)\]$/.exec(row)?.[1]
    if (heading) part = heading
    const [left, says] = row.split(' = ')
    if (heading || !left || !says) continue
    const whole = isWhole(part)
    const gender = /^(?:整句 )?([男女])$/.exec(part)?.[1]
    const only = gender ? { only: gender as Gender } : {}
    const entry: Entry = {
      asks: left.trim().split(' / '),
      says,
      part,
      whole,
      remark: whole ? undefined : REMARKS.test(part),
      follows: [],
      ...only,
    }
    const last = entries.at(-1)
    if (row.startsWith(' ') && last) {
      entry.after = last
      last.follows.push(entry)
    } else entries.push(entry)
  }
  return entries
}

export interface Match {
  entry: Entry
  /** About 1 where it was said in these words. */
  like: number
  /** By this the closest is chosen. */
  rank: number
}

export interface Context {
  /** What was answered last. */
  last?: Entry | undefined
  /** Whatever else was answered in the line before: one may ask on about it too. */
  recent?: readonly Entry[]
  /** It was answered in an earlier line: nobody asks for it at once again, but maybe on. */
  anew?: boolean
  /** True where it surely is a question, false where it surely is none. */
  asks?: boolean | undefined
  /** Has been said already. */
  without?: ReadonlySet<Entry>
  /** Looks for a whole message instead of what a part of it says. */
  whole?: boolean
  /** All that was said at once, not a part of it. */
  complete?: boolean
  /** Something in it is asked. */
  asking?: boolean
  /** What is asked in it, beside what is told. */
  question?: string
}

/** What depends on the patient more than on his case, asked for as in the listener's table. */
const PERSONAL: readonly Topic[] = ['name', 'age', 'day']
const OF_CHILDREN = /孩子|宝宝|小朋友/
const personal = once((child: boolean) =>
  PERSONAL.map((topic): Entry => {
    const lines = sections('history.txt').get(topic) ?? []
    return {
      asks: lines.filter((line) => child || !OF_CHILDREN.test(line)),
      says: '',
      topic,
      part: '',
      remark: false,
      follows: [],
    }
  }),
)

interface Known {
  each: readonly Meaning[]
  /** In the middle of all wordings. */
  centre: Float32Array
}
const meaningsOf = once(({ asks }: Entry): Known => {
  const each = asks.map((one) => meaningOf(one))
  const sum = new Float32Array(each[0]!.at.length)
  for (const { at } of each) at.forEach((one, index) => (sum[index]! += one))
  return { each, centre: unit(sum) }
})
/** The wording of an entry that comes closest. */
export function closestIn(entry: Entry, { at }: Meaning) {
  let text = entry.asks[0]!
  let like = -1
  meaningsOf(entry).each.forEach((one, index) => {
    const near = likeness(one.at, at)
    if (near > like) {
      like = near
      text = entry.asks[index]!
    }
  })
  return { text, like }
}
const saidBy = once(({ says }: Entry) => meaningOf(says))

/** How much each way of coming close counts; found by trying them on talks that a reader had sorted. */
const WEIGHTS = {
  /** The closest wording, the next one, and the middle of all. */
  best: 0.33,
  second: 0.08,
  middle: 0.35,
  /** The same letters: of all that was said, and of both lines. */
  part: 0.13,
  both: 0.12,
  /** In the answer. */
  says: 0.1,
  /** What can be asked in many ways is asked often. */
  many: 0.065,
  /** Under the heading of what was answered last. */
  same: 0.06,
  /** Asked on after it, in the same line and in the next one. */
  on: -0.02,
  anew: 0.05,
  /** The same where the line goes back to it in so many words. */
  back: 0.2,
  /** The same thing once more. */
  again: -0.08,
  /** A remark for a question or the other way round. */
  other: -0.13,
  /** What isn't about the illness. */
  aside: -0.11,
  /** "没有气胸" against "气胸". */
  denied: -0.08,
  /** Not known yet against known. */
  open: -0.15,
  /** Written for just this illness. */
  own: 0.1,
  /** Written as a whole message. */
  whole: 0.1,
  /** How much of a wording was said, clause by clause. */
  said: 0.3,
  /** The answer takes up words of a wording that nobody has said. */
  knows: -0.2,
}
/** The same where a line gets one answer: the middle of all wordings counts most, and the question before what is told. */
const RANKS = {
  middle: 1.5,
  other: -0.26,
  question: 0.6,
  answer: 0.5,
  /** Where something is asked: about the illness, and in few wordings, whose middle is never as close. */
  own: 0.2,
  few: 0.2,
}
const MEASURES = /(\d+(?:\.\d+)?) ?(毫升|ml|毫克|mg|度|次|天|小时|公斤|斤|厘米|单位|片|个月|周)?/g
const measures = (text: string) =>
  [...numerals(text).matchAll(MEASURES)].map(([, count = '', unit]) => ({ count, unit }))
/** "低于92叫二线" */
const limitsIn = (text: string) =>
  [
    ...numerals(text)
      .replace(/(\d)度(?=\d)/g, '$1.')
      .matchAll(/(?:低于|高于|超过|不到|大于|小于|掉到|过)(\d+(?:\.\d+)?)/g),
  ].map(([, limit]) => limit)
/** "八百，我接着记" to somebody who has just told of 600. */
function disagrees(text: string, says: string) {
  const limits = limitsIn(text)
  const others = limitsIn(says)
  if (limits.length && others.length && !others.some((one) => limits.includes(one))) return true
  const told = measures(text)
  const repeats = /^\D?\d/.test(numerals(says))
  return measures(says).some(
    ({ count, unit }, at) =>
      !told.some((one) => one.count === count) &&
      told.some((one) => (unit ? one.unit === unit : repeats && !at)),
  )
}

/** Goes back to what was just told. */
const BACK = /那(一)?(次|回|时候?|会儿?|阵)|当时|后来/
const DENIES = /没(?!关系|事|问题)|无(?!创)|未(?!来)|不(?!过|是很|太|错|好意思|用担心)|阴性|否认|排除|正常/
/** "结果还没回" is no result. */
export const PENDING =
  /没(有|来得及)?.{0,3}(?=(去)?(查|做|出|报|回|拍|抽|带|问|测|量|送|看|复查))(?!.{0,3}(事|异常|问题))|未(回|查|报|问)|等(结果|报告)|漏了?(查|问|做|报)|忘(了|记)?(去)?(问|查|做|抽|量|看)|(问|查)得不|没(考虑|想)到|(去|再)补(问|查)|还没|待(查|回|报)/
const isPending = once(({ asks }: Entry) => asks.filter((one) => PENDING.test(one)).length * 3 > asks.length)

/** Whether a whole message ends by asking something, however it is worded. */
const endsAsking = once(({ asks }: Entry) => asks.every((text) => isQuestion(phrasesOf(text).at(-1)!)))

/** How close an entry comes, and which of its wordings. Looked at thousands of times for each line. */
function closeTo({ at }: Meaning, entry: Entry) {
  const { each, centre } = meaningsOf(entry)
  let place = 0
  let first = -1
  let second = -1
  for (let one = 0; one < each.length; one++) {
    const like = likeness(each[one]!.at, at)
    if (like > first) {
      second = first
      first = like
      place = one
    } else if (like > second) second = like
  }
  const middle = likeness(centre, at)
  const like =
    WEIGHTS.best * first +
    WEIGHTS.second * (each.length > 1 ? second : first) +
    WEIGHTS.middle * middle +
    WEIGHTS.many * Math.log(each.length)
  return { entry, like, middle, wording: each[place]!, words: entry.asks[place]! }
}

/** Where each clause of a text stands. */
const clausesIn = (text: string, whole: Meaning) => {
  const clauses = phrasesOf(text)
  return clauses.length > 1 ? clauses.map((clause) => meaningOf(clause).at) : [whole.at]
}
const clausesOf = once((entry: Entry) => {
  const { each } = meaningsOf(entry)
  return entry.asks.map((one, at) => clausesIn(one, each[at]!))
})
/** Of the wording that says least beyond the line, the clause that is farthest from it. */
const saidOf = (entry: Entry, line: readonly Float32Array[]) =>
  clausesOf(entry).reduce((most, clauses) => {
    const least = clauses.reduce(
      (low, clause) =>
        Math.min(
          low,
          line.reduce((best, one) => Math.max(best, likeness(one, clause)), -1),
        ),
      1,
    )
    return Math.max(most, least)
  }, -1)

/** How close each clause has to come to one of the other line: what was typed to what is written down, and back. */
const SAME = [0.7, 0.5] as const
/** Whether somebody has written down a message with just these clauses, in whatever order. */
const saysJust = (entry: Entry, line: readonly Float32Array[]) => {
  const meets = (one: readonly Float32Array[], other: readonly Float32Array[], least: number) =>
    one.every((clause) => other.some((near) => likeness(clause, near) >= least))
  return clausesOf(entry).some((clauses) => meets(line, clauses, SAME[0]) && meets(clauses, line, SAME[1]))
}

const wordsOf = once((entry: Entry) => new Set(meaningsOf(entry).each.flatMap(({ grams }) => [...grams])))
const takenUp = once((entry: Entry) => {
  const words = wordsOf(entry)
  return saidBy(entry).grams.filter((gram) => words.has(gram))
})
/** How much of the answer repeats what the line doesn't have. */
const knows = (entry: Entry, { grams }: Meaning) => {
  const said = new Set(grams)
  return weigh(takenUp(entry).filter((gram) => !said.has(gram))) / (weigh(saidBy(entry).grams) || 1)
}

/** Looked at more closely. */
const NEAREST = 20
const nearest = (entries: readonly Entry[], meaning: Meaning) =>
  entries
    .map((entry) => closeTo(meaning, entry))
    .sort((one, other) => other.like - one.like)
    .slice(0, NEAREST)

/** Everything that one person can answer. */
export class Sheet {
  /** A talk is replayed with every new line, so nothing is looked for twice. */
  private readonly found = new Map<string, readonly Match[]>()
  private readonly nearby = new Map<string, ReturnType<typeof nearest>>()
  private readonly parts: readonly Entry[]
  private readonly wholes: readonly Entry[]

  constructor(
    readonly entries: readonly Entry[],
    /** Of the illness: spoken out only to a doctor who has said them. */
    private readonly names: readonly string[] = [],
  ) {
    this.parts = entries.filter((entry) => !entry.whole)
    this.wholes = entries.filter((entry) => entry.whole)
  }

  /** The nearest entries, whatever the talk is about: that is only weighed afterwards. */
  private near(text: string, meaning: Meaning, whole: boolean) {
    const key = `${whole}|${text}`
    let near = this.nearby.get(key)
    if (!near) {
      if (this.nearby.size > 3000) this.nearby.clear()
      this.nearby.set(key, (near = nearest(whole ? this.wholes : this.parts, meaning)))
    }
    return near
  }

  /** What was written down for a message with just these clauses. */
  message(text: string, fits: (asked: string) => boolean): Match | null {
    const meaning = meaningOf(text)
    const clauses = clausesIn(text, meaning)
    const near = this.near(text, meaning, true).find(
      ({ entry }) => saysJust(entry, clauses) && fits(entry.asks[0]!) && !this.tells(entry, text),
    )
    return near ? { ...near, rank: near.like } : null
  }

  /** The closest of what was written down for whole messages. */
  messages(text: string, count: number): Match[] {
    return this.known(text, { whole: true, complete: true }).slice(0, count)
  }

  /** The entry that comes closest to what was said. */
  find(text: string, context: Context = {}): Match | null {
    return this.known(text, context).find(({ entry }) => !context.without?.has(entry)) ?? null
  }

  private known(text: string, context: Context) {
    const { asks, anew, last, recent, whole, complete } = context
    const before = recent?.map(({ says }) => says).join()
    const key = [whole, complete, asks, anew, last?.asks[0], last?.says, before, text].join('|')
    let matches = this.found.get(key)
    if (!matches) {
      if (this.found.size > 3000) this.found.clear()
      this.found.set(key, (matches = this.closest(text, context)))
    }
    return matches
  }

  /** The illness by its name, to a doctor who hasn't said it. */
  private tells = ({ says }: Entry, text: string) =>
    this.names.some((name) => says.includes(name) && !text.includes(name))

  /** The nearest entries, the closest first. */
  private closest(
    text: string,
    { last, recent = [], asks, anew, whole = false, complete, asking, question }: Context,
  ): Match[] {
    const meaning = meaningOf(text)
    const answered = [...(last ? [last] : []), ...recent].map((entry) => entry.after ?? entry)
    const follows = [...new Set(answered)].flatMap((entry) => entry.follows)
    const pending = PENDING.test(text)
    const tells = asks === false || asking === false
    const matches: Match[] = []
    const near = [...this.near(text, meaning, whole), ...nearest(follows, meaning)]
      .sort((one, other) => other.like - one.like)
      .slice(0, NEAREST)
    const denies = DENIES.test(text)
    const back = last && BACK.test(text) ? WEIGHTS.back : 0
    const within = complete ? clausesIn(text, meaning) : []
    const asked = question ? meaningOf(question) : null
    for (const { entry, like: close, middle, wording, words } of near) {
      if (this.tells(entry, text)) continue
      if (tells && disagrees(text, entry.says)) continue
      const { part, both } = shared(meaning, wording)
      const other =
        (asks !== undefined && asks === entry.remark) || (asking === false && whole && endsAsking(entry))
      const like =
        close +
        WEIGHTS.part * part +
        WEIGHTS.both * both +
        WEIGHTS.says * shared(meaning, saidBy(entry)).part +
        (last && entry.part === last.part ? WEIGHTS.same + back / 2 : 0) +
        (entry.after ? back + (anew ? WEIGHTS.anew : WEIGHTS.on) : 0) +
        (anew && entry === last ? WEIGHTS.again : 0) +
        (other ? WEIGHTS.other : 0) +
        (tells && denies !== DENIES.test(words) ? WEIGHTS.denied : 0) +
        (entry.own ? WEIGHTS.own : 0) +
        (entry.whole ? WEIGHTS.whole : 0) +
        (tells && pending !== isPending(entry) ? WEIGHTS.open : 0) +
        (entry.topic ? WEIGHTS.aside : 0) +
        (complete ? WEIGHTS.said * saidOf(entry, within) + WEIGHTS.knows * knows(entry, meaning) : 0)
      const rank = complete
        ? like +
          RANKS.middle * middle +
          (other ? RANKS.other : 0) +
          (asking ? (entry.own ? RANKS.own : 0) + RANKS.few / entry.asks.length : 0) +
          (asked
            ? RANKS.question * closestIn(entry, asked).like + RANKS.answer * shared(asked, saidBy(entry)).part
            : 0)
        : like
      if (like > 0) matches.push({ entry, like, rank })
    }
    return matches.sort((one, other) => other.rank - one.rank)
  }
}

export const CASES = join(import.meta.dirname, '../seed/cases')
/** What stands in "sheets/d101.txt". */
export const read = (path: string) => entriesIn(readFileSync(join(CASES, path), 'utf8'))

const COLLEAGUES = ['同事 问', '汇报 说']
/** What of the lines about an illness can be said in a scene. */
const HEARD: Partial<Record<ScenarioKey, readonly string[]>> = {
  ward_round: COLLEAGUES,
  case_discussion: COLLEAGUES,
  referral: COLLEAGUES,
  handover: ['同事 问', '交班 说'],
  informed_consent: ['谈话 问', '谈话 说'],
  discharge: ['出院 问', '出院 说'],
  emergency: ['抢救 问', '抢救 说'],
  procedure: ['手术 问', '手术 说'],
}
/** Illnesses that members name themselves have none. */
const ward: ReadonlySet<string> = new Set(readdirSync(join(CASES, 'ward')))
const ofIllness = once((id: string) =>
  ward.has(`${id}.txt`) ? read(`ward/${id}.txt`).map((entry) => ({ ...entry, own: true })) : [],
)

const scenes = once((scenario: ScenarioKey) => {
  const heard = [...(HEARD[scenario] ?? []), SCENARIOS.find(({ key }) => key === scenario)!.name]
  const general = read(`sheets/scene-${scenario}.txt`).map((entry) => ({ ...entry, remark: undefined }))
  return once((id: string) => {
    const own = ofIllness(id).filter(({ part }) => heard.includes(part))
    return new Sheet([...own, ...general])
  })
})
/** What relatives and colleagues say in a scene: of this illness, and of whatever comes up with every one. */
export const sheetIn = (scenario: ScenarioKey, { id }: Pick<CaseFile, 'id'>) => scenes(scenario)(id)

const ofPatients = once((name: string) => read(`sheets/${name}.txt`))
const sheets = new Map<string, Sheet>()
export function sheetOf(
  { id, sheet: name = id, child = false, disease, also }: CaseFile,
  { gender }: Pick<Patient, 'gender'>,
) {
  const key = [name, gender, disease].join(' ')
  let sheet = sheets.get(key)
  if (!sheet) {
    const own = [...ofPatients(name), ...personal(child)].filter(({ only }) => !only || only === gender)
    sheets.set(key, (sheet = new Sheet(own, [disease, ...also])))
  }
  return sheet
}
