import { drugIn, isSame } from './reports'

interface Note {
  text: string
  minute: number
}

/** Reports of drugs. */
const DRUGS = /(?<!电话)(打|推|泵上|挂上|吃下去|雾化上)了$/
const COUNTS = /几 ?(支|次|针)|多少(支|次|针)/
/** "一共给了哪些药", "把用过的药和时间核对一遍" */
const LISTS =
  /(给|用|打|推)(了|过)(哪些|什么|啥)(?=药|了|$)|(用过|用了|给过)的药|(哪些|什么)药.{0,3}(给|用|打)(了|过)|药.{0,4}时间.{0,8}(核对|念|报|写|小结)/
const SINCE = /一共|总共|到现在|目前|刚才|都|用过|用了|给过|核对|小结|时间/
/** "刚才我说的都做了吗" */
const ALL_DONE = /(说|要|开|下|交代)的.{0,8}(做|弄|打|办|执行|给|上)(了|好|完|齐)/

/** The nurse's notes: what she has done, and in which minute. Each line takes one. */
export class Chart {
  private readonly notes: Note[] = []
  minute = 1

  constructor(private readonly begun: string | undefined) {}

  get isEmpty() {
    return !this.notes.length
  }
  /** Each time that something was given of a drug. */
  private doses = (drug: string) =>
    this.notes.filter(({ text }) => drug && text.startsWith(drug) && DRUGS.test(text))
  has = (drug: string) => this.doses(drug).length > 0
  note(text: string) {
    this.notes.push({ text, minute: this.minute })
  }
  /** What was injected last. */
  get lastShot() {
    return this.notes.findLast(({ text }) => /(?<!电话)[打推]了$/.test(text))
  }
  get lastDrug() {
    return this.notes.findLast(({ text }) => DRUGS.test(text))
  }
  find = (reports: readonly string[]) =>
    this.notes.findLast(({ text }) => reports.some((one) => isSame(one, text)))

  /** The last few, as they are read out. */
  readBack = () => [...new Set(this.notes.map(({ text }) => text))].slice(-8).join('，')

  clock(minute = this.minute) {
    if (!this.begun) return `喊您以后第${minute}分钟`
    const time = new Date(Date.parse(this.begun) + minute * 60_000)
    return `${time.getHours()}点${String(time.getMinutes()).padStart(2, '0')}分`
  }
  /** "9点11分打的，过去3分钟了" */
  when({ text, minute }: Note) {
    const verb = /(打|推|挂|泵|停|换|抽|上)(上|下去)?了$/.exec(text)?.[1] ?? '弄'
    const ago = this.minute - minute
    return `${this.clock(minute)}${verb}的${ago ? `，过去${ago}分钟了` : ''}`
  }
  passed() {
    const given = this.lastDrug
    return `从喊您到现在${this.minute}分钟${given ? `，${given.text}，过去${this.minute - given.minute}分钟` : ''}`
  }
  /** Each drug with its time. */
  times = () =>
    this.notes
      .filter(({ text }) => DRUGS.test(text))
      .map(({ text, minute }) => `${this.clock(minute)}${text}`)
      .join('，')

  /** "第二支打了没有": of what was given first. */
  private further(clause: string) {
    const [, which] = /第([二三四])(?:支|针|次).*(?:打|推|用|给)了?(?:没有?|吗)/.exec(clause) ?? []
    const drug = drugIn(clause) || drugIn(this.notes.find(({ text }) => DRUGS.test(text))?.text ?? '')
    if (!which || !drug) return null
    const note = this.doses(drug)['一二三四'.indexOf(which)]
    return note ? this.when(note) : `第${which}次还没打，等您的医嘱`
  }

  /** How often something was given, what was given so far, whether all is done. */
  tells(clause: string): string | null {
    if (this.isEmpty) return null
    if (ALL_DONE.test(clause)) return `都做了：${this.readBack()}`
    if (LISTS.test(clause) && SINCE.test(clause)) return this.times() || '还没用药，等您的医嘱'
    const further = this.further(clause)
    if (further) return further
    if (!COUNTS.test(clause) || !/打|用|给|推/.test(clause)) return null
    const drug = drugIn(clause) || drugIn(this.lastDrug?.text ?? '')
    const given = this.doses(drug)
    if (!given.length) return drug ? `${drug}还没用，等您的医嘱` : null
    return `${drug}用了${given.length}次，${given.map(({ minute }) => this.clock(minute)).join('、')}`
  }
}
