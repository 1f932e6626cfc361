/*
 * Plays the nurse in an emergency: the doctor's lines go in one by one, and each gives a turn with
 * her reply, the orders carried out or refused, and the case as it then stands. hear splits a line
 * into clauses, finds harmful and needed orders, moves the counters and only then works out the
 * new condition and the reply. The condition isn't stored but derived from the orders done and
 * from how long nothing useful was said. Each turn builds on those before, so lines must be heard
 * once and in order.
 */
import type { CaseFile, Harm, Moment, Patient, Talk } from './case'
import { MEASURED, mind, SIGNS } from './bedside'
import { bodyOf } from './catalogue'
import { during, read, rising, sinking } from './condition'
import { hash } from './dice'
import { bidsIn, DID, WHETHER } from './bids'
import { spokenTo } from './bystanders'
import { Chart } from './chart'
import { dueNow, STILL_LOW } from './conditions'
import { biddingOf, type Bidding } from './orders'
import { calledIn, drugIn, gives, PRESSES, promiseOn, reportOn, saidBack, thingIn } from './reports'
import { kilosOf } from './recall'
import { resuming } from './resume'
import { history, ofHim, PAST, reading } from './scripts/knowledge'
import { asks, guesses } from './scripts/meaning'
import { sheetIn } from './sheet'
import { inFull } from './shorthand'

/**
 * The outcome of one line. An order given again after it was carried out is not listed in told a
 * second time.
 */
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
  /用上|给点|来点|弄|做|查|拍|推|打|挂|滴|接|开到|给他|给她|静滴|静注|肌注|泵|毫克|毫升|mg|ml|单位|导尿|胃管|口服|插|接上|拿|叫|通知|送|搬|记录|按住|固定|盖|保暖|约束|垫|抬|躺|平卧|写|记|摇|扶|留|带|拉|换|吸|冰|降温|清|放|说|讲|告诉|问|陪/i

/** "摸一下颈动脉" wants to know how it is. */
const LOOKS =
  /^(说说|讲讲)|(?<!时间)(报|念)给我|告诉我.{0,4}(血压|心率|血氧|血糖|体温)|(报|说|念)一?下($|.*(血压|心率|血氧|体温|体征))|(血压|心率|血氧|瞳孔|血糖|体温|体征).{0,4}(测|量|报|看)|(听|摸|查)一?下$|^我?(再|先)?听.{0,6}[肺心]|^(再|先|快|赶紧|赶快|马上|立刻|现在|你|给他|给她|给我|帮我|复|重新)*(摸|看|测|量|听|数|查|扎|报)(一?下|个|一?遍|一?看|看)?/
const ADVICE = /要不要|需不需要|能不能|给.*[吗啥]|用什么|怎么办|行不行|可以.*吗|能(用|打|推|上|给).*吗/
/** Nobody orders anything with these. */
const HESITATES = /想想|想一下|让我|等等|等一下|^(嗯|呃|啊|这个|那个|好的?|哦)+$|怎么办|不知道|不确定/
/** Just the name of a sign. */
const BARE = /^(现在|这会儿)?((血压|心率|血氧|体温|脉搏|呼吸|神志|意识|瞳孔|尿量|血糖)[、和]?)+$/

/** Wants the orders read back. */
const READS =
  /^(?!.*(批号|药名|标签)).*(?:核对.{0,4}(医嘱|药)|(医嘱|用药).{0,6}核对|(复述|重复|念).{0,4}(一?遍|一?下|给我|我听)|(医嘱|刚才).{0,8}(复述|重复|念|报))/
const CHECKS =
  /^((好|行|可以|成|明白|听清|清楚)(了)?(吗|没|没有|不[行好成]?)|(应该)?(可以|行|对|没问题|没错)的?吧)[?？]?$/
/** Reports of more than that it is done. */
const TELLING = /\{|乳酸|血红蛋白|眼睛|波形/

/** What the laboratory found in this emergency. */
const LAB = /血色素|血红蛋白|乳酸|白细胞|血气/
/** What every sheet of an infusion knows, however it is asked. */
const INFUSION: readonly (readonly [RegExp, string, string])[] = [
  [
    /(用|打|挂|滴|输)(了|的|进去的)?(是)?(什么|啥|哪)|^(?!.*(平时|以前|在家|吃)).*(什么|哪个|哪种)药/,
    '换的是什么药',
    '刚换的抗生素，他头一回用。',
  ],
  [
    /(挂|滴|输).{0,3}(多久|多长时间|几分钟)|(什么时候|几点|多久).{0,4}(挂|滴|输)/,
    '滴了几分钟',
    '刚挂上几分钟。',
  ],
]
/** "再测一次", "现在多少" */
const AGAIN =
  /^先?报个?数$|^(再|复|重新)*(测|量|查)(一?次|一?遍|一?下)?$|^(现在|这会儿)?(监护上)?(是)?(多少|几)次?了?[?？]?$|^现在(呢|怎么样)?了?[?？]?$/
/** "再量个血压报给我" */
const AT_ONCE =
  /^(现在|马上|麻烦|请|您|你|再|帮我|给我|重新|然后|复)*(量|测|报)(?!.*(分钟|小时|每|后|如果|要是))/
const WEIGHT = /体重|多重|(几|多少) ?(公斤|千克|kg)/i
const HOW_IS =
  /症状.{0,4}(缓解|好|轻|消了?没)|缓解(了|没)|有(没有)?(效果?|起效|用吗)|管用|起效|[有没]好转|舒服(点|些)|^(他|她|人|病人|孩子|现在|这会儿)*(情况|状态)?(怎么样|好(一)?点|好些|稳|缓过来|如何)/
const CALMS = /^(你|先)*(别|不要|不用)(慌|急|紧张|怕|着急)/
const TESTS = /血常规|凝血|生化|电解质|肝肾/
/** "几分钟了", "时间到了吧" */
const PASSED =
  /^(现在|到现在|已经|过去?|抢救|按|这|都|了)*(几|多少)分钟|^一共.{0,3}多(久|长)|^(五分钟|时间)到了?(吧|吗|没)|^(过去?|抢救|已经|按)了?多(久|长时间)|^(最后|上)一(次|针|支)/
/** "打完报一下时间" */
const TIMES = /^(?!.*(记|写)).*((报|说|告诉).{0,4}时间|时间节?点?(报|告诉))/
/** So many idle lines make somebody worse who was getting better. */
const LONG = 4

/** "有的话叫麻醉科": by what was just answered. */
const DEPENDS = /^(?:如果|要是)?(没有?|还没有?|有)(?:的话|就)[，,]?(?=.{2})/
const WHETHER_TO =
  /要不要|需不需要|用不用|该不该|需要.{0,8}吗|要(打|用|给|上|做).{0,3}吗|(可以|能)(给|让|用|打|推|上)/
/** Something is given with it, whatever it is called. */
const WAYS = /雾化|肌注|静推|静滴|泵|挂上/
/** "0.3还是0.5来着？" */
const DOSAGE = /^(?!.*(打|用|给)了).*肾上腺素.*(还是|多少|剂量|几毫克)/
/** "是不是过敏了？" */
const ALLERGIC = /^(?!.*(以前|史|什么|哪|有没有)).*过敏(了|反应|性休克)?(吧|吗|啊)?[?？]?$/
/** "胃管还在吗" */
const THERE = /([胃尿引流针管通路留置]{2,4})(还|都)?(在|通)(吗|不|没|着)/
/** "主任来了没有" */
const COMES = /(来|到)了?(没有?|吗|没)|(多久|几分钟)(能|才)?(来|到)/

/**
 * What hear has worked out for one line, so that parts needn't do it again. given holds every
 * needed order that was heard, fresh only those not done before, and now is the case after they
 * took effect.
 */
interface Heard {
  harms: readonly Harm[]
  given: readonly Talk[]
  fresh: readonly Talk[]
  /** What she reports of each clause. */
  reports: ReadonlyMap<string, readonly string[]>
  now: CaseFile
}

/**
 * Has to be the same as the label in the case's orders, since done is searched for it.
 */
const SHOCK = '除颤'
/** Within the words of an order: "肾上腺素不要静推". */
const LEAVES = /不要|别|不能|先不|不用/
/** "吸引器准备好" → "吸引器备好了" */
const readied = (clause: string) =>
  /再|给我|等/.test(clause)
    ? `${saidBack(clause)}，我记着。`
    : clause
        .replace(/^(先|再|把|请|帮我|给我|那|就|马上|赶紧|都)+/, '')
        .replace(/(先|都)?(准备|预备|备|拿|配)(好|着|一下)?|放(着|在?.{0,3}[边头旁])|(一下|好|着)$/g, '') +
      '备好了'
/** Joins what was said in bits to sentences. */
const spoken = (parts: readonly string[]) =>
  parts
    .map((part, at) => {
      if (/[。！？]$/.test(part)) return part
      // Open parts are joined by commas up to the next one that ends a sentence: "药停了", "针留着" and
      // "氧气8升上了" become one sentence. Of several promises only the last keeps its "我记着".
      const next = parts[at + 1]
      return part + (next && !/[。！？]$/.test(next) ? '，' : '。')
    })
    .join('')
    .replace(/，我记着。(?=.*我记着)/g, '，')

/**
 * One running emergency. done only grows, and the length of turns serves as the clock, so hearing
 * a line twice would shift both times and condition.
 */
class Emergency {
  readonly turns: RescueTurn[] = []
  private readonly done = new Set<string>()
  /**
   * How often each harmful order was refused: the first time brings the objection, from the second
   * on she sends for a senior.
   */
  private readonly refused = new Map<string, number>()
  /**
   * Starts below zero, so that after the first line it stands at 0 whatever was said, and the
   * opening condition still holds.
   */
  private idle = -1
  private closed = false
  private readonly chart: Chart
  /** The drug that was got ready last. */
  private ready = ''
  /** What was spoken about last, drug or fluid. */
  private about = ''
  /** What was answered on this line. */
  private readonly answered = new Map<string, string[]>()
  /** Lines since the patient last took a turn. */
  private since = 0

  constructor(
    private readonly file: CaseFile,
    private readonly patient: Patient,
  ) {
    this.chart = new Chart(patient.today)
  }

  /** How things stand: the first moment lasts until the order comes that turns them. */
  private get stage() {
    const { orders, turning } = this.file.rescue
    if (!this.done.has(turning)) return 0
    // Of six orders, four done make 0.67 and stay in stage 1, five make 0.83 and reach stage 2.
    // Orders given before the turning one count as well, so the stage can go from 0 straight to 2.
    return this.done.size / orders.length < 0.7 ? 1 : 2
  }
  private get onOxygen() {
    return [...this.done].some((label) => /吸氧/.test(label))
  }
  now() {
    const { moments } = this.file.rescue
    const moment = moments[this.stage] as Moment
    const next = moments[this.stage + 1]
    // Oxygen brings the saturation of the next moment ahead of time, but only with a pulse.
    const eased = this.onOxygen && next && moment.pulse ? { ...moment, oxygen: next.oxygen } : moment
    // Before the turn each idle line counts. Afterwards the first four are forgiven: idle at 6
    // makes two steps down. The floor of 0 also catches the -1 at the start.
    const left = Math.max(0, this.stage ? this.idle - LONG : this.idle)
    // In stage 1 the patient climbs a fifth of the way with each line, so three lines make 0.6. At
    // 0.8 it stops: the rest needs more orders.
    const helped = this.stage === 1 && next ? rising(eased, next, Math.min(0.8, this.since / 5)) : eased
    return during(this.file, this.stage === 2 ? eased : sinking(helped, Math.min(5, left)), this.onOxygen)
  }

  hear(line: string) {
    // Set before anything else, because the chart is asked and written while the line is being
    // understood and answered.
    this.chart.minute = this.turns.length + 1
    this.answered.clear()
    const clauses = this.understood(line)
    const before = this.stage
    const { never, orders } = this.file.rescue
    const apart = spokenTo(line, this.now())
    // Must run before done is added to, as harms looks at the stage: an order that is only wrong
    // at first would otherwise be excused by the line that turns things.
    const harms = never.filter(
      (harm) => !apart && this.harms(harm) && this.ordered(['', harm[1], ''], clauses, 'order'),
    )
    const given = orders.filter((order) => this.ordered(order, clauses, 'order'))
    // Sorted out before the labels go into done; the other way round nothing would ever be fresh.
    const fresh = given.filter(([label]) => !this.done.has(label))
    for (const [label] of fresh) this.done.add(label)
    for (const [label] of harms) this.refused.set(label, (this.refused.get(label) ?? 0) + 1)
    // Keyed by the clause's text, so the same words twice in a line share one entry.
    const reports = new Map(clauses.map((clause) => [clause, reportOn(clause).map(this.weighed)]))
    // Questions alone only count as activity after the turn. Before it, asking without ordering
    // lets the patient get worse.
    const busy =
      given.length > 0 ||
      clauses.some((clause) => (this.stage && asks(clause)) || reports.get(clause)!.length)
    // A new stage clears the count, a useful line takes one off, an empty one adds one.
    this.idle = this.stage > before ? 0 : busy ? Math.max(0, this.idle - 1) : this.idle + 1
    this.since = this.stage > before ? 0 : this.since + 1
    // Taken after the counters have moved, so the reply, the turn and the next examination speak
    // of the same condition.
    const now = this.now()
    const parts = apart ? [apart] : this.parts(clauses, { harms, given, fresh, reports, now })
    if (!parts.length) parts.push(...this.aside(clauses, given, harms.length > 0))
    const said = spoken(
      parts.filter((part, at) => {
        const bare = part.replace(/。$/, '')
        if (part === '氧气上了' && parts.some((one) => /^氧气\d/.test(one))) return false
        if (part.startsWith('尿管里') && parts.includes('尿管插上了')) return false
        // "充电，放电" is one shock.
        if (part.startsWith('充好了') && parts.some((one) => one.includes('放电！'))) return false
        // Drops a part that another one already contains. Of two equal parts the first stays, and
        // a part isn't measured against itself, as neither its place nor its length differs.
        return !parts.some((one, other) => one.includes(bare) && (other < at || one.length > part.length))
      }),
    )
    const reply = ofHim(said + this.next(said, fresh.length > 0, before, now), this.patient)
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

  /** What is asked and ordered, with all that the talk and the monitor say about it. */
  private understood(line: string) {
    // The condition before this line: what the clauses depend on is judged by what the doctor
    // could know when speaking.
    const now = this.now()
    let named = false
    const clauses = bidsIn(line, (clause) => {
      // Once a clause of the line names something to give, it and those after it are left as they
      // were said. Until then a short one is filled in from what was got ready or talked about
      // last.
      named ||= gives(clause) && !asks(clause)
      this.about = thingIn(clause) || this.about
      if (named) return clause
      const { ready, about } = this
      const full = inFull(clause, { ready, about, given: this.chart.has(drugIn(about)) })
      named = full !== clause || WAYS.test(clause)
      return full
    })
    return clauses.flatMap((clause, at) => {
      const depends = DEPENDS.exec(clause)
      const asked = clauses[at - 1]
      // "有的话叫麻醉科" hangs on the question just before it. If the answer says "没有", the clause is
      // dropped; if the condition holds, only its opening is cut off and the order stays. The
      // answer is kept, so parts gives the same one.
      if (!depends || !asked || !this.wants(asked)) return dueNow(clause, now)
      const lacks = /^(没|不|未)|没有|还没/.test(this.answer(asked, now).join(''))
      return lacks === depends[1]!.includes('没') ? clause.slice(depends[0].length) : []
    })
  }

  /** "每公斤0.01毫克" in milligrams, as the nurse draws it up. */
  private weighed = (text: string) =>
    text === PRESSES && this.file.rescue.moments[0].pulse
      ? '脉搏摸得到，先不按'
      : text.replace(/每公斤([\d.]+)/, (_, amount: string) =>
          String(Number((Number(amount) * kilosOf(this.file, this.patient)).toPrecision(3))),
        )

  private ordered([label, words]: Talk, clauses: readonly string[], how: Bidding) {
    // Each place where the words occur is judged by itself, since a clause may first mention a
    // drug and then order it.
    return clauses.some((clause) =>
      [...clause.matchAll(new RegExp(words, 'gi'))].some((match) => {
        // If the matched words contain the ban themselves, as in "肾上腺素不要静推", that decides, without
        // asking how the clause around them is meant.
        const bidding = LEAVES.test(match[0]) ? 'hold' : biddingOf(clause, match.index, match[0].length)
        return bidding === how || (how === 'order' && bidding === 'prepare' && ARRANGED.test(label))
      }),
    )
  }

  /** Takes up each clause in turn: refuses, answers, promises or reports. */
  private parts(clauses: readonly string[], { harms, given, fresh, reports, now }: Heard): string[] {
    // Orders that some clause already reports in plain words. Their own report is then not read
    // out again for another clause.
    const plain = new Set(
      clauses.flatMap((clause) =>
        reports.get(clause)!.length ? given.filter((order) => this.ordered(order, [clause], 'order')) : [],
      ),
    )
    // Nobody is shocked whose heart beats again.
    const beats = this.done.has(SHOCK) && !fresh.some(([label]) => label === SHOCK)
    // "打0.5毫克，复述一遍": these orders, not those before.
    const own = clauses.filter((clause) => !READS.test(clause) && reports.get(clause)!.length)
    // The first check that fits answers the clause, so their order is a ranking. Refusal stands on
    // top, and a clause with a harmful order is not reported as done, whatever else it says.
    const parts = clauses.flatMap((clause) => {
      const refused = harms.filter(([, words]) => this.ordered(['', words, ''], [clause], 'order'))
      if (refused.length)
        return refused.map(([label, , objection]) =>
          (this.refused.get(label) ?? 0) > 1
            ? '这个医嘱我不能执行，我请二线过来核对。'
            : read(objection, now),
        )
      if (READS.test(clause) && own.length) return [`复述：${own.map(saidBack).join('，')}。`]
      if (READS.test(clause) && clauses.some((one) => promiseOn(one).length)) return []
      const noted = this.chart.tells(clause)
      if (noted) return [noted]
      // "报一下血压" sounds like a wish to have something read back, but a measured sign belongs to the
      // monitor and is left to the checks below.
      if (READS.test(clause) && !MEASURED.some(([words]) => words.test(clause)))
        return this.chart.isEmpty ? [] : [`我念一遍：${this.chart.readBack()}，对吗？`]
      if (CHECKS.test(clause) || CALMS.test(clause)) return []
      if (/说错|报错|口误|更正/.test(clause)) return ['好，按您改的来。']
      if (TIMES.test(clause)) return [this.timed(clause)]
      if (
        /^.{0,6}(?<![帮给跟叫])我(?!们|.*一起).{0,6}(去|跟(?!你)|找|来(说|讲|打|联系|谈|解释|通知))/.test(
          clause,
        )
      )
        return ['您去，这边我守着']
      // Has to come before promiseOn: in "再量个血压报给我" the words "再" and "给我" would pass there for a
      // request to call later, and nobody would measure.
      if (AT_ONCE.test(clause)) return this.answer(clause, now)
      if (STILL_LOW.test(clause) && this.stage) return [read('血压上来了，{血压}，这个我先备着', now)]
      const later = promiseOn(clause)
      if (later.length) {
        // What would do harm now she promises for no other time either.
        const doubtful = this.file.rescue.never.some(([, words]) =>
          this.ordered(['', words, ''], [clause], 'plan'),
        )
        // Here the whole list of harmful orders counts, whatever the stage, unlike in a refusal.
        return doubtful ? ['这个到时候我先跟您核对，再定用不用'] : later
      }
      // "要不要补液啊，先挂500": he has decided.
      if (own.length && WHETHER_TO.test(clause)) return this.objection(clause, now) ?? []
      if (this.wants(clause)) return this.answer(clause, now)
      const meant = given.filter((order) => this.ordered(order, [clause], 'order'))
      const telling = meant.filter((order) => fresh.includes(order) && TELLING.test(order[2]))
      const plainly = reports.get(clause)!
      // Only for a shock repeated after an earlier line; the first one is still fresh and gets its
      // own report.
      if (beats && meant.some(([label]) => label === SHOCK)) return ['现在是窦性，摸得到脉搏，不能再电']
      const exact = this.moreExactly(clause, plainly)
      if (exact) return [exact]
      // Only what is really carried out gets this far: refusals, promises and answers have
      // returned before, so they don't enter the chart here.
      for (const text of plainly) {
        this.chart.note(text)
        // "肾上腺素一支抽好了，等您一句话" leaves "肾上腺素一支". Other reports leave the drug that was got ready as it
        // is.
        this.ready = /^(.+)抽好了，等/.exec(text)?.[1] ?? this.ready
      }
      if (telling.length) {
        const told = [
          ...plainly.filter((text) => /\d.*[打推]了$/.test(text)),
          ...telling.map(([, , report]) => read(report, now)),
        ]
        // If the report gave the haemoglobin, the blood count is settled and taken out of the
        // clause. "血常规、凝血" then still has "凝血" left and gets the extra sentence, "血常规" alone
        // doesn't.
        return TESTS.test(clause.replace(/血常规/, told.join().includes('血红蛋白') ? '' : '血常规'))
          ? [...told, '其余几项一起送了急查']
          : told
      }
      if (plainly.length) return [...plainly]
      // An order done earlier is only reported again for a clause of under 13 characters.
      const last = meant.filter((order) => !plain.has(order) && (fresh.includes(order) || clause.length < 13))
      return last.length
        ? last.map(([, , report]) => read(report, now))
        : this.besides(clause, given, own.length > 0)
    })
    // An order is said back before it is carried out.
    const isBack = (part: string) => part.startsWith('复述：')
    return [...parts.filter(isBack), ...parts.filter((part) => !isBack(part))]
  }

  /** "0.5毫克，大腿外侧" after "肾上腺素！" tells how, and orders no second one. */
  private moreExactly(clause: string, [report = '']: readonly string[]) {
    const last = this.chart.lastDrug
    const drug = drugIn(report)
    // It must be the same drug, given exactly one line ago, without an amount then and with one
    // now, and no "再" or "又" may ask for more.
    if (!last || !drug || !last.text.startsWith(drug) || last.minute !== this.chart.minute - 1) return null
    if (/\d|半|[一两]支/.test(last.text) || !/\d|半/.test(report) || /再|又/.test(clause)) return null
    // Changes the entry in the chart instead of adding one, so the count of doses stays right. The
    // caller returns at once and notes nothing.
    last.text = report
    return `对，${report.replace(/了$/, '的')}`
  }

  /**
   * "at first" limits a harm to stage 0, any other mark to stages 0 and 1; without one it holds to
   * the end.
   */
  private harms = ([, , , when]: Harm) => this.stage <= (when === 'at first' ? 0 : when ? 1 : 2)
  /** What she says when somebody thinks aloud about something harmful. */
  private objection(clause: string, now: CaseFile) {
    // Goes by the bare words and not by how they are meant, because here somebody only wonders
    // aloud. Undefined if nothing harmful is named.
    const harm = this.file.rescue.never.find((one) => this.harms(one) && new RegExp(one[1]).test(clause))
    return harm && read(harm[2], now)
  }

  /**
   * What is to be passed on to the family, or what they want to know, isn't put to the nurse, even
   * if it sounds like a question.
   */
  private wants = (clause: string) =>
    // "滴完再决定要不要继续"
    !/再(决定|定|说|看看$)|^(跟|和|给|告诉|通知|叫).{0,3}家属|^(家属|爸爸|妈妈|老公|爱人|儿子|女儿|他|她).{0,4}(问|想知道|担心)/.test(
      clause,
    ) &&
    (biddingOf(clause, 0) === 'ask' || asks(clause) || LOOKS.test(clause) || BARE.test(clause))

  /** Asked twice in one line, she looks once. */
  private answer(clause: string, now: CaseFile): string[] {
    // Kept for the whole line, because an answer can do something: comes and recalled may make a
    // call and note it.
    let answer = this.answered.get(clause)
    if (!answer) this.answered.set(clause, (answer = this.answerTo(clause, now)))
    return answer
  }
  /** Reads from the monitor whatever the doctor asks for, and tells what was done and what the papers say. */
  private answerTo(clause: string, now: CaseFile): string[] {
    // Goes from the particular to the general, and the first hit answers. told comes last and has
    // a sentence for anything left over.
    const noted = this.chart.tells(clause)
    if (noted) return [noted]
    if (this.file.rescue.turning === '肾上腺素' && ALLERGIC.test(clause)) return ['像，药一滴上就起疹子']
    if (this.file.rescue.turning === '肾上腺素' && DOSAGE.test(clause))
      return [
        `${this.file.child ? this.weighed('按体重是每公斤0.01毫克') : '一般0.5毫克'}，肌注，您定了我马上打`,
      ]
    const there = THERE.exec(clause)?.[1]
    if (there) return [`${there}在，是通的`]
    const [who] = COMES.test(clause) ? calledIn(clause) : []
    if (who) return [this.comes(who)]
    if (/(?<!炎|刺激)体征/.test(clause) || AGAIN.test(clause)) return [this.state(now)]
    // The order that turns things stands for the kind of emergency here. The case's own sheet is
    // preferred to the stock sentence.
    const infusion = this.file.rescue.turning === '肾上腺素' && INFUSION.find(([words]) => words.test(clause))
    if (infusion) return [this.written(infusion[1], true, [], true) ?? infusion[2]]
    if (!this.stage && /什么(情况|症状|反应)/.test(clause)) return [this.retold(now)]
    if (PASSED.test(clause)) return [this.chart.passed()]
    if (WEIGHT.test(clause)) return [`${kilosOf(this.file, this.patient)}公斤，床头卡上写着`]
    if (HOW_IS.test(clause)) return [mind(now), this.state(now)]
    if (WHETHER_TO.test(clause))
      return [this.objection(clause, now) ?? '您定，要的话我马上做', this.state(now)]
    const done = this.recalled(clause)
    if (done) return [done]
    // When, why or since when isn't answered by a present reading, so such questions pass the
    // signs by.
    const signs = /什么时候|几点(?!几)|是.{1,8}还是|多久|为什么|怎么会|以前/.test(clause)
      ? []
      : SIGNS.filter(([words]) => words.test(clause))
    // includes compares by identity: the rows of MEASURED have to be the same objects as those in
    // SIGNS.
    const measured = signs.some((sign) => MEASURED.includes(sign))
    // How somebody looks changes with the treatment, what was written about it doesn't.
    const written = !this.stage && !measured && this.written(clause, true, [], signs.length > 0)
    if (written) return [written]
    if (signs.length) return signs.map(([, tell]) => tell(now, this.patient))
    return [this.told(clause, now)]
  }

  private comes(who: string) {
    const call = `${who}的电话打了`
    // A call counts as made if the chart has it or an order that includes calling was done.
    // Otherwise she calls now and notes it, so the next question finds it.
    if (this.chart.find([call]) || [...this.done].some((label) => /通知|呼叫|支援/.test(label)))
      return `${who}的电话打过了，正往这儿赶`
    this.chart.note(call)
    return `${who}还没叫，我现在就打`
  }

  /** "肾上腺素几点打的": what was done of it, and when. */
  private recalled(line: string) {
    const [clause = line] = line.split('，')
    if (!DID.test(clause) || /(到|来|出来)了?(没有?|吗)|(?<![打推用给]了)多少(?!次|针)/.test(clause))
      return null
    // Without "刚才" and the question words the rest reads like an order. reportOn then gives the
    // sentence that would have been noted, and the chart is searched for it.
    const asked = reportOn(clause.replace(/刚才|刚刚/, '').replace(WHETHER, ''))
    const entry = asked.length
      ? this.chart.find(asked)
      : /^(都|药|[这那]针|第.{1,2}[针支次]|上一?[针支次]|刚才?|是|几点|什么时候)*(打|推|用|给|滴|挂)/.test(
          clause,
        ) && (/打|推|针/.test(clause) ? this.chart.lastShot : this.chart.lastDrug)
    const order = this.file.rescue.orders.find((one) => this.ordered(one, [clause], 'ask'))
    // Done, but not in the chart in those words: the order's own report answers instead.
    if (!entry && order && this.done.has(order[0])) return read(order[2], this.now())
    const call = asked.find((text) => text.endsWith('电话打了'))
    if (!entry && call) {
      this.chart.note(call)
      return `${call.replace('打了', '还没打')}，我现在就打`
    }
    if (!entry && asked.some((text) => /^(肾上腺素|去甲|多巴胺|胺碘酮|高糖)/.test(text)))
      return '还没用，等您的医嘱'
    if (!entry) return null
    // Looks at the whole line, as the question about the time may stand after the comma that cut
    // off the clause.
    return /几点|什么时候|多久|几分钟|时间/.test(line)
      ? this.chart.when(entry)
      : entry.text.replace(/(打|推|泵上|挂上)了$/, '已经$1了')
  }
  /**
   * Asked for the times of everything, she lists them if the chart has some; otherwise she gives
   * the clock.
   */
  private timed(clause: string) {
    return (/时间节?点|每|各|都/.test(clause) && this.chart.times()) || `现在是${this.chart.clock()}，记上了`
  }

  /** What the sheet of this emergency has for a question or an order. */
  private written(clause: string, asks: boolean, given: readonly Talk[] = [], own = false) {
    const match = sheetIn('emergency', this.file).find(clause, { asks })
    // The case's own entries may be less alike than general ones: 0.6 is enough for a question to
    // them, but not for an order, which needs 0.62, and a general entry needs 0.75.
    if (
      !match ||
      (own && !match.entry.own) ||
      match.like < (match.entry.own && (asks || BIDS.test(clause)) ? (asks ? 0.55 : 0.62) : 0.75)
    )
      return null
    // What has been given needs no asking any more.
    if (match.entry.says.includes('对吗') && this.done.has(this.file.rescue.turning)) return null
    // "大腿外侧肌注" only goes on with an order that has been reported.
    const reported = given.some(([, words]) => new RegExp(words, 'i').test(match.entry.asks.join()))
    return reported ? null : match.entry.says
  }

  /** Orders that this emergency doesn't turn on are reported as well. */
  private besides(clause: string, given: readonly Talk[], busy: boolean): string[] {
    // Remarks about the patient, somebody's arrival or what the doctor does himself are no orders
    // and get no reply here.
    if (
      clause.length < 3 ||
      /^(我|说|就说|不是|是(?!.*\d)|[他她].{0,3}(有|是|对|疼|痛|喘|觉得|很|太|老|受不了)|(病人|患者|孩子)(有|是|对))|分钟(到)?了$|(二线|主任|麻醉科?|上级|ICU).{0,4}[来到]了$|(?<![帮给让叫等])我.{0,2}(来|查|看|听|摸|按|试|写|补)/.test(
        clause,
      )
    )
      return []
    const bidding = biddingOf(clause, 0)
    if (bidding === 'prepare') return [readied(clause)]
    // While something else is being done, a mere statement needs no words of its own.
    if ((busy || given.length) && (bidding === 'tell' || !BIDS.test(clause))) return []
    const written = this.written(clause, false, given)
    if (written) return [written]
    // What is taken on here enters neither done nor the chart, so it doesn't help the patient
    // along.
    return bidding === 'order' && BIDS.test(clause) && !/^[他她]/.test(clause)
      ? [`${saidBack(clause)}，我这就办。`]
      : []
  }

  /** The call once more, with what the monitor shows now. */
  private retold = (now: CaseFile) =>
    read(this.file.rescue.scene.replace(/^[^！]{0,6}！/, '').replace('{床}的', ''), now)

  private told(clause: string, now: CaseFile) {
    if (/(是不是|会不会).*(反应|引起|导致|副作用)/.test(clause)) return '这得您判断！'
    // False unless a value is asked for. Laboratory values answer at once, others only after the
    // sheet has had its say.
    const value =
      (LAB.test(clause) || /多少|几|高不高|怎么样|什么结果/.test(clause)) &&
      reading(now, this.patient, clause)
    if (value && LAB.test(clause)) return `${value}。`
    const written = this.written(clause, true)
    if (written) return written
    if (/是.{1,8}还是/.test(clause)) return `这得您判断！${this.state(now)}`
    if (/好(一)?点|缓过来|稳|怎么样/.test(clause)) return this.state(now)
    // What the nurse called across the ward is known to her.
    const seen = this.file.rescue.scene.split(/[，！。]/)
    // Meals and insulin are looked up in the words of the first call, but only until things have
    // turned.
    const called = !this.stage && /吃饭|胰岛素/.exec(clause)?.[0]
    const piece = called && seen.find((one) => one.includes(called))
    if (piece) return `${piece}。`
    if (value) return `${value.replace(/ (?=[一-鿿])/, '')}。`
    const order = this.file.rescue.orders.find((one) => this.ordered(one, [clause], 'ask'))
    if (order) return this.done.has(order[0]) ? '都弄好了。' : '还没有，等您的医嘱。'
    if (/在哪/.test(clause)) return '就在抢救床上，您快来！'
    if (/是不是|会不会|像不像/.test(clause)) return `这得您判断！${this.state(now)}`
    if (/怎么.{0,6}(了|这样|回事|情况)|什么情况/.test(clause))
      return this.stage ? this.state(now) : this.retold(now)
    const meaning = guesses(clause)[0]?.label
    if (/家属|家里|陪|签字/.test(clause)) return '家属在门口，护士长陪着。'
    if (meaning === '?ready') return '抢救车就在床边，您下医嘱我马上拿。'
    if (ADVICE.test(clause) && (meaning === '?opinion' || meaning === '?agree'))
      return `您定，我马上执行！${this.state(now)}`
    if (/抢救|发现|过去|过了|按了|几点了/.test(clause) && meaning === '?when') return this.chart.passed()
    if (/还(有什么|有啥|缺|差|漏)/.test(clause)) return `您看还缺什么？${this.state(now)}`
    // A question about the past must not get today's finding, and one of 40 characters or more is
    // too long to call out.
    const found = PAST.test(clause) ? '' : reading(now, this.patient, clause)
    if (found && found.length < 40) return `${found.replace(/ (?=[一-鿿])/, '')}。`
    const known = history(now, this.patient, clause)?.text
    if (known) return `病历上写着，${known.replace(/。$/, '')}。`
    return sheetIn('emergency', this.file).find(clause)?.entry.says ?? '这个我等会儿去查，先救人！'
  }
  private state(now: CaseFile) {
    // Where the text for the pressure begins with "测" there is no figure to read, so the line with
    // the readings is left out.
    if (bodyOf(now, '血压').startsWith('测')) return '摸不到脉搏，没有呼吸！'
    return read(`${this.sugar ? '血糖 {血糖}，' : ''}血压 {血压}，心率 {心率}，血氧 {血氧}。`, now)
  }
  private get sugar() {
    // Looks at the first moment alone, so the answer stays the same throughout the emergency.
    return this.file.rescue.moments[0].lab?.GLU !== undefined
  }

  /** Whatever else was asked for: things to have ready, to leave, to do again. */
  private aside(clauses: readonly string[], given: readonly Talk[], refused: boolean): string[] {
    // Reached only when no clause gave a part. From here on the guesses get vaguer, from things to
    // have ready down to a bare "知道了".
    const ready = this.file.rescue.orders.find(
      (order) => !this.done.has(order[0]) && this.ordered(order, clauses, 'prepare'),
    )
    if (ready) return ['备好了，等您一句话。']
    if (clauses.some((clause) => /^准备|备好|备着/.test(clause))) return ['拿来了，就在手边。']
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
    // More than four characters are said back, three or four only acknowledged. Pure hesitation
    // yields nothing, which leaves the word to next.
    const word = clauses.find((clause) => clause.length > 2 && !asks(clause) && !HESITATES.test(clause))
    if (word && word.length > 4 && !CALMS.test(word)) return [`${saidBack(word)}，我记着。`]
    return word ? ['好，知道了！'] : []
  }

  private next(said: string, progress: boolean, before: number, now: CaseFile) {
    // Compares counts, so each order needs a label of its own; two alike would fill one place in
    // done and the end would not be reached.
    const complete = this.done.size === this.file.rescue.orders.length
    // The readings are left out if the reply has just given them.
    const state = /血压 \d/.test(said) ? '' : this.state(now)
    if (complete && !this.closed) {
      this.closed = true
      return `${state}抢救记录我先记时间，六小时内您补一下口头医嘱。`
    }
    if (said && !progress) return ''
    if (complete) return '好，我记上了，接着盯着。'
    if (this.stage > before) return `${state}比刚才好一点。接着做什么？`
    // turns doesn't hold this line yet, so the fourth line counts 3 and begins the round again;
    // every third time she adds nothing.
    if (progress) return ['下一步呢？', '还有吗？您说！', ''][this.turns.length % 3] ?? ''
    // Before the turn the first silent line leaves idle at 0 and gets "您说！", the second already
    // raises the alarm. In stage 1 idle has to pass 4, and in stage 2 there is none.
    if (this.idle > (this.stage ? LONG : 0) && this.stage < 2) return this.alarm(now)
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
    // Each further idle line moves on to the next alarm, and the patient's id shifts where the
    // round begins.
    return read(alarms[(this.idle + hash(this.patient.id)) % alarms.length] ?? '', now)
  }
}

/**
 * attend hands out a new array, so a caller who cuts or sorts it leaves the emergency's own list
 * alone. The turns in it are shared.
 */
const emergency = resuming((file, patient) => new Emergency(file, patient))
/** Plays the whole emergency from the doctor's lines. */
export const attend = (file: CaseFile, patient: Patient, lines: readonly string[]) => [
  ...emergency(file, patient, lines).turns,
]
