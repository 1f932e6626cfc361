import { agreed } from './agreed'
import type { CaseFile, Patient } from './case'
import { pick } from './dice'
import { clausesOf } from './orders'
import { piecesOf, type Piece } from './pieces'
import { resuming } from './resume'
import type { ScenarioKey } from './scenarios'
import { NOTED, SCRIPTS, type Item, type Memory, type Said, type Script } from './scripts'
import { ofHim } from './scripts/knowledge'
import { asks, guesses } from './scripts/meaning'
import { beyond } from './scripts/urgent'
import { PENDING, sheetIn, type Context, type Entry, type Sheet } from './sheet'
import { unsaid } from './wording'

/** Words that relatives ask about when nobody explains them. */
const MEDICAL =
  /穿孔|引流|造影|支架|溶栓|腹腔镜|内镜|并发症|栓塞|粘连|休克|切除术|介入|抗凝|胃肠减压|感染性|预后|静脉曲张|凝血/g
const EXPLAINS =
  /就是|也就是说|意思是|比如|好比|就像|相当于|简单说|小孔|管子|切掉|破了|睡(一觉|着)|麻药|变成|好像|孔/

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

const UNSURE = 0.4
const NEWS =
  /对了|差点忘|忘了说|刚才|刚刚|刚(?=[接说发吐量报护化检又])|又.{1,6}了$|(今天|今早|现在)比|比(昨天|刚才|上午).*(差|重|嗜睡|糊涂)/
const ANSWERS =
  /^(不行|不会|不是|不能|不用|不像|没有|也有|有[，,]|有$|会的|现在看|目前|先|那就|就|一般|放心|基本|可以(?!吗)|能(?!不能|.*吗)|我(觉得|认为|考虑|想着?)(不|是|应该|可能))/
/** The trainee closes. */
const ENDS =
  /(汇报|报告|交班|口述|介绍|讨论|我?讲|我?说|报)(结束|完)(了|毕|啦)?(吧|哈)?$|^(完事|完了|散会)(了|吧|吗)?$|^(大概|基本)?就(是)?这些(了|吧)?$|^没(有)?(别的|其他的?)?了$|^以上(就是.*)?$|^(就)?(说|讲|汇报|到)(到)?这(儿|里)?(了|吧)?$/
/** Names a bed, and what will be told of it only afterwards. */
const BEGINS =
  /^(这|我|先|再|就|来)?.{0,6}\d+ ?(号)?床(的|吧|那个|这个)?(小伙子|姑娘|大爷|大妈|老太太|老爷子|病人|患者)?$/
/** "先夹胆囊管，对吧？" tells it. */
const TAG = /(?<=.{4})[，,](对吧|是吧|对吗|是吗|对不对|是不是)[?？]?$/
/** Wants to hear again what was said. */
const REPEATS =
  /重复|复述|遍|演示|考考|比划|说说|讲讲|说看|(说|念|讲|做).{0,4}(一下|我听|我看|看$)|听听(您|你)|记(得|住)(了)?(多少|什么|啥|哪)/
/** "您是他什么人？" */
const WHO =
  /^(您|你|请问您?)(跟他|跟她)?是(他|她|病人|患者|孩子)?(的)?(谁|什么人|爱人|老伴|家属|儿子|女儿|妈妈|爸爸|妻子|丈夫|什么关系)(吧|吗|啊|呀)?[?？]?$/
/** Only calls somebody. */
const CALLS =
  /^(教授|主任|老师|.老师|.主任|大爷|大妈|大姐|大哥|大娘|阿姨|叔叔?|爷爷|奶奶|护士长|各位(老师)?|宝妈|家属|师傅|小.|老.|.医生|行|好|嗯|哎|哦|哦对|对了|想?问一?下?(您|你)?|请问|(不好意思|抱歉|对不起|等等|打断一下|麻烦您?|您好|你好)(老师|主任|啊|了|哈)?|.{0,6}(老师|主任|教授|医生|大夫|大家|各位|师兄|师姐|护士长)(们)?(上午|下午|早上|晚上|早|你|您)?好?)$/
const CLOSES: ReadonlySet<string> = new Set(['finished', 'bye'])
/** Whoever says this has said what he thinks himself. */
const VIEW = /我(想|觉得|认为|考虑|打算|准备|倾向)|^(考虑|打算|准备|倾向)/

/** A part of the line, and what was written down as the answer to it. */
interface Meant extends Said {
  like: number
  known: string | null
  entry?: Entry | undefined
}

interface Touch {
  item: Item
  certain: boolean
  /** The item has become complete by this. */
  fresh: boolean
}

const OWN: ReadonlySet<string> = new Set(['treatment', 'diagnosis', 'against', 'ahead'])

/** "麻烦您写一下会诊意见" */
const WISHES =
  /^(那|还|再|也|就)?(麻烦|劳烦|烦请|拜托|请(?!问|教)|帮)(你|您|我)?.{3}|[你您](再|先|等会儿?|晚上|夜里|接(了|完)?班)*(帮|替)(我|忙|他|她)|你.{0,6}[去来](看|瞧|问|量|测|谈|催|追)/
/** Asks a relative how it is with the patient or at home, not whether all was understood. */
const ABOUT_THEM =
  /^(?!.*(还是|能|可以|愿意|接受|同意|想|觉得|担心|记|白|清楚|懂|理解|问|[好行]吗)).*([他她]|家里|爱人|孩子|过敏)/
const SMALL_WORDS = /[他她您我你有没不吗呢的了是在还么这那好就也都一？]/g

class Meeting {
  readonly turns: MeetingTurn[] = []
  private readonly parts = new Map<string, Set<string>>()
  /** The clauses that told an item, by its label. */
  readonly texts = new Map<string, string[]>()
  /** Whatever was told, clause by clause. */
  private readonly heard: string[] = []
  private readonly complete = new Set<string>()
  private readonly asked = new Map<string, number>()
  /** Words of the trade that have come up. */
  private readonly words = new Set<string>()
  /** How often the other side has asked what one means. */
  private puzzled = 0
  /** Lines of the sheet that have been answered. */
  private readonly given = new Set<Entry>()
  private pending: Item | null = null
  private question = ''
  private silent = 0
  private view = false
  private cleared = false
  private heldBack = false

  constructor(
    readonly script: Script,
    private readonly patient: Patient,
    private readonly sheet: Sheet,
  ) {
    if (script.begins) this.pending = script.items[0] ?? null
  }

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
    const all = clausesOf(line.replace(TAG, '')).map((text) =>
      text.replace(
        /(?<=.{3})(教授|老师|主任|医生|大夫|阿姨|大爷|大姐|大哥|兄弟|各位|哈|喽|啦)([?？]?)$/,
        '$2',
      ),
    )
    const spoken = all.filter((text) => !CALLS.test(text))
    const clauses = (spoken.length ? spoken : all).map((text, index, texts) =>
      this.understood(text, texts[index + 1]),
    )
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
    for (const { text, meaning } of clauses)
      if (text.length > 5 && !meaning.startsWith('?') && !CLOSES.has(meaning)) this.heard.push(text)
    const before = new Set(this.texts.keys())
    const touched = clauses.flatMap((said) => this.take(said))
    turn.told = [...new Set(touched.flatMap(({ item, fresh }) => (fresh ? item.label : [])))]
    turn.evaded = Boolean(
      this.pending && !touched.length && !clauses.some(({ meaning }) => meaning.startsWith('?')),
    )
    const memory = (said: Said, written: boolean): Memory => ({
      told: (label) => this.texts.get(label) ?? [],
      heard: this.heard,
      missing: this.untold,
      cleared: this.cleared,
      asked: this.question,
      view: this.view,
      news: NEWS.test(line),
      written,
      again: this.script.items.some(({ label, by }) => by.includes(said.meaning) && before.has(label)),
      choose: this.choose,
    })
    turn.reply = this.answer(line, clauses, touched, turn, memory)
    this.turns.push(turn)
  }

  /** What a clause means here: only what can be said in this scene counts. */
  private understood(text: string, next = ''): Said {
    // "会不会出血呢？也有，但是少": whoever answers himself has asked nothing.
    const own =
      asks(text) &&
      next &&
      !asks(next) &&
      (/呢[?？]?$|^为什么/.test(text) ||
        ANSWERS.test(next) ||
        /^休息|(可以|能|行|会)的?$|[周天月]吧$/.test(next))
    const plain = own
      ? text
          .replace(/会不会/, '会')
          .replace(/有没有/, '有')
          .replace(/为什么|[呢吗][?？]?$|[?？]$/g, '')
      : text
    if (this.script.layman && WHO.test(plain)) return { text: plain, meaning: '?who' }
    if (BEGINS.test(plain)) return { text: plain, meaning: 'introduce' }
    if (ENDS.test(plain)) return { text: plain, meaning: 'finished', certain: true }
    if (/^(好的?|行|明白)我/.test(plain)) return { text: plain, meaning: 'ok' }
    const asking = asks(plain)
    const by = new Set(this.script.items.flatMap((item) => item.by))
    // An answer to what was just asked is likelier than anything else.
    const open = this.pending && !this.complete.has(this.pending.label) ? this.pending : null
    const [best, second] = guesses(plain)
      .filter(
        ({ label }) =>
          (label !== '?repeat' || REPEATS.test(plain)) &&
          ((label.startsWith('?') && !own) || by.has(label) || ANYWHERE.has(label)),
      )
      .slice(0, 5)
      .map(({ label, score }) => ({
        label,
        sure: score,
        score: score + (label !== 'sign' && open?.by.includes(label) ? 0.5 : 0),
      }))
      .sort((one, other) => other.score - one.score)
    const doubtful = best && (GRAVE.has(best.label) || (SHORT.has(best.label) && text.length > 4))
    const sure = best && best.score >= (doubtful ? 1.2 : UNSURE)
    if (
      asking &&
      !this.script.layman &&
      PLANS.test(plain) &&
      !PATIENT.test(plain) &&
      !STEPS.has(best?.label ?? '')
    )
      return { text: plain, meaning: '?opinion' }
    // Whatever follows a question in so many words is meant as its answer.
    if (!sure)
      return {
        text: plain,
        meaning: asking
          ? '?'
          : (plain.length > 6 && open?.by.find((one) => /^[^?]/.test(one) && one !== 'sign')) || '',
      }
    const close = second && second.score > Math.max(UNSURE, best.score * 0.4)
    return {
      text: plain,
      meaning: best.label,
      certain: best.sure > 0.8,
      ...(close ? { maybe: second.label } : {}),
    }
  }

  /** Notes what a clause tells, whole or in part. */
  private take({ text, meaning, certain = false, maybe = '' }: Said): Touch[] {
    return this.script.items.flatMap((item): Touch[] => {
      const { label, of = [], by, sure, words } = item
      const asking = meaning.startsWith('?') || CLOSES.has(meaning)
      const meant = by.includes(meaning) || Boolean(!asking && words?.test(text))
      const parts = this.parts.get(label) ?? new Set<string>()
      this.parts.set(label, parts)
      // How long it has lasted may stand in a question as well.
      if (sure === 'needed') for (const [part, known] of of) if (new RegExp(known).test(text)) parts.add(part)
      // A question tells nothing, but asking whether everything is clear is a step of its own.
      if (meaning.startsWith('?') && !meant) return []
      let named = false
      for (const [part, known] of of) {
        const match = new RegExp(known, 'i').exec(text)?.[0]
        if (!match || parts.has(part)) continue
        parts.add(part)
        named ||= !by.length || !meaning || sure === 'certain'
      }
      const enough = parts.size >= this.needed(item)
      // Words of the case tell it too, unless the clause plainly means something else.
      if (!meant && !(named && (enough || !by.length))) {
        if (by.includes(maybe) && !this.texts.has(label)) this.texts.set(label, [])
        return []
      }
      const texts = [...(this.texts.get(label) ?? []), text]
      this.texts.set(label, texts)
      const fresh =
        !this.complete.has(label) &&
        (enough || (meant && sure !== 'needed' && texts.length >= this.needed(item)))
      if (fresh) this.complete.add(label)
      return [{ item, fresh, certain }]
    })
  }

  private answer(
    line: string,
    clauses: readonly Said[],
    touched: readonly Touch[],
    turn: MeetingTurn,
    memory: (said: Said, written: boolean) => Memory,
  ) {
    const { script } = this
    // Nothing that a person could make sense of.
    if (!/[一-鿿]{2}|[一-鿿].*\d|\d.*[一-鿿]/.test(line) && !clauses.some(({ meaning }) => meaning))
      return script.layman ? '啊？您说什么，我没听清。' : '什么？说清楚点。'
    if (clauses.some(({ text, meaning }) => meaning === 'machine' && /[你您]/.test(text)))
      return script.layman ? '医生，您说这个我听不懂，咱还是说病人吧。' : '别走神，说病人。'
    const tells = !clauses.some(({ text }) => asks(text))
    const named = line.match(MEDICAL) ?? []
    const [word] = script.layman && tells && !EXPLAINS.test(line) ? named : []
    const isNew = word && !this.words.has(word)
    for (const one of named) this.words.add(one)
    if (isNew && this.puzzled < 2) {
      this.puzzled++
      turn.notUnderstood = true
      return `等等，您说的『${word}』是什么意思？`
    }

    const heeded = script.heeds ? agreed(line) : null
    if (heeded) return heeded
    const whole = this.whole(line, clauses)
    if (whole.length) {
      for (const entry of whole) this.given.add(entry)
      const said = whole
        .map(({ says }) => this.spoken(says))
        .reduce((all, says) => this.joined([all, unsaid(says, all)]), '')
      const asked = this.untold.find(({ ask }) => said.includes(ask))
      if (asked) this.ask(asked, asked.ask)
      return said
    }
    const pieces = piecesOf(clauses, this.find).map((piece) => this.meant(piece))
    // "您给我讲一遍，药怎么吃？" asks for one thing, in the trainee's own words.
    const again =
      !script.layman &&
      !/复述|重复/.test(line) &&
      pieces.some(({ known, meaning }) => known && meaning.startsWith('?'))
        ? undefined
        : pieces.find(({ meaning }) => meaning === '?repeat')
    const asking = again
      ? [{ ...again, text: line, known: null }]
      : pieces.filter(({ meaning }) => meaning.startsWith('?'))
    // Beside an answer written for just this, stock phrases only disturb; what the papers say doesn't.
    const written = asking.some(({ known }) => known)
    const stock = (piece: Meant) => script.says(piece, memory(piece, written)) ?? []
    const answers = [
      ...new Set(
        asking.flatMap(
          (piece) => piece.known ?? (written && !OF_PAPERS.has(piece.meaning) ? [] : stock(piece)),
        ),
      ),
    ].slice(0, 2)
    const told = pieces.filter(({ meaning }) => !meaning.startsWith('?') && !CLOSES.has(meaning))
    // What hasn't come yet decides how the rest is meant.
    const open = told.filter(({ text }) => PENDING.test(text))
    const best = (open.length ? open : told)
      .filter(({ known }) => known)
      .reduce<Meant | null>((most, one) => (most && most.like >= one.like ? most : one), null)
    const reactions = touched.flatMap(({ item, fresh, certain }) =>
      fresh && certain && item.react ? item.react : [],
    )
    // No sheet knows a number that has just come in.
    const alarms = script.layman || !NEWS.test(line) ? [] : told.flatMap(({ text }) => beyond(text) ?? [])
    const remarks = alarms.length
      ? alarms.map(this.spoken)
      : best?.known
        ? [best.known]
        : reactions.length
          ? reactions
          : told.flatMap(stock)
    const notes = remarks.filter((text) => text.endsWith(NOTED))
    const remark = notes.length > 1 ? (script.voices ? '王主任：' : '') + '好，都记下了。' : remarks.at(-1)
    const parts = [...answers, ...(remark && !answers.length ? [remark] : [])]
    for (const { known, entry } of pieces) if (known && entry && parts.includes(known)) this.given.add(entry)
    if (clauses.some(({ meaning }) => CLOSES.has(meaning)))
      return this.joined([...new Set([...parts.slice(0, 1), this.close()])])
    const said = parts.join('')
    const asked = this.untold.find(({ ask }) => said.includes(ask))
    if (asked) this.ask(asked, asked.ask)
    // One question at a time, and none on top of an answer or of a mere remark.
    const progress = turn.told.length > 0
    const enough = script.eager ? answers.length && !progress : answers.length || (parts.length && !progress)
    if (asked || enough || /[？?]$/.test(said)) return this.joined(parts)
    const next = this.next(touched, progress, line.length > 5)
    // Whoever asks one thing after the other still shows that he has heard the last one.
    const heard = script.eager && touched.length && !parts.length ? [script.heard ?? '嗯。'] : parts
    if (next === script.cleared && answers.length) return this.joined(parts)
    if (next) return this.joined([...heard, next])
    return this.joined(parts.length ? parts : [script.nods[this.turns.length % script.nods.length] ?? ''])
  }
  /** The one answer to all that was said, or one to each of two questions. */
  private whole(line: string, clauses: readonly Said[]): Entry[] {
    const means = (...known: string[]) => clauses.some(({ meaning }) => known.includes(meaning))
    const alarm = !this.script.layman && NEWS.test(line) && clauses.some(({ text }) => beyond(text))
    // A teacher wants to hear first what the trainee thinks.
    const back = this.script.teaches && !this.view && !this.texts.size && means('?opinion')
    // Who has heard little can only say that again.
    const again = means('?repeat') && (!this.script.layman || this.complete.size < 4)
    if (alarm || back || again || (this.script.layman && means('?who'))) return []
    const match = this.best(line)
    const ends =
      !means('bye') && clauses.some(({ meaning, text }) => meaning === 'finished' && text.length < 9)
    if (!match || match.like < (ends ? SURELY : LOOSELY)) return []
    // "引流管留几天？头要放平吗？" surely asks two things, "要不要抗凝，还是先等等" maybe one.
    const sentences = line.split(/[？?]/).filter((text) => text.length > 3)
    const [, next = ''] = sentences
    const apart = sentences.length === 2 && !next.startsWith('是') && (/[？?]$/.test(line) || asks(next))
    const questions = apart
      ? sentences
      : clauses.map(({ text }) => text).filter((text) => text.length > 3 && asks(text))
    const [question = ''] = questions
    if (this.script.layman && questions.length === 1 && clauses.length > 1) {
      const answer = this.forgotten(question, match.entry)
      if (answer)
        return line.startsWith(question.slice(0, -1)) ? [answer, match.entry] : [match.entry, answer]
    }
    if (questions.length !== 2 || match.like >= (apart ? WORD_FOR_WORD : SURELY)) return [match.entry]
    const answers = questions.flatMap((text) => this.best(text) ?? [])
    const clear = answers.every(
      ({ like, entry }) => like > (apart ? CLEARLY : PLAINLY) && entry.asks.some((text) => asks(text)),
    )
    return clear ? answers.map(({ entry }) => entry) : [match.entry]
  }
  /** "他早上吃东西了吗？检查前六小时不能吃": the answer, if the relative only took up what was told. */
  private forgotten(question: string, taken: Entry) {
    if (!ABOUT_THEM.test(question) || taken.asks.some(asks)) return undefined
    if ([...question.replace(SMALL_WORDS, '')].some((char) => taken.says.includes(char))) return undefined
    const answer = this.best(question)?.entry
    return answer?.asks.some(asks) && unsaid(answer.says, taken.says) === answer.says ? answer : undefined
  }
  private best(text: string) {
    const clauses = clausesOf(text)
    const asked = clauses.filter((clause) => asks(clause))
    const wanted = clauses.filter((clause) => asks(clause) || WISHES.test(clause))
    const context = {
      complete: true,
      asking: asked.length > 0,
      ...(wanted.length && wanted.length < clauses.length ? { question: wanted.join('，') } : {}),
    }
    const part = this.fresh(text, {
      ...context,
      asks: !asked.length ? false : asked.length === clauses.length ? true : undefined,
    })
    const whole = this.fresh(text, { ...context, whole: true })
    return whole && whole.rank >= (part?.rank ?? 0) ? whole : part
  }

  private find = (text: string, before: string) => {
    const context = { asks: asks(text) }
    const alone = this.fresh(text, context)
    // "血氧掉到过91，这个要写吗" asks about what was said before.
    if (!before || !POINTS.test(text)) return alone
    const together = this.fresh(`${before}，${text}`, context)
    return together && together.like + 0.05 > (alone?.like ?? 0) ? together : alone
  }
  /** The closest line, unless its answer has been given and another one does nearly as well. */
  private fresh(text: string, context: Context) {
    const match = this.sheet.find(text, context)
    if (!match || !this.given.has(match.entry)) return match
    const other = this.sheet.find(text, { ...context, without: this.given })
    return other && other.like > match.like - 0.07 ? other : context.asks ? match : null
  }

  /** A part of the line with what the sheet of the scene has for it; what only the papers of this patient tell comes out of them. */
  private meant({ text, clauses, match }: Piece<Said>): Meant {
    const said =
      clauses.find(({ meaning }) => meaning.startsWith('?')) ??
      clauses.findLast(({ meaning }) => meaning) ??
      clauses[0]!
    const { meaning } = said
    const own = match?.entry.own
    const like = match?.like ?? 0
    const least = leastFor(meaning)[own ? 0 : 1]
    // A teacher wants to hear first what the trainee thinks.
    const back = meaning === '?opinion' && this.script.teaches && !this.view && !this.texts.size
    const known =
      match && like >= least && !back && !OF_TALK.has(meaning) ? this.spoken(match.entry.says) : null
    return { ...said, text, like: like + (own ? OWN_FIRST : 0), known, entry: match?.entry }
  }
  private spoken = (text: string) => {
    const own = this.script.himself ? text : ofHim(text, this.patient)
    return this.script.voices ? `王主任：${own}` : own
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
  private next(touched: readonly Touch[], progress: boolean, talks: boolean) {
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
    // A colleague hears a report to its end; who came with questions of his own asks one after the other.
    const patience = script.eager ? (progress ? 0 : 1) : talks ? 3 : 0
    if (this.silent < patience) {
      this.silent++
      return ''
    }
    const open = untold.filter((item) => this.times(item) < 2)
    const item = open.find((one) => !this.times(one)) ?? open[0]
    return item ? this.ask(item, this.times(item) ? (item.again ?? item.ask) : item.ask) : ''
  }

  /** The question for what is missing of something that was told in part. */
  private lacking({ label, of = [], more }: Item) {
    const parts = this.parts.get(label)
    if (typeof more === 'string') return of.every(([name]) => parts?.has(name)) ? undefined : more
    if (!more) return undefined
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

/** How close a line of the sheet comes, from hardly to just these words. */
const LOOSELY = 0.65
const CLEARLY = 0.8
const PLAINLY = 0.95
const SURELY = 1.15
const WORD_FOR_WORD = 1.3
/** Of two remarks that fit, the one about this illness. */
const OWN_FIRST = 0.16
/** From where on a line of the sheet is an answer: one about this illness, and a general one. */
function leastFor(meaning: string) {
  // What is still open only the talk itself knows.
  if (STEPS.has(meaning)) return [0.7, 2] as const
  if (OF_PAPERS.has(meaning)) return [0.7, 0.8] as const
  // Whoever listens to a report may say nothing to it; a question needs its answer.
  return meaning.startsWith('?') ? ([0.64, 0.64] as const) : ([0.75, 0.78] as const)
}
const OF_PAPERS: ReadonlySet<string> = new Set(['?patient', '?sign', '?result', '?repeat'])
/** Leans on what was said before it. */
const POINTS =
  /^(那|这|他这|她这)(个|样|种|些|条|步)?.{0,12}$|^(也|还|都)?(要|用|得|需要)?(不要|不用)?(写|记|补|停|换|查)(进去|上|吗|不)?.{0,3}[吗不么][?？]?$/
/** Only the talk itself knows who is who and what was said. */
const OF_TALK: ReadonlySet<string> = new Set(['?who', '?repeat'])
/** Asks a colleague what to do, not what is known. */
const PLANS =
  /需要|该用|该做|应该|要.{1,6}[吗不]$|([输用做加停换打查放])不\1|要不要|该不该|是不是该|能(用|做|吃|上|停|加|喝)|能不能|可不可以|可以.*吗|用什么|怎么(用|办|处理|治|选|弄|下|防|鉴别|安排)|哪个好|^(他|她)?(自己)?能.*[吗不]$|病因|原因|还(要|需要|得|用)(补|查|做|用)|合适|好$|转(科|到)|.{2}还是.{2}|加.{0,8}吗/
const PATIENT = /以前|平时|过敏|家里|以往|既往/
/** Steps of the talk itself, however they are worded. */
const STEPS: ReadonlySet<string> = new Set(['?open', '?repeat', '?understood', '?again', 'purpose'])
/** Nobody is called rude on a guess. */
const GRAVE: ReadonlySet<string> = new Set(['rude', 'machine'])
/** A word or two is enough to say these; in a long clause they are seldom meant. */
const SHORT: ReadonlySet<string> = new Set('ok no unsure greet thanks wait finished bye'.split(' '))
/** Remarks that can fall in every scene. */
const ANYWHERE: ReadonlySet<string> = new Set(
  'news comfort greet introduce thanks ok unsure no wait rude machine money odds recovery finished bye diagnosis'.split(
    ' ',
  ),
)

export const scriptFor = (file: CaseFile, patient: Patient, scenario: ScenarioKey) =>
  SCRIPTS[scenario]?.(file, patient) ?? null

const meeting = resuming(
  (file, patient, scenario: ScenarioKey) =>
    new Meeting(scriptFor(file, patient, scenario)!, patient, sheetIn(scenario, file)),
)
/** Plays the whole talk with a relative or colleague from the trainee's lines. */
export function meet(file: CaseFile, patient: Patient, scenario: ScenarioKey, lines: readonly string[]) {
  if (!SCRIPTS[scenario]) return null
  const { script, turns, texts } = meeting(file, patient, lines, scenario)
  return { script, turns: [...turns], texts: new Map(texts) }
}
