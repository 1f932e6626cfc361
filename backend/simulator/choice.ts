import { isAsked, type Clause } from './listener/hear'
import { likeness, meaningOf, shared, type Meaning } from './listener/likeness'
import { waysOf, type Find, type Piece } from './pieces'
import { closestIn, type Entry, type Match } from './sheet'
import { phrasesOf } from './wording'

/** A way to answer a line: what it is taken for, piece by piece. */
interface Way {
  pieces: readonly Piece[]
  /** How much closer the pieces come to the sheet than those of the closest way; never above 0. */
  worth: number
}

/** So many of the closest ways are looked at whole, and so many with single pieces taken for something else. */
const LEFT_OUT = 3
const MISTAKEN = 2
const OTHERS = 3

/** Other ways: a part left out, since nobody needs an answer to it, or taken for what comes next closest. */
function waysToAnswer(closest: readonly Way[], find: Find<Clause>) {
  const ways = new Map<string, Way>()
  const add = (pieces: readonly Piece[], worth: number) => {
    const known = pieces.filter(({ match }) => match)
    const key = known.map(({ match }) => match!.entry.says).join('|')
    if (known.length && !ways.has(key)) ways.set(key, { pieces: known, worth })
  }
  const best = closest[0]!.worth
  add(plainly(closest[0]!.pieces), 0)
  for (const { pieces, worth } of closest) add(pieces, worth - best)
  for (const { pieces, worth } of closest.slice(0, LEFT_OUT)) {
    add(
      pieces.filter(({ text }) => isAsked(text)),
      worth - best,
    )
    for (const piece of pieces) {
      add([piece], worth - best)
      add(
        pieces.filter((one) => one !== piece),
        worth - best,
      )
    }
  }
  for (const { pieces, worth } of closest.slice(0, MISTAKEN)) {
    const changes = pieces.flatMap((piece, at) =>
      othersFor(piece, pieces[at - 1]?.text ?? '', find).map((match) => ({
        at,
        piece: { ...piece, match },
        lost: piece.match!.like - match.like,
      })),
    )
    changes.sort((one, other) => one.lost - other.lost)
    const changed = (...some: typeof changes) =>
      pieces.map((piece, at) => some.find((one) => one.at === at)?.piece ?? piece)
    for (const one of changes) {
      add(changed(one), worth - best - one.lost)
      add([one.piece], worth - best - one.lost)
    }
    for (const one of changes.slice(0, 4))
      for (const two of changes.slice(0, 4))
        if (one.at < two.at) add(changed(one, two), worth - best - one.lost - two.lost)
  }
  return [...ways.values()]
}

/** "所以要问一下", "有的药伤肝": why something is asked, or that it will be. */
const LEADS =
  /(得|要|想|所以|多|先|再|来)问|问(一下|一句|这|清楚|得|您几|你几)|^(我|这)?(首先|主要)?(想到|怀疑|担心|怕)|排除|提前知道|先确认|得知道|^(有的|有些|好多|很多)(人|药)|^我是说|^不好意思|^不着急|^别着急/
/** How close a part has to come beside something clearer, and where nothing was asked. */
const BESIDE = 0.65
const TOLD = 0.8
/** What comes so close is meant and typed just so. */
export const OWN_WORDS = 0.95

/** What comes close enough to want an answer. */
function plainly(pieces: readonly Piece[]) {
  const most = Math.max(...pieces.map(({ match }) => match?.like ?? 0))
  const asking = pieces.some(({ text }) => isAsked(text))
  const takesUp = !asking && pieces.some(({ match }) => match?.entry.remark && match.like >= BESIDE)
  return pieces.filter(({ text, match, clauses }) => {
    const like = match?.like ?? 0
    if (like === most) return true
    if (takesUp && !match?.entry.remark && like < OWN_WORDS) return false
    if (asking && !isAsked(text) && LEADS.test(text)) return false
    return like >= (!isAsked(text) && clauses.every(({ act }) => act === 'tell') ? TOLD : BESIDE)
  })
}

function othersFor({ text, clauses, match }: Piece, before: string, find: Find<Clause>) {
  const found: Match[] = []
  const without = new Set<Entry>(match ? [match.entry] : [])
  while (match && found.length < OTHERS) {
    const next = find(text, before, clauses, without)
    if (!next) break
    without.add(next.entry)
    found.push(next)
  }
  return found
}

/** What speaks for a way and against it; found by trying them on interviews in which somebody had marked the answers. */
const WEIGHTS = {
  /** The closest way: others have to be clearly better. */
  first: 1,
  /** More answers than questions. */
  extra: -2.5,
  /** All wordings together mean what the line means. */
  joined: 7.3,
  /** Goes on from what was answered last. */
  follows: 1.5,
  /** The answers take up words of the line. */
  says: 3.9,
  /** How surely the questions are answered: all, and the one that is answered worst. */
  asked: 0.9,
  leastAsked: 1.4,
  /** The same for whatever was said. */
  heard: 2.5,
  leastHeard: 0.75,
  worth: 1.4,
  least: 4.3,
  /** Answers a remark beside a question. */
  idle: -0.75,
  /** Known of the patient himself, not of his illness. */
  aside: -2,
  /** Passes over what was told. */
  silent: -0.6,
}
/** Nothing is farther from a clause than this. */
const FAR = -0.3

const sum = (all: readonly number[]) => all.reduce((one, other) => one + other, 0)

/** Finds the best way to answer all that was said, and nothing else. */
export function chosen(
  line: string,
  clauses: readonly Clause[],
  find: Find<Clause>,
  /** Written down for a message that comes close to this one. */
  messages: readonly Match[] = [],
): readonly Piece[] {
  const known = new Map<string, Meaning>()
  const meaning = (text: string) => {
    let own = known.get(text)
    if (!own) known.set(text, (own = meaningOf(text)))
    return own
  }
  const heard = [...new Set(clauses.map(({ text }) => text))]
  const questions = heard.filter(isAsked)
  const parts = heard.flatMap(phrasesOf)
  // "有没有关节痛、脱发" asks for two things.
  const wanted = sum(questions.map((text) => text.split(/、|或者?|还有|以及/).length))
  const whole = meaning(line)

  const value = ({ pieces, worth }: Way) => {
    const entries = pieces.map(({ match }) => match!.entry)
    const wordings = pieces.map(({ text, match }) => closestIn(match!.entry, meaning(text)).text)
    const said = wordings.flatMap(phrasesOf).map((part) => meaning(part).at)
    const near = (text: string) =>
      said.reduce((most, at) => Math.max(most, likeness(meaning(text).at, at)), FAR)
    const asked = questions.map(near)
    const all = parts.map(near)
    const taken = new Set(pieces.flatMap((piece) => piece.clauses.map(({ text }) => text)))
    return (
      WEIGHTS.extra * Math.max(0, pieces.length - Math.max(1, wanted)) +
      WEIGHTS.joined * likeness(whole.at, meaning(wordings.join('，')).at) +
      WEIGHTS.follows * entries.filter(({ after }) => after).length +
      WEIGHTS.says * shared(whole, meaning(entries.map(({ says }) => says).join(''))).part +
      WEIGHTS.asked * sum(asked) +
      WEIGHTS.leastAsked * (asked.length ? Math.min(...asked) : 0) +
      (WEIGHTS.heard * sum(all)) / all.length +
      WEIGHTS.leastHeard * Math.min(...all) +
      WEIGHTS.worth * worth +
      WEIGHTS.least * Math.min(...pieces.map(({ match }) => match!.like)) +
      WEIGHTS.idle * (questions.length ? pieces.filter(({ text }) => !isAsked(text)).length : 0) +
      WEIGHTS.aside * entries.filter(({ topic }) => topic).length +
      WEIGHTS.silent * heard.filter((text) => !isAsked(text) && !taken.has(text)).length
    )
  }

  const closest = waysOf(clauses, find)
  const ways = waysToAnswer(closest, find).map((way, at) => ({
    way,
    value: value(way) + (at ? 0 : WEIGHTS.first),
  }))
  for (const match of messages) {
    const way = { pieces: [{ text: line, clauses, match }], worth: 0 }
    ways.push({ way, value: value(way) })
  }
  if (!ways.length) return closest[0]!.pieces
  return ways.reduce((best, one) => (one.value > best.value ? one : best)).way.pieces
}
