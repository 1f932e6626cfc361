import type { CaseFile, Patient } from './case'
import { chosen, OWN_WORDS } from './choice'
import { pick } from './dice'
import { Focus } from './focus'
import { greeting } from './greeting'
import { JARGON } from './jargon'
import { listen, mentions, type Heard } from './listen'
import { hear, isAsked, TELLING, UNSURE, type Clause, type ClauseAct } from './listener/hear'
import { likeness, meaningOf, type Meaning } from './listener/likeness'
import { plain } from './listener/plain'
import { mended } from './listener/sounds'
import { isTopical } from './listener/words'
import * as manner from './manner'
import type { Piece } from './pieces'
import { moody, puzzled, reactTo } from './reactions'
import { bringsAlong, matter, recall } from './recall'
import { resuming } from './resume'
import { sheetOf, type Entry, type Match, type Sheet } from './sheet'
import { checked } from './summary'
import { isSymptom, type SymptomId } from './symptoms'
import type { Facet, Topic } from './topics'
import { Said, Voice } from './voice'
import { phrasesOf, sentencesOf, unsaid } from './wording'

/** One exchange: what the doctor did with the line, and what the patient answered. */
export interface Exchange {
  heard: Heard
  reply: string
  /** What was answered of the patient's sheet, by its first wording. */
  told: string[]
  /** Topics and sides that the line asked for, also where the answer was evasive. */
  asked: string[]
  /** What the patient told without having been asked for it. */
  volunteered: string[]
  /** Questions that had been answered before. */
  repeated: number
  /** Asked in words that the patient didn't understand. */
  notUnderstood: boolean
  /** Questions that were lost because there were too many at once. */
  lost: number
}

/** Said back to the patient, not asked anew. */
const RECAP = /总结|归纳|小结|梳理|复述|也就是说|我理解|(刚才|刚刚|前面)说.*(对吧|是吧|对吗|对不对)/
const SOOTHES: ReadonlySet<ClauseAct> = new Set<ClauseAct>(['comfort', 'privacy', 'spared'])
const ALARMS: ReadonlySet<string> = new Set(['news.bad', 'operate', 'admit', 'verdict', 'rude'])
const isOpening = ({ act }: Clause) => act === 'opening'
/** Answered by what has been said so far, unless the sheet has just this. */
const OF_THE_TALK: ReadonlySet<ClauseAct> = new Set<ClauseAct>([
  'opening',
  'else',
  'more',
  'again',
  'summary',
])

/** From here on a wording means what was said. */
const MEANT = 0.5
/** Beyond this a line is what the sheet has, whatever else it sounds like. */
const SAID = 0.7
/** So many whole messages are tried beside the parts of a line, where all of it is asked. */
const MESSAGES = 4
/** It hardly can mean anything else. */
const SURELY = 0.85
/** So much closer has a wording to come to what was said together with what was asked before. */
const CLOSER = 0.08
/** So much farther may it be from a relative who was just spoken of than from the patient. */
const THEIRS = 0.3
/** Letters of a question that can do without what was asked before. */
const WHOLE = 10
const DENIAL = /^[没不].{0,7}$/
/** Reactions in one reply. */
const REACTIONS = 2

/** Goes back to something that was just denied: "那是哪一年的事？" */
const THAT = /^(那(一)?(次|回)|那是)/
/** The same, after "以前得过吗？". */
const THEN =
  /^(那(时候?|会儿|阵子?|段时间)|当时|当年|是?(哪(一?年|个?月|次)|几岁|什么时候)(做|得|切|开|查)的)/
const EVER = /以前|小时候|往年|从前|[得动开]过/
/** "什么时候的事", "当时怎么治的": only goes on about what stands before it. */
const GOES_ON =
  /^(都|大概|大约|一般|是|那|你|您|他|她|又|再)*(什么(时候|情况|原因)|啥时候|哪(一?年|个?月|天|儿|里|次|家)|几(年|个?月|天|次|岁|片|回|号)|多(久|少|长时间|大)|怎么(治|好|弄|处理|回事|来|得|引起)|为(什么|啥)(停|没|不)|当时|当年|那(次|回|时候?|会儿?|阵)|后来(怎么|呢|好)|治了|吃了(多|几)|用了(多|几)|停了(多|几)|住了(多|几)|医生(当时)?(说|怎么说))/
/** "没有，每回躺下都能回去。" */
const NEVER = /^(都|从来)?没有?，/
const isDenial = ({ says, after }: Entry) => !after && phrasesOf(says).every((phrase) => /没|不/.test(phrase))

/** "咳，一天比一天厉害，夜里更凶。" of somebody who wastes no words. */
const curt = (text: string) =>
  (/^[^，]+，[^，]+(?=，)/.exec(text)?.[0] ?? text.slice(0, -1)) + (text.at(-1) ?? '')

const RELATIVE =
  /父母|爸妈|父亲|母亲|爸爸?|妈妈?|爹|娘|哥哥?|姐姐?|弟弟?|妹妹?|兄弟姐妹|爷爷|奶奶|外公|外婆|姥姥|姥爷|老伴|爱人|丈夫|妻子|老公|老婆|媳妇|男朋友|女朋友|对象|儿子|女儿|孩子/
const NAMED = /^(还)?(记得)?(是|都)?(叫)?(什么|啥)?(名字|叫什么|叫啥)(吗|呢|啊|来着)?$/
const OF_FAMILY = new RegExp(`家里|${RELATIVE.source}`)
const relativeIn = (text: string) =>
  RELATIVE.exec(text.replace(/^(大|老|小)?(哥|姐|妹|弟|爷爷|奶奶|妈妈)/, ''))?.[0]

class Talk {
  readonly exchanges: Exchange[] = []
  private readonly said = new Said()
  private readonly voice: Voice
  private readonly focus: Focus
  private readonly sheet: Sheet
  private readonly mentioned = new Set<SymptomId>()
  /** How each thing was asked for so far. */
  private readonly answered = new Map<Entry, Array<Meaning & { turn: number }>>()
  private readonly jargon = new Set<number>()
  private readonly trusted = new Set<Topic>()
  private readonly reacted = new Set<readonly string[]>()
  private held: string[] = []
  private comforted = false
  private puzzles = 0
  private turn = 0
  private last = ''
  /** What was answered last, and how it was asked. */
  private entry: Entry | undefined
  /** All that was answered in the last line. */
  private recent: readonly Entry[] = []
  private question = ''
  /** Something in this line is put as a question. */
  private asking = false

  constructor(
    private readonly file: CaseFile,
    private readonly patient: Patient,
  ) {
    this.focus = new Focus(file, patient)
    this.voice = new Voice(patient)
    this.sheet = sheetOf(file, patient)
    // Until something else comes up, the talk is about what the sheet begins with.
    this.entry = this.sheet.entries[0]
  }

  hear(line: string) {
    this.turn++
    const heard = listen(line, { about: this.focus.topic, child: Boolean(this.file.child) })
    const { clauses, acts } = heard
    const exchange: Exchange = {
      heard,
      reply: '',
      told: [],
      asked: [],
      volunteered: [],
      repeated: 0,
      notUnderstood: false,
      lost: 0,
    }
    for (const { act, meaning } of clauses) {
      if (SOOTHES.has(act)) this.comforted = true
      if (SOOTHES.has(act) || act === 'wait') this.voice.move(-1)
      if (ALARMS.has(meaning)) this.voice.move(1)
    }
    const talk = this.answer(line, clauses, exchange).filter(Boolean).join('')
    if (talk && !acts.includes('again')) this.last = talk
    const reply = this.voice.speak(talk, this.turn, {
      answered: acts.includes('ask') || acts.includes('opening'),
      focused: acts.includes('focus'),
    })
    exchange.reply = !this.file.child && this.patient.age < 45 ? reply.replaceAll('大夫', '医生') : reply
    for (const { symptom } of mentions(exchange.reply)) this.mentioned.add(symptom)
    for (const topic of [...exchange.asked, ...exchange.volunteered])
      this.mentioned.add(topic.split('.')[0] as SymptomId)
    this.exchanges.push(exchange)
    return exchange
  }

  private choose = (choices: readonly string[], what: string) =>
    pick(choices, `${this.patient.id}:${this.turn}:${what}`)
  private usual = () => manner.talkativeness(this.patient, this.comforted)

  private answer(line: string, clauses: readonly Clause[], exchange: Exchange): string[] {
    if (exchange.heard.babble) return [this.choose(manner.PUZZLED, 'puzzled')]
    // "你妈妈的电话是多少" only sounds rude: the sheet knows better.
    const known = this.sheet.find(line, { last: this.entry })?.like ?? 0
    const rude = clauses.find(({ act }) => act === 'machine' || act === 'rude')
    if (rude && rude.certainty >= 0.5 && known < SAID) return [this.react(rude)]
    if (clauses.some(({ act }) => act === 'summary') && RECAP.test(line))
      return [this.choose(checked(line, this.file, this.patient), 'right')]
    const odd = this.unknownWord(line, clauses)
    if (odd) {
      exchange.notUnderstood = true
      const clear = hear(odd.clear, { about: this.focus.topic }).filter(
        ({ act, text }) => act === 'ask' && (this.sheet.find(text)?.like ?? 0) >= SURELY,
      )
      return [...this.answers(clear, exchange), odd.reply]
    }
    const greets = clauses.filter(
      ({ act, text }) => (act === 'greet' || act === 'introduce') && !/来(给|帮|跟|为)[您你]/.test(text),
    )
    const rest = clauses.filter((one) => !greets.includes(one))
    const hello =
      greets.length && this.turn <= 2
        ? greeting(line, this.file.arrives, { goesOn: rest.length > 0, first: this.turn === 1 })
        : ''
    if (!rest.length) return [hello || this.react(greets[0] ?? clauses[0]!)]
    const parts = [hello, ...this.answers(rest, exchange)].filter(Boolean)
    if (parts.length) return parts
    return [exchange.heard.questions.length ? puzzled(this.puzzles++ % 2) : this.react(rest.at(-1)!)]
  }

  /** Everything that a line gets an answer to. */
  private answers(clauses: readonly Clause[], exchange: Exchange): string[] {
    const parts: string[] = []
    const limit = this.usual().questions
    let told = 0
    let clause: Clause | undefined
    let reactions = 0
    const add = (texts: readonly string[]) => {
      for (const text of texts) parts.push(unsaid(text, parts.join('')))
    }
    this.asking = clauses.some(({ text }) => isAsked(text))
    const text = clauses.map((one) => one.text).join('，')
    const isBack = THAT.test(text) || (THEN.test(text) && EVER.test(this.question))
    if (
      isBack &&
      this.recent.length &&
      this.recent.every((entry) => isDenial(entry) || NEVER.test(entry.says))
    )
      return [this.choose(['没有过啊，您是不是听岔了？', '没有那回事，我刚才说的是没有。'], 'never')]
    const several = clauses.length > 1 || text.length > WHOLE
    const whole =
      several && !clauses.some(({ act }) => OF_THE_TALK.has(act))
        ? this.sheet.message(text, (asked) => isAsked(asked) === this.asking)
        : null
    const pieces: readonly Piece[] = whole
      ? [{ text, clauses, match: whole }]
      : chosen(
          text,
          clauses,
          this.find,
          several && clauses.every((one) => isAsked(one.text)) ? this.sheet.messages(text, MESSAGES) : [],
        )
    const best = Math.max(...pieces.map(({ match }) => match?.like ?? 0))
    // Whoever is asked what brings him here says that, not "好，我想想。" as well.
    const opens = this.said.nothing && clauses.some(isOpening)
    if (opens && !pieces.some((piece) => piece.clauses.some(isOpening))) add(this.complaint(exchange))
    let before: Entry | undefined
    const recent: Entry[] = []
    for (const piece of pieces) {
      const { match } = piece
      // "以前有过吗，什么时候的事": there is nothing more to tell of what never was.
      if (before && isDenial(before) && GOES_ON.test(piece.text) && match?.entry.after !== before) continue
      before = match?.entry
      if (before) recent.push(before)
      if (opens && match?.entry.remark && !piece.clauses.some(isOpening)) continue
      const clear = (match?.like ?? 0) >= MEANT
      if (match && clear) exchange.told.push(match.entry.asks[0] ?? '')
      const kept = piece.clauses.find(({ act }) => OF_THE_TALK.has(act) && !this.answersBetter(act, match))
      if (kept) add(this.ofTheTalk(kept, exchange))
      else if (match && clear) {
        if (match.entry.remark) {
          if (reactions++ < REACTIONS) add([this.takenUp(piece, match.entry, exchange)])
        } else if (told < limit) {
          // "没发烧" costs nobody any thought, nor does another part of the same question.
          if (!DENIAL.test(match.entry.says) && piece.clauses[0] !== clause) told++
          clause = piece.clauses[0]
          add(this.tell(piece, match.entry, exchange))
        } else exchange.lost++
      } else add(this.remembered(piece, exchange) ?? (best >= MEANT ? [] : this.fallback(piece)))
    }
    this.recent = recent
    if (whole) {
      // What is asked next goes on from the last thing in it.
      this.question = clauses.at(-1)!.text
      this.entry = this.sheet.find(this.question)?.entry ?? whole.entry
    }
    if (exchange.lost > 1)
      parts.push(this.choose(['您还问什么来着？', '后面那个是问什么？我没记住。'], 'lost'))
    return parts
  }

  /** The wording that comes closest; a few words are heard together with what was asked before them. */
  private find = (
    text: string,
    before: string,
    clauses: readonly Clause[],
    without?: ReadonlySet<Entry>,
  ): Match | null => {
    const last = before ? this.sheet.find(before, { last: this.entry })?.entry : this.entry
    const marked = isAsked(text)
    const asks =
      marked && clauses.every(({ act }) => act === 'ask')
        ? true
        : !marked && !this.asking && clauses.every(({ act }) => TELLING.has(act))
          ? false
          : undefined
    // "您母亲跟谁住，身体好吗" goes on about her.
    const person = /[您你]/.test(text) ? null : relativeIn(before)
    const theirs =
      person && !relativeIn(text) ? this.sheet.find(person + text, { last, asks, without }) : null
    // "吃过降压药吗，叫什么名字" doesn't ask who the patient is.
    const asked = before || this.question
    const thing = NAMED.test(text) && /药|针|片/.test(asked) ? `药${text}` : text
    const context = { last, recent: before ? [] : this.recent, asks, anew: !before, without }
    const typed = this.sheet.find(thing, context)
    const alone = this.spelt(text, typed, context)
    if (theirs && alone && theirs.like > alone.like - THEIRS && OF_FAMILY.test(theirs.entry.asks.join()))
      return theirs
    const named = clauses.some(({ words }) => words.some((word) => isTopical(word) || word.kind === 'part'))
    if (!alone || alone.like > 0.75 || text.length > WHOLE || !asked || (before && named)) return alone
    const together = this.sheet.find(`${asked}，${text}`, { last, asks, without })
    // "血压高不高，有多少年了": the first answer may have told both.
    const told = before && together?.entry === last
    return together && (told || together.entry !== last) && together.like - CLOSER > alone.like
      ? together
      : alone
  }

  /** "出汉了吗": perhaps a word was typed by its sound only. */
  private spelt(text: string, typed: Match | null, context: Parameters<Sheet['find']>[1]) {
    if (typed && typed.like > OWN_WORDS) return typed
    const meant = mended(plain(text))
    const other = meant === plain(text) ? null : this.sheet.find(meant, context)
    return other && other.like > (typed?.like ?? 0) + CLOSER ? other : typed
  }

  /** Whether the sheet answers better what seems to ask for the complaint, for more or for the same again. */
  private answersBetter(act: ClauseAct, match: Match | null) {
    const like = match?.like ?? 0
    if (act !== 'opening') return like >= SAID
    // Nobody asks twice what brings the patient here.
    if (!this.said.nothing) return like >= MEANT
    return (
      like >= SURELY + 0.1 && !hear(match?.entry.asks[0] ?? '').some((clause) => clause.act === 'opening')
    )
  }

  /** Opens the talk, asks for more or for the same again. */
  private ofTheTalk({ act, text }: Clause, exchange: Exchange): readonly string[] {
    if (act === 'opening') return this.complaint(exchange)
    if (act === 'else') return [this.otherComplaints(exchange)]
    if (act === 'more') return this.further(exchange)
    if (act === 'again') return [this.last ? `我说，${this.last}` : '']
    return [this.choose(checked(text, this.file, this.patient), 'right')]
  }

  /** The answer that is written down for this person. */
  private tell({ text, clauses }: Piece, entry: Entry, exchange: Exchange): string[] {
    const { topic, side, dodge, absent } = this.noteAsked(clauses, entry, exchange)
    const meaning = meaningOf(text)
    const earlier = this.answered.get(entry) ?? []
    this.answered.set(entry, [...earlier, { ...meaning, turn: this.turn }])
    const repeats = earlier.filter(
      (one) => one.turn < this.turn && likeness(one.at, meaning.at) > SURELY,
    ).length
    if (repeats) exchange.repeated++
    this.entry = entry
    this.question = text
    if (dodge && this.guarded(topic)) return [dodge]
    const brought = topic && !side && !entry.whole && bringsAlong(this.file, this.patient, topic)
    const says = brought
      ? recall(this.file, this.patient, topic).answer.slice(0, 1).join('')
      : this.saying(entry)
    const sentences = this.voice.sentences(this.usual().sentences)
    const all = sentencesOf(says)
    const more = sentences > 2 && !absent && entry.follows[0] ? [this.saying(entry.follows[0])] : []
    const spoken = [...(sentences < 2 ? all.slice(0, 1).map(curt) : all), ...more]
    for (const one of spoken) this.said.note(one, this.turn)
    const told = this.voice.colour(spoken.join(''), { side, absent, symptom: isSymptom(topic ?? '') })
    return [repeats ? this.reproach(repeats) + told : told]
  }

  private saying = ({ says, topic }: Entry) =>
    topic ? recall(this.file, this.patient, topic).answer.join('') : says

  /** What the clauses ask for, as the score counts it; where they leave it open, what the wording stands for. */
  private noteAsked(clauses: readonly Clause[], entry: Entry, exchange: Exchange) {
    const questions = clauses.filter(({ act }) => act === 'ask')
    const clear = questions.filter(({ certainty }) => certainty >= UNSURE)
    const meant =
      clear.length || !questions.length
        ? clear
        : hear(entry.asks[0] ?? '').filter(({ act, certainty }) => act === 'ask' && certainty >= UNSURE)
    let last: { topic?: Topic; side?: Facet | undefined; dodge?: string | undefined; absent: boolean } = {
      absent: /^[没不][^，]*$/.test(entry.says),
    }
    for (const clause of meant) {
      const { topic, side } = this.focus.meant(clause)
      const { absent, dodge } = recall(this.file, this.patient, topic, side)
      exchange.asked.push(side ? `${topic}.${side}` : topic, ...this.alsoAsked(topic, side, clause.text))
      // After "吃了布洛芬" one goes on about the pills.
      const pills =
        side === 'treatment' && topic === this.file.main && !absent && !entry.says.startsWith('没')
      this.focus.turnTo(pills ? 'remedy' : topic, absent)
      last = { topic, side, dodge, absent: last.absent }
    }
    return last
  }

  /** Whoever asks for a cold or for too much work asks for the cause; whoever asks what was taken, for the pills. */
  private alsoAsked(topic: Topic, side: Facet | undefined, text: string) {
    if (topic === 'cold' || topic === 'stress') return [`${this.file.main}.trigger`]
    return side === 'treatment' && text.includes('药') ? ['medication'] : []
  }

  /** What the case tells of a thing that no wording on the sheet came close to. */
  private remembered({ clauses }: Piece, exchange: Exchange): string[] | null {
    const found: string[] = []
    for (const clause of clauses) {
      if (clause.act !== 'ask' || clause.certainty < 0.8) continue
      const { topic, side } = this.focus.meant(clause)
      const known = matter(this.file, this.patient, topic)
      if (!known || (side && !known[side])) continue
      const { answer, absent } = recall(this.file, this.patient, topic, side)
      exchange.asked.push(side ? `${topic}.${side}` : topic)
      this.focus.turnTo(topic, absent)
      this.said.note(answer[0] ?? '', this.turn)
      found.push(answer[0] ?? '')
    }
    return found.length ? found : null
  }

  /** What somebody says to a remark, in his mood where he has one. */
  private takenUp({ clauses }: Piece, entry: Entry, exchange: Exchange) {
    if (clauses.every(({ act }) => act === 'ask')) this.noteAsked(clauses, entry, exchange)
    this.entry = entry
    this.question = ''
    const own = this.voice.atEase
      ? null
      : clauses.map(({ meaning }) => moody(meaning, this.patient, this.reacted)).find(Boolean)
    return own ? this.choose(own, 'mood') : entry.says
  }

  private fallback({ clauses }: Piece) {
    const remark = clauses.find(({ act }) => act !== 'ask')
    return remark ? [this.react(remark)] : []
  }

  private react = ({ act, meaning }: Clause) => this.choose(reactTo(meaning, this.patient, this.reacted), act)

  /** Asks back once for a word of the trade that the doctor left unexplained; the rest of the line is clear. */
  private unknownWord(line: string, clauses: readonly Clause[]) {
    const simple = this.patient.comm_style === 'low_literacy' || this.patient.comm_style === 'elderly_vague'
    const asking = clauses.some(({ act }) => act === 'ask')
    if (!asking || /就是|意思是|也就是|比如|换句话/.test(line) || this.jargon.size >= (simple ? 4 : 2))
      return null
    const index = JARGON.findIndex(
      ({ words, hard }, one) => (simple || hard) && !this.jargon.has(one) && words.test(line),
    )
    if (index < 0) return null
    const word = JARGON[index]?.words.exec(line)?.[0] ?? ''
    // "有没有放射到左胳膊、下巴" explains itself.
    const phrase = line.split(/[，。？！；?!,;]/).find((one) => one.includes(word)) ?? ''
    const rest = phrase.replace(word, '')
    if (!simple && rest.length > 7 && (this.sheet.find(rest)?.like ?? 0) >= SURELY) return null
    this.jargon.add(index)
    return {
      reply: this.choose(
        [`『${word}』是什么意思啊？`, `您说的『${word}』我没听懂，能说简单点吗？`],
        'jargon',
      ),
      clear: line.replace(word, '').replace(/^[、和跟与]|(?<=[，。])[、和跟与]/g, ''),
    }
  }

  private complaint(exchange: Exchange): string[] {
    const chief = typeof this.file.chief === 'string' ? [this.file.chief] : this.file.chief
    const [first = '', ...rest] = chief
    if (!this.said.nothing && this.said.known(first)) return this.further(exchange)
    this.said.note(first, this.turn)
    exchange.volunteered.push('chief', this.file.main)
    const sentences = this.voice.sentences(this.usual().sentences)
    this.held = rest.slice(sentences - 1)
    return [first, ...rest.slice(0, sentences - 1)]
  }

  /** Some things a person admits only to a doctor who asks again or has won some trust. */
  private guarded(topic: Topic | undefined) {
    const { comm_style, emotion, difficulty } = this.patient
    const careful = comm_style === 'reluctant' || emotion === 'denial' || difficulty === 'hard'
    if (!topic || !careful || this.comforted || this.trusted.has(topic)) return false
    this.trusted.add(topic)
    return true
  }

  /** The same question once more, and again and again. */
  private reproach = (times: number) =>
    this.choose(
      times > 1 ? manner.FED_UP[this.patient.emotion] : manner.REPEATED[this.patient.comm_style],
      'again',
    )

  /** The complaints nobody has asked about yet. */
  private otherComplaints(exchange: Exchange) {
    const left = (Object.keys(this.file.matters) as Topic[]).filter(
      (topic): topic is SymptomId =>
        isSymptom(topic) &&
        topic !== this.file.main &&
        topic !== 'gas' &&
        !this.mentioned.has(topic) &&
        !recall(this.file, this.patient, topic).absent,
    )
    if (!left.length)
      return this.choose(['没有了，就这些。', '别的没有了。', '就这些，别的没什么。'], 'nothing')
    const named = left.slice(0, this.usual().complaints)
    exchange.volunteered.push(...named)
    const texts = named.map((topic) => recall(this.file, this.patient, topic).answer[0] ?? '')
    for (const text of texts) this.said.note(text, this.turn)
    if (named[0]) this.focus.turnTo(named[0], false)
    return texts.join('还有，')
  }

  /** "Tell me more": what was left out, else another side of what the talk is about. */
  private further(exchange: Exchange): string[] {
    const next = this.held.shift()
    if (next) {
      this.said.note(next, this.turn)
      return [next]
    }
    for (const topic of new Set([this.focus.topic, this.file.main])) {
      const known = matter(this.file, this.patient, topic)
      for (const side of ['character', 'site', 'pattern', 'course', 'onset', 'severity'] as const) {
        if (!known?.[side]) continue
        const [first = ''] = recall(this.file, this.patient, topic, side).answer
        if (this.said.known(first)) continue
        this.said.note(first, this.turn)
        exchange.volunteered.push(`${topic}.${side}`)
        return [first]
      }
    }
    return [this.choose(['大概就是这样，别的也想不起来了。', '就这些了，您接着问吧。'], 'enough')]
  }
}

const talk = resuming((file, patient) => new Talk(file, patient))
/**
 * Plays the whole talk from the doctor's lines. The same lines always bring the same answers,
 * so a transcript is all that has to be kept.
 */
export const talkWith = (file: CaseFile, patient: Patient, lines: readonly string[]): Exchange[] => [
  ...talk(file, patient, lines).exchanges,
]
