import type { CaseFile, Harm, Moment, Patient, Talk } from './case'
import { bodyOf } from './catalogue'
import { during, read, sinking } from './condition'
import { hash } from './dice'
import { listen, type Heard } from './listen'
import { biddingOf, clausesOf, type Bidding } from './orders'

export interface RescueTurn {
  reply: string
  heard: Heard
  /** Labels of the orders carried out on this line. */
  told: string[]
  /** Harmful orders that the nurse refused. */
  refused: string[]
  /** The case as it is after this line. */
  now: CaseFile
}

/** For these it is enough to have them get ready. */
const ARRANGED = /通知|联系|呼叫|准备|配血/

/** What can be asked of whoever stands at the monitor. */
const SIGNS: ReadonlyArray<readonly [RegExp, (now: CaseFile) => string]> = [
  [/体温|发烧|烧到|多少度/, (now) => read('体温 {体温}', now)],
  [/血压|压力/, (now) => read('血压 {血压}', now)],
  [
    /心率|心跳|脉搏|脉(?!冲)/,
    (now) => (bodyOf(now, '脉搏').startsWith('未') ? '摸不到脉搏' : read('心率 {心率}', now)),
  ],
  [/呼吸|喘/, (now) => `呼吸 ${bodyOf(now, '呼吸')}`],
  [/血氧|氧饱|饱和度|氧合/, (now) => read('血氧 {血氧}', now)],
  [/血糖|糖多少/, (now) => (now.findings.lab.GLU ? read('血糖 {血糖}', now) : '血糖还没测')],
  [/瞳孔/, (now) => `瞳孔${bodyOf(now, '瞳孔')}`],
  [/意识|神志|清醒|醒|叫得应|反应|说话/, (now) => bodyOf(now, '意识与定向')],
  [/面色|脸色|四肢|手脚|末梢|出汗|皮肤/, (now) => bodyOf(now, '一般情况')],
]
const ALL = /生命体征|情况|怎么样|怎么(了|回事)|什么病人|好(一)?点|稳/

class Emergency {
  readonly turns: RescueTurn[] = []
  private readonly done = new Set<string>()
  private readonly refused = new Map<string, number>()
  private idle = -1
  private closed = false

  constructor(
    private readonly file: CaseFile,
    private readonly patient: Patient,
  ) {}

  /** How things stand: the first moment lasts until the order comes that turns them. */
  private get stage() {
    const { orders, turning } = this.file.rescue
    if (!this.done.has(turning)) return 0
    return this.done.size / orders.length < 0.7 ? 1 : 2
  }
  private get onOxygen() {
    return [...this.done].some((label) => /吸氧/.test(label))
  }
  now() {
    const { moments } = this.file.rescue
    const moment = moments[this.stage] as Moment
    const next = moments[this.stage + 1]
    const eased = this.onOxygen && next && moment.pulse ? { ...moment, oxygen: next.oxygen } : moment
    return during(
      this.file,
      this.stage === 2 ? eased : sinking(eased, Math.min(5, Math.max(0, this.idle))),
      this.onOxygen,
    )
  }

  hear(line: string) {
    const heard = listen(line)
    const clauses = clausesOf(line)
    const before = this.stage
    const harms = this.file.rescue.never.filter((harm) => this.harmful(harm, clauses))
    const given = this.file.rescue.orders.filter((order) => this.ordered(order, clauses, 'order'))
    const fresh = given.filter(([label]) => !this.done.has(label))
    for (const [label] of fresh) this.done.add(label)
    this.idle = fresh.length ? (this.stage > before ? 0 : Math.max(0, this.idle - 1)) : this.idle + 1
    for (const [label] of harms) this.refused.set(label, (this.refused.get(label) ?? 0) + 1)
    const now = this.now()
    const say = (text: string) => read(text, now)
    const signs = this.answers(clauses, now)
    const parts = [
      ...harms.map(([label, , objection]) =>
        (this.refused.get(label) ?? 0) > 1 ? '这个医嘱我不能执行，我请二线过来核对。' : say(objection),
      ),
      ...fresh.map(([, , report]) => say(report)),
      ...signs,
      ...(fresh.length || signs.length ? [] : this.aside(clauses, given, harms.length > 0)),
    ]
    const reply = [...parts, this.next(parts.length > 0, fresh.length > 0, before, now)].join('')
    this.turns.push({
      reply,
      heard,
      told: fresh.map(([label]) => label),
      refused: harms.map(([label]) => label),
      now,
    })
  }

  private ordered([label, words]: Talk, clauses: readonly string[], how: Bidding) {
    return clauses.some((clause) =>
      [...clause.matchAll(new RegExp(words, 'gi'))].some((match) => {
        const bidding = biddingOf(clause, match.index, match[0].length)
        return bidding === how || (how === 'order' && bidding === 'prepare' && ARRANGED.test(label))
      }),
    )
  }

  private harmful([, words, , when]: Harm, clauses: readonly string[]) {
    if (when === 'at first' && this.stage > 0) return false
    return this.ordered(['', words, ''], clauses, 'order')
  }

  /** Reads from the monitor whatever the doctor asks for. */
  private answers(clauses: readonly string[], now: CaseFile) {
    const asked = clauses.filter((clause) => biddingOf(clause, 0) === 'ask')
    const signs = asked.flatMap((clause) =>
      SIGNS.filter(([words]) => words.test(clause)).map(([, tell]) => tell(now)),
    )
    if (signs.length) return [`${[...new Set(signs)].join('，')}。`]
    return asked.some((clause) => ALL.test(clause)) ? [this.state(now)] : []
  }
  private state(now: CaseFile) {
    if (bodyOf(now, '血压').startsWith('测')) return '摸不到脉搏，没有呼吸！'
    return read(`${this.sugar ? '血糖 {血糖}，' : ''}血压 {血压}，心率 {心率}，血氧 {血氧}。`, now)
  }
  private get sugar() {
    return this.file.rescue.moments[0].lab?.GLU !== undefined
  }

  /** Whatever else was asked for: things to have ready, to leave, to do again. */
  private aside(clauses: readonly string[], given: readonly Talk[], refused: boolean): string[] {
    const ready = this.file.rescue.orders.find((order) => this.ordered(order, clauses, 'prepare'))
    if (ready) return ['备好了，等您一句话。']
    const done = this.file.rescue.orders.find((order) => this.ordered(order, clauses, 'ask'))
    if (done) return [this.done.has(done[0]) ? '用上了。' : '还没有，等您的医嘱。']
    if (given.length) return ['在做着呢。']
    if (refused) return []
    return clauses.some((clause) => biddingOf(clause, 0) === 'hold') ? ['好，先不动。'] : []
  }

  private next(answered: boolean, progress: boolean, before: number, now: CaseFile) {
    const complete = this.done.size === this.file.rescue.orders.length
    if (complete && !this.closed) {
      this.closed = true
      return `医嘱都执行了，${this.state(now)}抢救记录我先记时间，六小时内您补一下口头医嘱。`
    }
    if (answered && !progress) return ''
    if (complete) return '好，我记上了，接着盯着。'
    if (this.stage > before) return `${this.state(now)}比刚才好一点。接着做什么？`
    if (progress) return ['下一步呢？', '还有吗？您说！', ''][this.turns.length % 3] ?? ''
    if (this.idle > 0 && this.stage < 2) return this.alarm(now)
    return ['您说！', '医生，现在先做什么？'][Math.min(1, this.turns.length)] ?? ''
  }

  /** Says what gets worse, never what to do about it. */
  private alarm(now: CaseFile) {
    if (this.idle > 7) return '二线到了，他们先接手！'
    if (bodyOf(now, '血压').startsWith('测')) return '还是摸不到脉搏！您快下医嘱！'
    const alarms = this.sugar
      ? ['医生，又测了一次，血糖 {血糖}！还是叫不醒！', '他汗越出越多，血糖 {血糖} 了！']
      : ['医生，血压又掉了，{血压}！', '血氧也往下走，{血氧}！', '心率 {心率} 了，血压 {血压}，人更迷糊了！']
    return read(alarms[(this.idle + hash(this.patient.id)) % alarms.length] ?? '', now)
  }
}

/** Plays the whole emergency from the doctor's lines. */
export function attend(file: CaseFile, patient: Patient, lines: readonly string[]) {
  const emergency = new Emergency(file, patient)
  for (const line of lines) emergency.hear(line)
  return emergency.turns
}
