import type { CaseFile, Harm, Moment, Patient, Talk } from './case'
import { bodyOf } from './catalogue'
import { during, read, sinking } from './condition'
import { hash } from './dice'
import { biddingOf, clausesOf, type Bidding } from './orders'
import { reportOn } from './reports'
import { resuming } from './resume'
import { history, PAST, reading } from './scripts/knowledge'
import { asks, guesses } from './scripts/meaning'
import { sheetIn } from './sheet'

export interface RescueTurn {
  reply: string
  rude: boolean
  /** Labels of the orders carried out on this line. */
  told: string[]
  /** Harmful orders that the nurse refused. */
  refused: string[]
  /** The case as it is after this line. */
  now: CaseFile
}

/** For these it is enough to have them get ready. */
const ARRANGED = /通知|联系|呼叫|准备|配血/

/** An order that this emergency didn't need is carried out all the same. */
const BIDS =
  /用上|给点|来点|弄|做|查|拍|推|打|挂|滴|接|开到|给他|给她|静滴|静注|肌注|泵|毫克|毫升|mg|ml|单位|导尿|胃管|插|接上|拿|叫|通知|送|搬|记录|按住|固定|盖|保暖|约束|垫|抬|躺|平卧|写|记/i

/** How somebody at the bed puts what the papers call "嗜睡". */
function mind(now: CaseFile) {
  const text = bodyOf(now, '意识与定向')
  if (/^(意识|神志)清/.test(text)) return '人清楚，问什么答什么'
  if (text.startsWith('嗜睡')) return '老想睡，能简单说两句'
  return text.startsWith('意识模糊') ? '人迷糊，叫得应，答不对题' : text
}
function throat(now: CaseFile) {
  const text = bodyOf(now, '咽喉部')
  if (!text.includes('水肿')) return text
  return mind(now).startsWith('人清楚') ? '喉咙还有点肿，说话不费劲了' : '喉咙里肿着，声音发哑'
}

function lips(now: CaseFile) {
  if (!/肿/.test(bodyOf(now, '皮肤黏膜'))) return '嘴唇舌头不肿'
  return mind(now).startsWith('人清楚') ? '嘴唇消了些，吸气不响了' : '嘴唇肿着，吸气有点响'
}

type Sign = readonly [RegExp, (now: CaseFile) => string]
/** What only the monitor and the meter know. */
const MEASURED: readonly Sign[] = [
  [/体温|发烧|烧到|多少度/, (now) => read('体温 {体温}', now)],
  [/血压|压力/, (now) => read('血压 {血压}', now)],
  [/颈动脉|摸.{0,4}脉/, (now) => (bodyOf(now, '脉搏').startsWith('未') ? '颈动脉摸不到' : '颈动脉摸得到')],
  [
    /什么(波|心律|节律)|波形|还?是(不是)?室颤/,
    (now) => (bodyOf(now, '脉搏').startsWith('未') ? '还是乱糟糟的波，像室颤' : '波形齐了，是窦性的'),
  ],
  [
    /心率|心跳|脉搏|(?<!静|颈动)脉(?!冲)/,
    (now) => (bodyOf(now, '脉搏').startsWith('未') ? '摸不到脉搏' : read('心率 {心率}', now)),
  ],
  [/呼吸音|肺部|两肺|双肺|啰音/, (now) => bodyOf(now, '肺部听诊')],
  [/呼吸(?!音)|喘(?!鸣)|气(吗|没|不)/, (now) => `呼吸 ${bodyOf(now, '呼吸')}`],
  [/血氧|氧饱|饱和度|氧合/, (now) => read('血氧 {血氧}', now)],
  [/血糖|糖多少/, (now) => (now.findings.lab.GLU ? read('血糖 {血糖}', now) : '血糖还没测')],
]
/** What can be asked of whoever stands at the bed. */
const SIGNS: readonly Sign[] = [
  ...MEASURED,
  [
    /尿|小便/,
    (now) => (bodyOf(now, '意识与定向').startsWith('意识清楚') ? '尿管里有 40 毫升了' : '尿管里几乎没有'),
  ],
  [/瞳孔/, (now) => `瞳孔${bodyOf(now, '瞳孔')}`],
  [/肚子|腹部/, (now) => `肚子${bodyOf(now, '反跳痛与肌紧张')}`],
  [/嘴唇|口唇|舌|喘鸣|喉鸣/, lips],
  [/嘴里|嗓子|喉(?!鸣)/, throat],
  [/意识|神志|清醒|醒|叫得应|反应|说话/, mind],
  [/面色|脸色|颜色|四肢|手脚|末梢|出汗|皮肤/, (now) => bodyOf(now, '一般情况')],
]
/** "摸一下颈动脉" wants to know how it is. */
const LOOKS =
  /(?<!时间)报给我|(报|说|念)一?下($|.*(血压|心率|血氧|体温|体征))|(血压|心率|血氧|血糖|体温)(再|重新|复|现在|马上){0,2}(测|量|报)|^(再|先|快|赶紧|你|给他|给她)*(摸|看|测|量|听|数|查|扎)(一?下|个|一?遍|一?看|看)?/
const ADVICE = /要不要|需不需要|能不能|给.*[吗啥]|用什么|怎么办|行不行|可以.*吗|能(用|打|推|上|给).*吗/
/** Nobody orders anything with these. */
const HESITATES = /想想|想一下|让我|等等|等一下|^(嗯|呃|啊|这个|那个|好的?|哦)+$|怎么办|不知道|不确定/
/** Just the name of a sign. */
const BARE = /^(现在|这会儿)?((血压|心率|血氧|体温|脉搏|呼吸|神志|意识|瞳孔|尿量|血糖)[、和]?)+$/
const ALL = /生命体征|情况|怎么样|怎么(了|回事)|什么病人|好(一)?点|稳/

/** Wants the orders read back. */
const READS = /(复述|重复|念).{0,4}(一?遍|一?下|给我|我听)|(医嘱|刚才).{0,8}(复述|重复|念)/
const CHECKS = /^(好|行|可以|明白|听清|清楚)(了)?(吗|没|没有|不)[?？]?$/
/** Reports of more than that it is done. */
const TELLING = /\{|乳酸|血红蛋白|眼睛|波形/

/** "血压还上不来的话，去甲泵上" is one order, for later. */
const CONDITION =
  /^(如果|要是|万一|一旦|等)|(上不来|起不来|没(有)?(起来|缓解|好转|缓过来)|不(行|见好|缓解)|再(掉|往下|低))(的话)?$|的话$/
/** Only says how: "从0.1微克开始，平均压维持65以上". */
const HOW = /^(从|平均压?|维持|剂量|目标|按|每(公斤|分钟|小时)|速度)/
const withConditions = (clauses: readonly string[]) =>
  clauses.reduce<string[]>((all, clause) => {
    const last = all.at(-1)
    if (last && HOW.test(clause)) all[all.length - 1] = `${last}，${clause}`
    else if (last && CONDITION.test(last))
      all[all.length - 1] = `${/^(如果|要是)/.test(last) ? '' : '如果'}${last}，${clause}`
    else all.push(clause)
    return all
  }, [])

class Emergency {
  readonly turns: RescueTurn[] = []
  private readonly done = new Set<string>()
  private readonly refused = new Map<string, number>()
  private idle = -1
  private closed = false
  /** What was done, in order. */
  private readonly log = new Set<string>()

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
    const clauses = withConditions(clausesOf(line))
    const before = this.stage
    const harms = this.file.rescue.never.filter((harm) => this.harmful(harm, clauses))
    const given = this.file.rescue.orders.filter((order) => this.ordered(order, clauses, 'order'))
    const fresh = given.filter(([label]) => !this.done.has(label))
    for (const [label] of fresh) this.done.add(label)
    this.idle = fresh.length ? (this.stage > before ? 0 : Math.max(0, this.idle - 1)) : this.idle + 1
    for (const [label] of harms) this.refused.set(label, (this.refused.get(label) ?? 0) + 1)
    const now = this.now()
    const say = (text: string) => read(text, now)
    const reports = this.reports(clauses, given, fresh, harms)
    const rest = clauses.filter((clause) => !READS.test(clause) && !CHECKS.test(clause))
    const signs = this.answers(rest, now, fresh.length > 0)
    const parts = [
      ...harms.map(([label, , objection]) =>
        (this.refused.get(label) ?? 0) > 1 ? '这个医嘱我不能执行，我请二线过来核对。' : say(objection),
      ),
      ...reports.map(say),
      ...signs,
      ...this.besides(
        reports.length ? rest.filter((clause) => BIDS.test(clause)) : rest,
        given,
        harms.length > 0 || signs.length > 0,
      ),
    ]
    if (!parts.length) parts.push(...this.aside(clauses, given, harms.length > 0))
    const reply = [...new Set(parts), this.next(parts.length > 0, fresh.length > 0, before, now)].join('')
    this.turns.push({
      reply,
      rude: clauses.some((clause) => {
        const [best] = guesses(clause)
        return best?.label === 'rude' && best.score > 1
      }),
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

  /** What was done, clause by clause; where the case knows more of it than that it is done, in its words. */
  private reports(
    clauses: readonly string[],
    given: readonly Talk[],
    fresh: readonly Talk[],
    harms: readonly Harm[],
  ) {
    const own: string[] = []
    const done: string[] = []
    for (const clause of clauses) {
      const refused = harms.some(([, words]) => this.ordered(['', words, ''], [clause], 'order'))
      if (refused || asks(clause) || LOOKS.test(clause)) continue
      const meant = given.filter((order) => this.ordered(order, [clause], 'order'))
      const telling = meant.filter((order) => fresh.includes(order) && TELLING.test(order[2]))
      const plain = telling.length ? [] : reportOn(clause)
      if (telling.length) own.push(...telling.map(([, , report]) => report))
      else if (plain.length) done.push(...plain)
      else own.push(...meant.filter((order) => fresh.includes(order)).map(([, , report]) => report))
    }
    for (const text of done) this.log.add(text)
    if (READS.test(clauses.join()) && this.log.size)
      own.push(`我念一遍：${[...this.log].slice(-8).join('，')}，对吗？`)
    return [...new Set([...(done.length ? [`${[...new Set(done)].join('，')}。`] : []), ...own])]
  }

  private harmful([, words, , when]: Harm, clauses: readonly string[]) {
    if (this.stage > (when === 'at first' ? 0 : when ? 1 : 2)) return false
    return this.ordered(['', words, ''], clauses, 'order')
  }

  /** Reads from the monitor whatever the doctor asks for, and tells what the papers say of the patient. */
  private answers(clauses: readonly string[], now: CaseFile, ordered: boolean) {
    const asked = clauses.filter(
      (clause) =>
        // "滴完再决定要不要继续"
        !/再(决定|定|说|看看)/.test(clause) &&
        (biddingOf(clause, 0) === 'ask' ||
          asks(clause) ||
          (!ordered && (LOOKS.test(clause) || BARE.test(clause)))),
    )
    const seen = asked.map((clause) => {
      if (/体征/.test(clause)) return [this.state(now).replace(/。$/, '')]
      const signs = SIGNS.filter(([words]) => words.test(clause))
      const measured = signs.some((sign) => MEASURED.includes(sign))
      // How somebody looks changes with the treatment, what was written about it doesn't.
      const written = !this.stage && !measured && this.written(clause, true)
      return written ? [] : signs.map(([, tell]) => tell(now))
    })
    const signs = [...new Set(seen.flat())].slice(0, 3)
    const other = asked.flatMap((clause, at) =>
      seen[at]?.length || (signs.length && (clause.length < 6 || /吧[?？]?$/.test(clause)))
        ? []
        : (this.told(clause, now) ?? []),
    )
    const answers = [...(signs.length ? [`${signs.join('，')}。`] : []), ...new Set(other)].slice(0, 2)
    if (answers.length) return answers
    return asked.some((clause) => ALL.test(clause)) ? [this.state(now)] : []
  }

  /** What the sheet of this emergency has for a question or an order. */
  private written(clause: string, asks: boolean, given: readonly Talk[] = []) {
    const match = sheetIn('emergency', this.file).find(clause, { asks })
    if (!match || match.like < (match.entry.own ? (asks ? 0.55 : 0.62) : 0.75)) return null
    // "大腿外侧肌注" only goes on with an order that has been reported.
    const reported = given.some(([, words]) => new RegExp(words, 'i').test(match.entry.asks.join()))
    return reported ? null : match.entry.says
  }

  /** Orders that this emergency doesn't turn on are reported as well. */
  private besides(clauses: readonly string[], given: readonly Talk[], answered: boolean) {
    const rest = clauses.filter(
      (clause) =>
        clause.length > 2 &&
        !clause.startsWith('我') &&
        !asks(clause) &&
        biddingOf(clause, 0) !== 'ask' &&
        !LOOKS.test(clause) &&
        !reportOn(clause).length &&
        !given.some((order) => this.ordered(order, [clause], 'order')),
    )
    return [...new Set(rest.flatMap((clause) => this.written(clause, false, given) ?? []))].slice(
      0,
      answered ? 1 : 2,
    )
  }

  /** The call once more, with what the monitor shows now. */
  private retold = (now: CaseFile) =>
    read(this.file.rescue.scene.replace(/^[^！]{0,6}！/, '').replace('{床}的', ''), now)

  private told(clause: string, now: CaseFile) {
    const written = this.written(clause, true)
    if (written) return written
    if (/好(一)?点|缓过来|稳住/.test(clause)) return this.state(now)
    // What the nurse called across the ward is known to her.
    const seen = this.file.rescue.scene.split(/[，！。]/)
    const called = !this.stage && /吃饭|胰岛素/.exec(clause)?.[0]
    const piece = called && seen.find((one) => one.includes(called))
    if (piece) return `${piece}。`
    const value = /多少|几|高不高|怎么样|什么结果/.test(clause) && reading(now, this.patient, clause)
    if (value) return `${value}。`
    const order = this.file.rescue.orders.find((one) => this.ordered(one, [clause], 'ask'))
    if (order) return this.done.has(order[0]) ? '都弄好了。' : '还没有，等您的医嘱。'
    if (/在哪/.test(clause)) return '就在抢救床上，您快来！'
    if (/什么药|哪个药|哪种药|挂的(是)?什么/.test(clause) && this.file.rescue.turning === '肾上腺素')
      return '刚换的抗生素，他头一回用。'
    if (/(什么时候|几点|多久).{0,4}(挂|滴|输|用)/.test(clause)) return '刚挂上几分钟。'
    if (/是不是|会不会|像不像/.test(clause)) return `这得您判断！${this.state(now)}`
    if (/怎么.{0,6}(了|这样|回事|情况)|什么情况/.test(clause))
      return this.stage ? this.state(now) : this.retold(now)
    const meaning = guesses(clause)[0]?.label
    if (/家属|家里|陪|签字/.test(clause)) return '家属在门口，护士长陪着。'
    if (meaning === '?ready') return '抢救车就在床边，您下医嘱我马上拿。'
    if (ADVICE.test(clause) && (meaning === '?opinion' || meaning === '?agree'))
      return `您定，我马上执行！${this.state(now)}`
    if (/抢救|发现|过去|过了|按了|几点了/.test(clause) && meaning === '?when')
      return `从叫您到现在${this.turns.length + 1}分钟了。`
    if (/还(有什么|有啥|缺|差|漏)/.test(clause)) return `您看还缺什么？${this.state(now)}`
    const found = PAST.test(clause) ? '' : reading(now, this.patient, clause)
    if (found && found.length < 40) return `${found}。`
    const known = history(now, this.patient, clause)?.text
    if (known) return `病历上写着，${known.replace(/。$/, '')}。`
    return sheetIn('emergency', this.file).find(clause)?.entry.says ?? '这个我等会儿去查，先救人！'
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
    const ready = this.file.rescue.orders.find(
      (order) => !this.done.has(order[0]) && this.ordered(order, clauses, 'prepare'),
    )
    if (ready) return ['备好了，等您一句话。']
    if (clauses.some((clause) => /^准备|备好|备着/.test(clause))) return ['拿来了，就在手边。']
    // "再测一次"
    if (clauses.some((clause) => /^(再|复)?(测|量|查)(一?次|一?遍|一?下)?$/.test(clause)))
      return [this.state(this.now())]
    const again = given.find(([, , report]) => report.includes('{'))
    if (again) return [read(again[2], this.now())]
    if (given.length) {
      const still = clauses.flatMap((clause) => this.written(clause, false) ?? [])
      return still.length ? still.slice(0, 1) : ['在做着呢。']
    }
    if (refused) return []
    const test = clauses.find(
      (clause) => /做|查|拍/.test(clause) && reading(this.now(), this.patient, clause),
    )
    if (test) return [`${reading(this.now(), this.patient, test)}。`]
    if (clauses.some((clause) => BIDS.test(clause) && biddingOf(clause, 0) === 'order')) return ['好，马上！']
    if (clauses.some((clause) => biddingOf(clause, 0) === 'hold')) return ['好，先不动。']
    const word = clauses.some((clause) => clause.length > 2 && !asks(clause) && !HESITATES.test(clause))
    return word ? ['好，知道了！'] : []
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
      ? this.stage
        ? ['医生，血糖又往下走了，{血糖}！', '人又有点迷糊，血糖 {血糖}！']
        : ['医生，又测了一次，血糖 {血糖}！还是叫不醒！', '他汗越出越多，血糖 {血糖} 了！']
      : ['医生，血压又掉了，{血压}！', '血氧也往下走，{血氧}！', '心率 {心率} 了，血压 {血压}，人更迷糊了！']
    return read(alarms[(this.idle + hash(this.patient.id)) % alarms.length] ?? '', now)
  }
}

const emergency = resuming((file, patient) => new Emergency(file, patient))
/** Plays the whole emergency from the doctor's lines. */
export const attend = (file: CaseFile, patient: Patient, lines: readonly string[]) => [
  ...emergency(file, patient, lines).turns,
]
