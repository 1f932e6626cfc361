import type { CaseFile, Patient } from './case'
import { pick } from './dice'
import { listen, type Heard } from './listen'
import type { ScenarioKey } from './scenarios'
import { recall } from './recall'
import { SCRIPTS, type Item, type Script } from './scripts'
import type { Topic } from './topics'

/** Words that relatives ask about when nobody explains them. */
const MEDICAL =
  /穿孔|引流|造影|支架|溶栓|腹腔镜|内镜|全麻|并发症|栓塞|粘连|休克|切除术|介入|抗凝|胃肠减压|感染性|预后|禁食|静脉曲张|凝血/
const EXPLAINS = /就是|也就是说|意思是|比如|好比|相当于|简单说|小孔|管子|切掉|破了|睡(一觉|着)|麻药|变成|好像/
const CHECKS =
  /(明白|清楚|理解|听懂|记住)(了)?(吗|没有|没)|有.{0,8}(问题|疑问|不明白|不清楚|要问)|(可以|行|好)(吗|吧|么)/
const ASKS =
  /([?？]|吗|呢|么|多少|什么.{1,4}|怎么样|怎么回事|(有没有|需不需要|要不要|能不能|该不该|是不是).{0,12}|不(太)?(清楚|确定|知道).{0,12})[了啊呀?？。！]*$/
const ENDS =
  /(汇报|介绍|交(班|代))完(毕|了)|就(是)?这些(了)?[。！]?$|说完了|先(这样|到这)|^(再见|拜拜)|^没(有)?(别的)?了[。！]?$|打我电话|我(先)?(走|下班)了/
const MONEY = /费用|多少钱|花.{0,4}钱|医保|报销|[万千]块/

const SHARED_KNOWLEDGE: ReadonlySet<string> = new Set<Topic>([
  'allergy',
  'surgery',
  'medication',
  'past',
  'hypertension',
  'diabetes',
  'heart',
  'stroke',
  'before',
])

export interface MeetingTurn {
  reply: string
  /** Labels of what this line told. */
  told: string[]
  heard: Heard
  /** The other side had to ask what a word means. */
  notUnderstood: boolean
}

class Meeting {
  readonly turns: MeetingTurn[] = []
  private readonly parts = new Map<string, Set<string>>()
  private readonly asked = new Map<string, number>()
  private readonly words = new Set<string>()
  /** What the last line added to. */
  private grown = new Set<Item>()
  private listening = false
  private waited = 0
  private finished = false
  private heldBack = false
  private wanted: Item | null = null

  constructor(
    private readonly script: Script,
    private readonly file: CaseFile,
    private readonly patient: Patient,
  ) {}

  private complete = (item: Item) => (this.parts.get(item.label)?.size ?? 0) >= this.needed(item)
  /** A hard case means somebody who wants to hear more. */
  private needed = ({ need, of }: Item) => {
    const { difficulty } = this.patient
    if (difficulty === 'easy') return 1
    return difficulty === 'hard' && need > 1 ? Math.min(need + 1, of.length) : need
  }
  private choose = (choices: readonly string[], what: string) =>
    pick(choices, `${this.patient.id}:${this.turns.length}:${what}`)

  hear(line: string) {
    const heard = listen(line)
    const turn: MeetingTurn = { reply: '', told: [], heard, notUnderstood: false }
    const fresh = this.take(line)
    turn.told = fresh.map(({ label }) => label)
    turn.reply = this.answer(line, heard, fresh, turn)
    this.turns.push(turn)
  }

  /** Notes what the line tells and returns what has become complete by it. */
  private take(line: string) {
    this.grown.clear()
    return this.script.items.filter((item) => {
      if (this.complete(item)) return false
      const parts = this.parts.get(item.label) ?? new Set()
      const before = parts.size
      const counts = !item.only || item.only.test(line)
      for (const [label, words] of item.of) if (counts && new RegExp(words, 'i').test(line)) parts.add(label)
      this.parts.set(item.label, parts)
      if (parts.size > before) this.grown.add(item)
      return this.complete(item)
    })
  }

  /** The line reports something, though perhaps nothing new. */
  private reports = (line: string) =>
    this.script.items.some(({ of }) => of.some(([, words]) => new RegExp(words, 'i').test(line)))

  private answer(line: string, heard: Heard, fresh: Item[], turn: MeetingTurn) {
    const { script } = this
    const asks = ASKS.test(line) && !CHECKS.test(line)
    if (heard.babble) return script.layman ? '啊？您说什么，我没听清。' : '什么？说清楚点。'
    if (heard.acts.includes('machine'))
      return script.layman ? '医生，您说这个我听不懂，咱还是说病人吧。' : '别走神，说病人。'
    if (heard.acts.includes('rude'))
      return script.layman ? '您这是什么态度？我们是来看病的。' : '有话好好说，先把病人的事处理完。'
    if (this.finished) {
      // Told after all.
      if (fresh.length && script.items.every(this.complete)) return script.done
      return asks ? script.later : script.after
    }

    const word = script.layman && !EXPLAINS.test(line) ? MEDICAL.exec(line)?.[0] : undefined
    if (word && !this.words.has(word) && this.words.size < 2) {
      this.words.add(word)
      turn.notUnderstood = true
      return `等等，您说的『${word}』是什么意思？`
    }
    const share = this.script.items.filter(this.complete).length / this.script.items.length
    const known = asks && !fresh.length && script.knows.find(([, words]) => new RegExp(words).test(line))?.[2]
    if (known) return known
    if (asks && !fresh.length)
      return (script.state?.(line, share) ?? (script.layman && this.remembered(heard))) || script.unknown

    const reactions = fresh.flatMap(({ react }) => (react ? [react] : [])).slice(0, 2)
    const reply = reactions.length ? reactions.join('') : this.aside(line, heard, fresh)
    // Whoever is asked to sign, or hears the last point, has to speak up now.
    const closing = fresh.some((item) => item === script.items.at(-1))
    const next = ENDS.test(line) ? this.last() : this.next(fresh.length > 0, line, closing)
    if (next === null) {
      this.finished = true
      const missing = script.items.find((item) => !this.complete(item))
      const end = missing ? script.open.replace('「…」', `「${missing.label}」`) : script.done
      return [...reactions, end].join(script.voices ? '\n' : '')
    }
    // One question at a time, and none on top of another.
    if (reply.endsWith('？')) return reply
    const done = script.urgent && !asks && this.reports(line) ? '收到，马上！' : ''
    return [reply, next].filter(Boolean).join(script.voices ? '\n' : '') || done || this.listen()
  }

  /** Before the talk ends, the one thing that nobody has mentioned yet. */
  private last() {
    const item = this.script.items.find((one) => !this.complete(one) && !this.times(one))
    if (!item || this.heldBack) return null
    this.heldBack = true
    return this.ask(item, `等一下，${item.ask}`)
  }

  /** What a relative knows of earlier illnesses and pills. */
  private remembered({ questions }: Heard) {
    const topic = questions.find((question) => SHARED_KNOWLEDGE.has(question.topic))?.topic as
      Topic | undefined
    const text = topic && recall(this.file, this.patient, topic).answer[0]
    return text && !/[我您]/.test(text) ? text : ''
  }

  private listen = () =>
    this.turns.length ? this.choose(this.script.goOn.slice(1), 'listening') : (this.script.goOn[0] ?? '')

  private aside(line: string, heard: Heard, fresh: Item[]) {
    const { script } = this
    if (fresh.length) return script.nods[this.turns.length % script.nods.length] ?? ''
    if (!script.layman) return ''
    if (/概率|百分之|很低|不高|少见|很少/.test(line)) return '哦，那还好一点。'
    if (MONEY.test(line)) return '钱的事我们想办法，先治病要紧。'
    if (heard.acts.includes('comfort')) return '谢谢您，医生，我就是心里没底。'
    return heard.acts.includes('greet') ? '医生您好。' : ''
  }

  /** What the other side asks next; nothing while it listens, null when it has nothing left to ask. */
  private next(progress: boolean, line: string, closing: boolean) {
    const missing = this.script.items.filter((item) => !this.complete(item))
    if (!missing.length) return null
    // "您好，我来汇报一下": nothing has been told yet.
    if (!this.turns.length && !this.grown.size && !this.script.urgent) return ''
    const begun = missing.find(
      (item) => item.more && this.grown.has(item) && (item === this.wanted || this.times(item) === 1),
    )
    if (begun && this.times(begun) < 3) return this.ask(begun, begun.more ?? begun.ask)
    const open = missing.filter((item) => this.times(item) < 2)
    // Asked for twice and never told: a little patience, then that's it.
    if (!open.length) return !closing && this.waited++ < 2 ? '' : null
    const pending = open.find((item) => item === this.wanted)
    const other = open.find((item) => item !== pending)
    if (!pending || (progress && other)) {
      const item = other ?? open[0]
      return item ? this.ask(item, this.times(item) ? (item.hint ?? item.ask) : item.ask) : null
    }
    if (progress && !closing && !this.listening) {
      this.listening = true
      return ''
    }
    // Somebody who is still telling isn't interrupted at once.
    this.listening = !this.listening && (this.reports(line) || line.length > 6)
    if (this.listening) return ''
    return this.ask(pending, pending.hint ?? this.script.again + pending.ask)
  }

  private times = (item: Item) => this.asked.get(item.label) ?? 0
  private ask(item: Item, words: string) {
    this.asked.set(item.label, this.times(item) + 1)
    this.wanted = item
    this.listening = false
    return words
  }
}

export const scriptFor = (file: CaseFile, patient: Patient, scenario: ScenarioKey) =>
  SCRIPTS[scenario]?.(file, patient) ?? null

/** Plays the whole talk with a relative or colleague from the trainee's lines. */
export function meet(file: CaseFile, patient: Patient, scenario: ScenarioKey, lines: readonly string[]) {
  const script = scriptFor(file, patient, scenario)
  if (!script) return null
  const meeting = new Meeting(script, file, patient)
  for (const line of lines) meeting.hear(line)
  return { script, turns: meeting.turns }
}
