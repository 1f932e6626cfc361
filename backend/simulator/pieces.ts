import { isAsked, type Clause } from './listener/hear'
import type { Word } from './listener/words'
import type { Entry, Match } from './sheet'

interface Part {
  text: string
  words?: readonly Word[]
}
/** A part of a line that gets one answer. */
export interface Piece<One extends Part = Clause> {
  text: string
  clauses: readonly One[]
  match: Match | null
}

/** Joins two questions in one clause: "输过血或者做过手术没有". */
const JOINS = /(?<=[^，]{2})(或者是?|或是|或|、|和|跟|以及|还有)(?=[^，]{2})/
/** Said after something, not for itself. */
const TAG =
  /^(这个|这样|那|你|您)?(好不?好?|行不?行?|可以|成不?|中不|能做到|能行|记住了?|记得住|明白了?|听明白了?|听懂了?|清楚了?|知道了?|晓得了?|同意|听见了?|会了|看行|看可以|能坚持|可以坚持|能配合)(吧|吗|嘛|没|不|没有)?$/
/** "我敲敲您的腰，疼就说": the cry has said it. */
const TELL_ME =
  /^(要是|如果)?(觉得)?(有点)?(疼|痛|不舒服|难受)(了|的话|了的话)?(你|您)?(就|请|马上|赶紧)?(跟我|和我)?(说|告诉我?|喊|吭|叫)/
/** Gives the reason for what was said before it. */
const REASON =
  /^(这个?|因为这个?)?(也)?(关系到|会?影响|免得|省得|以免|跟.{1,8}有关系?$|是为了|对.{1,8}(很|挺)?重要)/
/** Only begins: "因为要拍片，有没有怀孕？", "除了腿上，别的地方还有吗？" */
const BEGINS =
  /^(因为|由于|除了|为了|虽然|既然|考虑到|关于|如果|要是|万一)|(的话|之后|以后|的时候|之前|方面|那会儿?|那阵子?|那段时间|除了.{1,6}的)$/
const WIDEST = 4
/** So many ways to take a line apart are followed. */
const KEPT = 6
/** What it costs to take parts together, to take questions together that have answers of their own, and to end with a beginning. */
const TOGETHER = 0.03
const SEVERAL = 0.2
const OPEN = 0.2
/** From here on a part surely has an answer of its own. */
const OWN = 0.77
/** From here on it would be missed. */
const LOST = 0.65

/** Says nothing without the rest: "您妈妈" of "您妈妈或者姐妹有没有关节变形的". */
const BARE =
  /^(您|你)?(的)?(跟|和|是)?(我|您|你|他|她|爸爸?|妈妈?|父亲|母亲|父母|兄弟|姐妹|兄弟姐妹|孩子|家里人?|家属|单位|公司|工作上?|学校|宿舍|厂里头?|屋里头?|班上|身边|周围|朋友|同事|邻居)(里头?|里面|上|中间)?$/

interface Atom<One> {
  text: string
  /** What stands between it and the one before. */
  join: string
  clause: One[]
  weight: number
}
/** "有心脏病高血压吗" names two things without a word between them. */
function partsOf({ text, words }: Part) {
  // Colleagues speak in longer phrases than patients are asked in.
  if (!words) return [text]
  const split = text.split(JOINS)
  const parts = split.some((part, at) => at % 2 === 0 && BARE.test(part)) ? [text] : split
  const named = words.filter(({ kind }) => kind === 'illness').map((word) => text.indexOf(word.text))
  const ends = [...new Set(named.slice(1).filter((at) => at > 1))].sort((one, other) => one - other)
  if (parts.length > 1 || !ends.length) return parts
  return [0, ...ends].flatMap((at, index) => [...(index ? [''] : []), text.slice(at, ends[index])])
}

/** "要是高烧不退、老是吐，半夜也要来" is one warning, whatever it names. */
const WARNS = /^.{0,12}(要是|如果|万一|一旦)/
const CALLS = /来|找|叫|打|急诊|告诉|停/

function atomsOf<One extends Part>(clauses: readonly One[]) {
  const atoms: Atom<One>[] = []
  let warning: Atom<One> | null = null
  for (const clause of clauses) {
    const last = atoms.at(-1)
    // "先抗感染，还是现在就切" is one question.
    if (last && /^还是(?!有|会|很|老|那|觉得|没|不)/.test(clause.text)) {
      last.text += `，${clause.text}`
      last.clause.push(clause)
      continue
    }
    if (last?.clause[0]?.text === clause.text) {
      last.clause.push(clause)
      continue
    }
    if (warning) {
      warning.text += `，${clause.text}`
      warning.clause.push(clause)
      if (CALLS.test(clause.text)) warning = null
      continue
    }
    const warns = WARNS.test(clause.text) && !CALLS.test(clause.text) && isWarning(clauses, clause)
    if (warns) {
      atoms.push((warning = { text: clause.text, join: '，', clause: [clause], weight: 1 }))
      continue
    }
    const parts = partsOf(clause)
    const weight = 2 / (parts.length + 1)
    const own = [clause]
    parts.forEach((text, at) => {
      if (at % 2) return
      atoms.push({ text, join: parts[at - 1] ?? '，', clause: own, weight })
    })
  }
  return atoms
}

/** Whether a later clause tells what to do then, and none asks. */
const isWarning = (clauses: readonly Part[], from: Part) => {
  const rest = clauses.slice(clauses.indexOf(from) + 1)
  const calls = rest.findIndex(({ text }) => CALLS.test(text))
  return calls >= 0 && !rest.slice(0, calls + 1).some(({ text }) => /[吗呢么]$|什么|谁|怎么/.test(text))
}

/** What comes closest to a part of a line, after the part before it. */
export type Find<One> = (
  text: string,
  before: string,
  clauses: readonly One[],
  without?: ReadonlySet<Entry>,
) => Match | null

/** The ways to take a line apart, best first: each piece comes as close as possible to something that can be answered. */
export function waysOf<One extends Part>(clauses: readonly One[], find: Find<One>) {
  const atoms = atomsOf(clauses)
  const ways: { pieces: Piece<One>[]; worth: number }[][] = [[{ pieces: [], worth: 0 }]]
  const alone: (Match | null)[] = []
  for (let end = 1; end <= atoms.length; end++) {
    const found = []
    for (let start = end - 1; start >= Math.max(0, end - WIDEST); start--) {
      const own = atoms.slice(start, end)
      const text = own.map((one, at) => (at ? one.join : '') + one.text).join('')
      const within = [...new Set(own.flatMap(({ clause }) => clause))]
      const match = find(text, atoms[start - 1]?.text ?? '', within)
      if (own.length === 1) alone[start] = match
      const weight = own.reduce((sum, one) => sum + one.weight, 0)
      // Two questions that each have an answer are two, though one answer comes close to both.
      const each = alone.slice(start, end)
      const apart = own.length > 1 && (severalIn(each) || losesOne(match, own, each))
      const open = end < atoms.length && BEGINS.test(own.at(-1)!.text) ? OPEN : 0
      const like =
        (match?.like ?? 0) * weight - (apart ? SEVERAL * weight : (own.length - 1) * TOGETHER) - open
      for (const before of ways[start]!)
        found.push({
          pieces: [...before.pieces, { text, clauses: within, match }],
          worth: before.worth + like,
        })
    }
    ways.push(found.sort((one, other) => other.worth - one.worth).slice(0, KEPT))
  }
  return ways.at(-1)!.map(({ pieces, worth }) => ({
    worth,
    pieces: pieces.filter(
      ({ text }, at) => !at || !(TAG.test(text) || REASON.test(text) || TELL_ME.test(text)),
    ),
  }))
}
/** The best of them. */
export const piecesOf = <One extends Part>(clauses: readonly One[], find: Find<One>) =>
  waysOf(clauses, find)[0]!.pieces

/** "能躺平吗，脚肿过吗": whether the answer to both is only the answer to one of them. */
const losesOne = (match: Match | null, parts: readonly Atom<Part>[], matches: readonly (Match | null)[]) =>
  matches.some((one) => one?.entry === match?.entry) &&
  matches.some(
    (one, at) => one && one.entry.says !== match?.entry.says && one.like > LOST && isAsked(parts[at]!.text),
  )

/** Whether each part by itself is surely meant, and no two mean the same. */
const severalIn = (matches: readonly (Match | null)[]) =>
  matches.every((one) => one && one.like > OWN) &&
  new Set(matches.map((one) => one?.entry.says)).size === matches.length
