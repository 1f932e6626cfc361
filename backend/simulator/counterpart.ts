import type { CaseFile, Patient } from './case'
import { pick } from './dice'
import { clausesOf } from './orders'
import type { ScenarioKey } from './scenarios'
import { SCRIPTS, type Item, type Memory, type Said, type Script } from './scripts'
import { asks, guesses } from './scripts/meaning'

/** Words that relatives ask about when nobody explains them. */
const MEDICAL =
  /穿孔|引流|造影|支架|溶栓|腹腔镜|内镜|全麻|并发症|栓塞|粘连|休克|切除术|介入|抗凝|胃肠减压|感染性|预后|禁食|静脉曲张|凝血/
const EXPLAINS =
  /就是|也就是说|意思是|比如|好比|相当于|简单说|小孔|管子|切掉|破了|睡(一觉|着)|麻药|变成|好像|孔/

export interface MeetingTurn {
  reply: string
  /** Labels of what this line told. */
  told: string[]
  comforted: boolean
  rude: boolean
  /** The other side had to ask what a word means. */
  notUnderstood: boolean
  /** The other side had asked something, and the line passed it over. */
  evaded: boolean
}

const UNSURE = 0.3
const CLOSES: ReadonlySet<string> = new Set(['finished', 'bye'])
/** Whoever says this has said what he thinks himself. */
const VIEW = /我(想|觉得|认为|考虑|打算|准备|倾向)|^(考虑|打算|准备|倾向)/

interface Touch {
  item: Item
  /** The item has become complete by this. */
  fresh: boolean
}

const OWN: ReadonlySet<string> = new Set(['treatment', 'diagnosis', 'against', 'ahead'])

class Meeting {
  readonly turns: MeetingTurn[] = []
  private readonly parts = new Map<string, Set<string>>()
  /** The clauses that told an item, by its label. */
  readonly texts = new Map<string, string[]>()
  private readonly complete = new Set<string>()
  private readonly asked = new Map<string, number>()
  private readonly words = new Set<string>()
  private pending: Item | null = null
  private question = ''
  private silent = 0
  private view = false
  private cleared = false
  private heldBack = false

  constructor(
    private readonly script: Script,
    private readonly patient: Patient,
  ) {}

  private get missing() {
    return this.script.items.filter(({ label }) => !this.complete.has(label))
  }
  /** Missing and not even touched: asking for anything else would ask again for what was just told. */
  private get untold() {
    return this.missing.filter(({ label }) => !this.texts.has(label))
  }
  /** A hard case means somebody who wants to hear more. */
  private needed({ need = 1, of = [] }: Item) {
    const { difficulty } = this.patient
    if (difficulty === 'easy') return 1
    return difficulty === 'hard' && need > 1 ? Math.min(need + 1, of.length) : Math.min(need, of.length || 1)
  }
  private choose = (texts: readonly string[]) =>
    pick(texts, `${this.patient.id}:${this.turns.length}:${texts[0]}`)

  hear(line: string) {
    const clauses = clausesOf(line).map((text, index, all) => this.understood(text, all[index + 1]))
    const means = (meaning: string) => clauses.some((said) => said.meaning === meaning)
    const turn: MeetingTurn = {
      reply: '',
      told: [],
      comforted: means('comfort'),
      rude: means('rude'),
      notUnderstood: false,
      evaded: false,
    }
    this.view ||= clauses.some(({ text, meaning }) => VIEW.test(text) || OWN.has(meaning))
    const before = new Set(this.texts.keys())
    const touched = clauses.flatMap((said) => this.take(said))
    turn.told = [...new Set(touched.flatMap(({ item, fresh }) => (fresh ? item.label : [])))]
    turn.evaded = Boolean(
      this.pending && !touched.length && !clauses.some(({ meaning }) => meaning.startsWith('?')),
    )
    const memory = (said: Said): Memory => ({
      told: (label) => this.texts.get(label) ?? [],
      missing: this.untold,
      asked: this.question,
      view: this.view,
      again: this.script.items.some(({ label, by }) => by.includes(said.meaning) && before.has(label)),
      choose: this.choose,
    })
    turn.reply = this.answer(line, clauses, touched, turn, memory)
    this.turns.push(turn)
  }

  /** What a clause means here: only what can be said in this scene counts. */
  private understood(text: string, next = ''): Said {
    // "会不会出血呢？也有，但是少": whoever answers himself has asked nothing.
    const own = /呢[?？]?$|^为什么/.test(text) && next && !/[?？吗呢]$/.test(next)
    const plain = own
      ? text
          .replace(/会不会/, '会')
          .replace(/有没有/, '有')
          .replace(/为什么|呢[?？]?$|[?？]$/g, '')
      : text
    const by = new Set(this.script.items.flatMap((item) => item.by))
    const best = guesses(plain).find(
      ({ label }) => label.startsWith('?') || by.has(label) || ANYWHERE.has(label),
    )
    const sure = best && best.score >= (SHORT.has(best.label) && text.length > 7 ? 1 : UNSURE)
    return { text: plain, meaning: sure ? best.label : asks(plain) ? '?' : '' }
  }

  /** Notes what a clause tells, whole or in part. */
  private take({ text, meaning }: Said): Touch[] {
    return this.script.items.flatMap((item): Touch[] => {
      const { label, of = [], by } = item
      const meant = by.includes(meaning)
      // A question tells nothing, but asking whether everything is clear is a step of its own.
      if (meaning.startsWith('?') && !meant) return []
      const parts = this.parts.get(label) ?? new Set<string>()
      let named = false
      for (const [part, words] of of) {
        const match = new RegExp(words, 'i').exec(text)?.[0]
        if (!match || parts.has(part)) continue
        parts.add(part)
        named ||= !by.length || !meaning || match.length > 2
      }
      this.parts.set(label, parts)
      const enough = parts.size >= this.needed(item)
      // Words of the case tell it too, unless the clause plainly means something else.
      if (!meant && !(named && (enough || !by.length))) return []
      const texts = [...(this.texts.get(label) ?? []), text]
      this.texts.set(label, texts)
      const fresh = !this.complete.has(label) && (enough || (meant && texts.length >= this.needed(item)))
      if (fresh) this.complete.add(label)
      return [{ item, fresh }]
    })
  }

  private answer(
    line: string,
    clauses: readonly Said[],
    touched: readonly Touch[],
    turn: MeetingTurn,
    memory: (said: Said) => Memory,
  ) {
    const { script } = this
    // Nothing that a person could make sense of.
    if (!/[一-鿿]{2}/.test(line) && !clauses.some(({ meaning }) => meaning))
      return script.layman ? '啊？您说什么，我没听清。' : '什么？说清楚点。'
    if (clauses.some(({ meaning }) => meaning === 'machine'))
      return script.layman ? '医生，您说这个我听不懂，咱还是说病人吧。' : '别走神，说病人。'
    const word = script.layman && !EXPLAINS.test(line) ? MEDICAL.exec(line)?.[0] : undefined
    if (word && !this.words.has(word) && this.words.size < 2) {
      this.words.add(word)
      turn.notUnderstood = true
      return `等等，您说的『${word}』是什么意思？`
    }

    const says = (said: Said) => script.says(said, memory(said)) ?? []
    const asking = clauses.filter(({ meaning }) => meaning.startsWith('?'))
    const answers = [...new Set(asking.flatMap(says))].slice(0, 2)
    const reactions = touched.flatMap(({ item, fresh }) => (fresh && item.react ? item.react : []))
    const remarks = clauses
      .filter((said) => !asking.includes(said) && !CLOSES.has(said.meaning))
      .flatMap(says)
    const takenUp = reactions.length ? reactions.slice(-1) : remarks.slice(-1)
    const parts = [...answers, ...takenUp.slice(0, answers.length > 1 ? 0 : 1)]
    if (clauses.some(({ meaning }) => CLOSES.has(meaning)))
      return this.joined([...parts.slice(0, 1), this.close()])
    const said = parts.join('')
    const asked = this.untold.find(({ ask }) => said.includes(ask))
    if (asked) this.ask(asked, asked.ask)
    // One question at a time, and none on top of an answer or of a mere remark.
    if (
      asked ||
      /[？?]$/.test(said) ||
      (parts.length && !turn.told.length && (answers.length || !script.eager))
    )
      return this.joined(parts)
    const next = this.next(touched, turn.told.length > 0)
    if (next) return this.joined([...parts, next])
    return this.joined(parts.length ? parts : [script.nods[this.turns.length % script.nods.length] ?? ''])
  }
  private joined = (parts: readonly string[]) => parts.filter(Boolean).join(this.script.voices ? '\n' : '')

  /** Before the talk ends, the one thing that nobody has mentioned yet. */
  private close() {
    const { script, untold } = this
    const item = untold.find(({ label }) => !this.asked.has(label)) ?? untold[0]
    if (item && !this.heldBack) {
      this.heldBack = true
      return this.ask(item, item.ask)
    }
    return item ? script.open.replace('「…」', `「${item.label}」`) : script.done
  }

  /** What the other side wants to know next; nothing while it listens. */
  private next(touched: readonly Touch[], progress: boolean) {
    const { script, missing, untold } = this
    if (!missing.length) {
      if (this.cleared) return ''
      this.cleared = true
      return script.cleared
    }
    for (const { item } of touched) {
      const more = this.complete.has(item.label) || this.times(item) > 1 ? null : this.lacking(item)
      if (more) return this.ask(item, more)
    }
    const open = untold.filter((item) => this.times(item) < 2)
    const fresh = open.find((item) => !this.times(item))
    const place = Math.max(-1, ...touched.map(({ item }) => script.items.indexOf(item)))
    // Something that should have come before what was just told.
    const skipped = fresh && place > script.items.indexOf(fresh)
    // Whoever is still telling isn't interrupted, and not asked the same thing again at once.
    const listens = progress ? !script.eager && !skipped : touched.length > 0 || this.pending !== null
    if (listens && this.silent < 1) {
      this.silent++
      return ''
    }
    const item = fresh ?? open[0]
    return item ? this.ask(item, this.times(item) ? (item.again ?? item.ask) : item.ask) : ''
  }

  /** The question for what is missing of something that was told in part. */
  private lacking({ label, of = [], more }: Item) {
    if (!more || typeof more === 'string') return more
    const parts = this.parts.get(label)
    const part = of.find(([name]) => !parts?.has(name) && more[name])
    return part && more[part[0]]
  }

  private times = (item: Item) => this.asked.get(item.label) ?? 0
  private ask(item: Item, words: string) {
    this.asked.set(item.label, this.times(item) + 1)
    this.pending = item
    this.question = words
    this.silent = 0
    return words
  }
}

/** A word or two is enough to say these; in a long clause they are seldom meant. */
const SHORT: ReadonlySet<string> = new Set('ok no unsure greet thanks wait'.split(' '))
/** Remarks that can fall in every scene. */
const ANYWHERE: ReadonlySet<string> = new Set(
  'news comfort greet introduce thanks ok unsure no wait rude machine money odds recovery finished bye diagnosis'.split(
    ' ',
  ),
)

export const scriptFor = (file: CaseFile, patient: Patient, scenario: ScenarioKey) =>
  SCRIPTS[scenario]?.(file, patient) ?? null

/** Plays the whole talk with a relative or colleague from the trainee's lines. */
export function meet(file: CaseFile, patient: Patient, scenario: ScenarioKey, lines: readonly string[]) {
  const script = scriptFor(file, patient, scenario)
  if (!script) return null
  const meeting = new Meeting(script, patient)
  for (const line of lines) meeting.hear(line)
  return { script, turns: meeting.turns, texts: meeting.texts }
}
