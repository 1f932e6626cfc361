import type { CaseFile, Patient } from './case'
import { pick } from './dice'
import { Focus } from './focus'
import { askedBack, bodily, missing, scar, shrug, unsure } from './gaps'
import { greeting } from './greeting'
import { JARGON } from './jargon'
import { listen, mentions, type Heard } from './listen'
import { hear, UNSURE, type Clause, type ClauseAct } from './listener/hear'
import * as manner from './manner'
import { mention, ownWords, shares } from './ownWords'
import { otherSide, soreness, unmarked } from './parts'
import { puzzled, reactTo } from './reactions'
import { matter, neglect, recall, taken, type Memory } from './recall'
import { checked } from './summary'
import { isSymptom, type SymptomId } from './symptoms'
import type { Facet, Topic } from './topics'
import { Said, Voice } from './voice'
import { caused, echoes, joined, likeness } from './wording'

/** One exchange: what the doctor did with the line, and what the patient answered. */
export interface Exchange {
  heard: Heard
  reply: string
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

/** What comes to mind at a question: its topic and side, the answer and what follows on asking further. */
interface Thought extends Pick<Memory, 'answer' | 'absent' | 'dodge'> {
  topic: Topic
  side: Facet | undefined
  /** Answered without having been understood: it neither counts as asked nor changes what the talk is about. */
  loose?: boolean
}

/** Said back to the patient, not asked anew. */
const RECAP = /总结|归纳|小结|梳理|复述|也就是说|我理解|(刚才|刚刚|前面)说.*(对吧|是吧|对吗|对不对)/
/** These call for no answer where something else in the line does. */
const PASSING: ReadonlySet<ClauseAct> = new Set<ClauseAct>([
  'agree',
  'tell',
  'summary',
  'greet',
  'introduce',
  'thanks',
  'wait',
  'follows',
  'focus',
])
const SOOTHES: ReadonlySet<ClauseAct> = new Set<ClauseAct>(['comfort', 'privacy', 'spared'])
const ALARMS: ReadonlySet<string> = new Set(['news.bad', 'operate', 'admit', 'verdict', 'rude'])
const THEN = /当时|那时|那次|那回/
/** Asked in words that may stand in any story: "像石头压着", "一阵一阵". */
const STYLE: ReadonlySet<Facet | undefined> = new Set<Facet>([
  'character',
  'pattern',
  'radiation',
  'site',
  'posture',
  'breathing',
  'eating',
  'moving',
  'night',
  'worse',
  'colour',
])
const NEGLECT = /(为什么|为啥|怎么)(就|也)?(不|没)/
/** Asks for one cause among others: "吃坏东西了吗", not "吃了什么". */
const OPEN = /什么|啥|哪|怎么|为何|多少|几/
/** Takes for granted what was asked before it. */
const CHOICE = /什么|啥|哪|怎么|多少|多[大高长]|几|还是|谁/

/** What helps or harms is a question of its own, which the complaint itself doesn't answer. */
const TRIED: ReadonlySet<Facet | undefined> = new Set<Facet>(['relief', 'worse'])
/** Can be in any part of the body, and is told of one. */
const ANYWHERE: ReadonlySet<Topic> = new Set<Topic>(['ankleSwell', 'swelling', 'rash', 'itch', 'numb'])
/** Asked of the illness as a whole where the thing named before is absent. */
const LASTING: ReadonlySet<Facet | undefined> = new Set<Facet>([
  'onset',
  'pace',
  'trigger',
  'course',
  'pattern',
  'treatment',
  'relief',
  'worse',
  'severity',
  'character',
  'site',
])

class Talk {
  readonly exchanges: Exchange[] = []
  private readonly said = new Said()
  private readonly voice: Voice
  private readonly focus: Focus
  private readonly mentioned = new Set<SymptomId>()
  /** The questions answered so far, by what they asked for. */
  private readonly answered = new Map<string, string[]>()
  private readonly jargon = new Set<number>()
  private readonly trusted = new Set<Topic>()
  private readonly reacted = new Set<readonly string[]>()
  private held: string[] = []
  private comforted = false
  private ownQuestions = 0
  private puzzles = 0
  private turn = 0
  private last = ''

  constructor(
    private readonly file: CaseFile,
    private readonly patient: Patient,
  ) {
    this.focus = new Focus(file, patient)
    this.voice = new Voice(patient)
  }

  hear(line: string) {
    this.turn++
    const heard = listen(line, { about: this.focus.topic, child: Boolean(this.file.child) })
    const { clauses, acts } = heard
    const exchange: Exchange = {
      heard,
      reply: '',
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
    exchange.reply = this.file.child
      ? reply.replace(/我这儿(?=难受)|我(?=这个|身体)/g, '孩子')
      : this.patient.age < 45
        ? reply.replaceAll('大夫', '医生')
        : reply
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
    const first = clauses.find(({ act }) => act === 'machine' || act === 'rude' || act === 'askIllness')
    if (first && first.certainty >= 0.5) return [this.react(first)]
    if (clauses.some(({ act }) => act === 'summary') && RECAP.test(line))
      return [this.choose(checked(line, this.file, this.patient), 'right')]

    const odd = this.unknownWord(line, clauses)
    if (odd) {
      exchange.notUnderstood = true
      const clear = hear(odd.clear, { about: this.focus.topic }).filter(({ act }) => act === 'ask')
      return [...this.answers(clear, exchange), odd.reply]
    }
    const parts: string[] = []
    const questions = clauses.filter(({ act }) => act === 'ask')
    const busy = questions.some(({ certainty }) => certainty >= UNSURE)
    const opens = clauses.some(({ act }) => act === 'opening')
    if (this.turn <= 2 && clauses.some(({ act }) => act === 'greet' || act === 'introduce'))
      parts.push(greeting(line, this.file.arrives, { goesOn: opens || busy, first: this.turn === 1 }))
    const done = new Set<string>()
    let pending: Clause[] = []
    const settle = () => {
      parts.push(...this.answers(pending, exchange))
      pending = []
    }
    for (const clause of clauses) {
      const { act, meaning } = clause
      if (act === 'ask') {
        pending.push(clause)
        continue
      }
      if (done.has(act)) continue
      done.add(act)
      if (parts.length && PASSING.has(act)) continue
      if (PASSING.has(act) && (busy || clauses.some((other) => !PASSING.has(other.act)))) continue
      settle()
      if (act === 'opening') parts.push(...this.complaint(exchange))
      else if (act === 'else') {
        if (!busy) parts.push(this.otherComplaints(exchange))
      } else if (act === 'more') parts.push(...this.further(exchange))
      else if (act === 'invite') parts.push(manner.OWN_QUESTIONS[Math.min(this.ownQuestions++, 3)] ?? '')
      else if (act === 'summary') parts.push(this.choose(checked(line, this.file, this.patient), 'right'))
      else if (act === 'again') parts.push(this.last ? `我说，${this.last}` : '')
      else if (act === 'agree')
        parts.push(...(this.held.length ? this.further(exchange) : ['嗯。大夫，我这到底是怎么回事啊？']))
      else parts.push(this.react(clause, busy))
      if (meaning === 'advise.quit') this.held = []
    }
    settle()
    if (parts.filter(Boolean).length) return parts
    const lost = questions.at(-1)
    if (lost)
      return [
        shrug(this.file, lost.text) ?? askedBack(lost.text, this.puzzles) ?? puzzled(this.puzzles++ % 2),
      ]
    return [this.choose(['嗯。', '嗯，我知道了。', '哦，好。'], 'nod')]
  }

  /** What somebody says to a clause that asks nothing; in passing, only its first words. */
  private react({ act, meaning, text }: Clause, passing = false) {
    const said = this.choose(this.fitting(meaning, text) ?? reactTo(meaning, this.patient, this.reacted), act)
    return passing ? said.replace(/(?<=.{2}[，。！？]).*$/, '').replace(/[，？]$/, '。') : said
  }

  /** Where the answer depends on who is asked: nobody promises to give up what he never did. */
  private fitting(meaning: string, text: string): readonly string[] | null {
    const absent = (topic: Topic) => recall(this.file, this.patient, topic).absent
    if (meaning === 'advise.quit') {
      const habits = (['smoking', 'alcohol'] as const).filter((topic) =>
        (topic === 'smoking' ? /烟|抽/ : /酒/).test(text),
      )
      return habits.length && habits.every(absent)
        ? [habits.length > 1 ? '我不抽烟也不喝酒。' : '这个我本来就不碰。']
        : null
    }
    if (meaning === 'advise.drink' && /少喝|别喝|不要喝|不能喝|超过/.test(text)) return ['好，水我少喝点。']
    if (meaning === 'offer.water' && !absent('thirst')) return ['好，麻烦您了，正渴着呢。']
    if (meaning === 'offer.pain') {
      const hurts = matter(this.file, this.patient, this.file.main)?.severity
      return /十分|九分|受不了|打滚|钻心|睡/.test(String(hurts)) ? ['好好好，快给我止止疼吧。'] : null
    }
    if (meaning === 'comfort.feel' && this.voice.atEase) {
      const topic = /睡|宿|觉/.test(text) ? 'sleep' : this.file.main
      const told = recall(this.file, this.patient, topic, topic === 'sleep' ? undefined : 'severity')
      return told.absent || told.vague ? null : [`是啊，${told.answer[0] ?? ''}`]
    }
    return null
  }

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
    this.jargon.add(index)
    const word = JARGON[index]?.words.exec(line)?.[0] ?? ''
    const phrases = line.split(/(?<=[。？！，；?!,;])/)
    return {
      reply: this.choose(
        [`『${word}』是什么意思啊？`, `您说的『${word}』我没听懂，能说简单点吗？`],
        'jargon',
      ),
      clear: phrases.filter((phrase) => !phrase.includes(word)).join(''),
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

  private answers(questions: readonly Clause[], exchange: Exchange): string[] {
    const limit = this.usual().questions
    const parts: string[] = []
    const denials: string[] = []
    const close = () => {
      if (denials.length) parts.push(joined(denials.splice(0)))
    }
    let told = 0
    let before: Topic | undefined
    let nothing = false
    const heard = new Set<string>()
    for (const question of questions) {
      const vague = question.implied && (!question.side || question.side === 'course')
      if (this.said.nothing && (vague || question.certainty < UNSURE)) {
        parts.push(...this.complaint(exchange))
        continue
      }
      // "查过胆结石吗，多大的？" of somebody who has none
      const presumes = question.implied && !LASTING.has(question.side) && CHOICE.test(question.text)
      if (nothing && presumes) continue
      const thought = this.consider(question, before)
      if (!thought) continue
      nothing = thought.absent && !thought.loose
      const { topic, side, answer, absent, dodge, loose } = thought
      before = side === 'treatment' && topic === this.file.main ? 'remedy' : topic
      const denied = absent && answer.length === 1 && !side && !answer[0]?.includes('，')
      if (!denied && told >= limit) {
        exchange.lost++
        continue
      }
      const key = side ? `${topic}.${side}` : topic
      // "刚开始哪儿疼，现在哪儿疼" wants all that there is to tell of it.
      if (heard.has(key) && !question.words.some(({ kind }) => kind === 'part')) {
        const more = this.held.shift()
        if (more && !denied) parts.push(more)
        continue
      }
      heard.add(key)
      const repeats = loose ? 0 : this.repeats(key, question.text)
      if (repeats) exchange.repeated++
      if (!loose) exchange.asked.push(key, ...this.alsoAsked(topic, side, question.text))
      // After "吃了布洛芬" one goes on about the pills.
      const pills = side === 'treatment' && !absent && !answer[0]?.startsWith('没')
      if (loose) before = undefined
      else if (pills && topic === this.file.main) this.focus.turnTo('remedy', false)
      else if (!denied || !isSymptom(topic)) this.focus.turnTo(topic, absent)
      if (denied && question.claim === undefined) {
        denials.push((answer[0] ?? '').replace(/。$/, ''))
        this.said.note(answer[0] ?? '', this.turn)
        continue
      }
      if (echoes(answer[0] ?? '', parts.join('') + denials.join(''))) continue
      close()
      told++
      const pressed = questions.some((other) => other !== question && other.meaning === question.meaning)
      if (dodge && !pressed && this.guarded(topic)) {
        parts.push(dodge)
        continue
      }
      const again = repeats > 0 && answer.every(this.said.known)
      const rest = question.words.reduce((text, word) => text.replace(word.text, ''), question.text)
      const text = this.tell(thought, rest, questions.length === 1)
      const cause = !again && side === 'trigger' && !OPEN.test(question.text)
      parts.push(
        (again ? this.reproach(repeats) : '') +
          this.agreeing(question, absent) +
          (cause ? caused(text, question.text) : text),
      )
    }
    close()
    if (exchange.lost) parts.push(this.choose(['您还问什么来着？', '后面那个是问什么？我没记住。'], 'lost'))
    return parts
  }

  /** Whoever asks for a cold or for too much work asks for the cause; whoever asks what was taken, for the pills. */
  private alsoAsked(topic: Topic, side: Facet | undefined, text: string) {
    if (topic === 'cold' || topic === 'stress') return [`${this.file.main}.trigger`]
    return side === 'treatment' && text.includes('药') ? ['medication'] : []
  }

  /** What a question is about for this patient, and what comes to his mind; null when it says nothing to him. */
  private consider(question: Clause, before: Topic | undefined): Thought | null {
    const { file, patient } = this
    const { text, certainty, implied, words } = question
    const known = (answer: string, topic: Topic, side?: Facet): Thought => ({
      topic,
      side,
      answer: [answer],
      absent: false,
    })
    // "切子宫是哪一年的事", "画画还画吗": named by a word of the patient's own story.
    const aside = (implied || certainty < UNSURE) && !STYLE.has(question.side) && mention(file, patient, text)
    if (aside && aside !== this.focus.topic && aside !== file.main) {
      const told = question.side && matter(file, patient, aside)?.[question.side]
      const memory = recall(file, patient, aside, told ? question.side : undefined)
      const said = told ? undefined : ownWords(file, patient, text, { only: aside, least: 0.1 })
      const answer = said
        ? [said.answer, ...memory.answer.filter((one) => one !== said.answer)]
        : memory.answer
      return { ...memory, answer, topic: aside, side: told ? question.side : undefined }
    }
    if (certainty < UNSURE) {
      const own = ownWords(file, patient, text, { only: this.focus.topic }) ?? ownWords(file, patient, text)
      if (own) return known(own.answer, own.topic)
      return this.halfHeard(question)
    }
    // Half understood, but the case has a sentence for it.
    const own = certainty < 0.6 && !implied && ownWords(file, patient, text, { least: 0.5 })
    if (own) return known(own.answer, own.topic, question.side)
    const { topic, side } = this.focus.meant(question, before)
    const part = words.find(({ kind }) => kind === 'part')
    if (question.meaning === 'pain' && part && !this.focus.sits(part.text))
      return { ...soreness(file, patient, part.text), topic, side: 'radiation' }
    const reason =
      topic === 'delay' ||
      ((topic === 'surgery' || (topic === 'lapse' && !/药|停/.test(text))) && NEGLECT.test(text))
    if (reason) return { ...neglect(file, patient, this.focus.topic), topic: 'delay', side: undefined }
    const clear =
      part && implied && !side && /有|呢|起/.test(text) && unmarked(file, patient, topic, part.text)
    if (clear) return { ...known(clear, topic), absent: true }
    const apart = otherSide(file, patient, topic, text)
    if (apart) return known(apart, topic, side)
    // Of all that makes it worse, what the question names.
    const named = side === 'worse' && ownWords(file, patient, text, { only: topic })
    if (named) return known(named.answer, topic, side)
    const drugs = words.filter(({ kind }) => kind === 'drug')
    // "阿司匹林吃了会喘吗"
    const harms = /[吃用打喷抹](了|完|过).*(会|就)/.test(text)
    const pills =
      drugs.length > 0 &&
      topic !== 'family' &&
      (topic === 'medication' || side === 'treatment' || implied || harms)
    const memory = pills ? taken(file, patient, drugs, side) : this.remembered(topic, side, Boolean(implied))
    if (memory.absent && !drugs.length && isSymptom(topic) && !matter(file, patient, topic)) {
      const single = new Set(words.filter(({ kind }) => kind === 'symptom').map(({ id }) => id)).size < 2
      return { ...memory, ...(single && bodily(file, patient, text)), topic, side }
    }
    // "嘴唇发紫吗" names no complaint that the tables know.
    const unnamed = isSymptom(topic) && !words.some(({ kind }) => kind === 'symptom')
    const small = !implied && !side && (unnamed || ANYWHERE.has(topic)) && bodily(file, patient, text, topic)
    // "手不麻" of somebody whose feet are: the talk stays with it.
    if (small) return { ...small, absent: small.absent && !matter(file, patient, topic), topic, side }
    if (topic === 'surgery' && /伤口|刀口/.test(text)) return known(scar(file, patient), topic)
    if (memory.vague && side === 'relief' && OPEN.test(text))
      return { ...memory, answer: ['没找着什么能让它轻点的法子。'], topic, side }
    const told = side && !/谁|哪[个位]/.test(text) && matter(file, patient, topic)?.[side]
    const answer = memory.absent || told ? memory.answer : missing(file, patient, topic, text, memory)
    return { ...memory, answer, topic, side }
  }

  /** A question whose meaning is lost, though it names a part of the body, a complaint or what sort of thing it wants. */
  private halfHeard({ text, implied, words, side }: Clause): Thought | null {
    const { file, patient } = this
    const { topic } = this.focus
    const small = bodily(file, patient, text)
    if (small) return { ...small, topic: 'aches', side: undefined, loose: true }
    const named = words.find(({ kind, id }) => kind === 'symptom' && isSymptom(id))?.id as
      SymptomId | undefined
    const meant = named ?? (text.includes('疼') ? file.main : undefined)
    if (meant) return { ...recall(file, patient, meant), topic: meant, side: undefined, loose: true }
    const past = implied && THEN.test(text) && !isSymptom(topic)
    const answer = past ? '那时候的事，我记不太清了。' : unsure(text, topic)
    return answer ? { answer: [answer], absent: false, topic, side, loose: true } : null
  }

  /** A side of a thing that nobody ever thought about brings up the thing itself, once. */
  private remembered(topic: Topic, side: Facet | undefined, implied: boolean) {
    const memory = recall(this.file, this.patient, topic, side)
    if (topic === 'aches' && implied && memory.absent) return { ...memory, answer: ['没有哪儿疼。'] }
    if (!memory.vague) return memory
    const whole = recall(this.file, this.patient, topic)
    // "有痰吗，什么颜色？" — "白色的泡沫痰。" has told both.
    const told = this.said.during(whole.answer[0] ?? '', this.turn)
    const plain = !implied && !TRIED.has(side) && !whole.answer.every(this.said.known)
    return told || plain ? whole : memory
  }

  /** Some things a person admits only to a doctor who asks again or has won some trust. */
  private guarded(topic: Topic) {
    const { comm_style, emotion, difficulty } = this.patient
    const careful = comm_style === 'reluctant' || emotion === 'denial' || difficulty === 'hard'
    if (!careful || this.comforted || this.trusted.has(topic)) return false
    this.trusted.add(topic)
    return true
  }

  /** How often the same was asked in much the same words: "喝饮料多吗" doesn't repeat "吃多少主食". */
  private repeats(key: string, text: string) {
    const earlier = this.answered.get(key) ?? []
    this.answered.set(key, [...earlier, text])
    return earlier.filter((one) => likeness(one, text) > 0.5).length
  }

  /** The same question once more, and again and again. */
  private reproach = (times: number) =>
    this.choose(
      times > 1 ? manner.FED_UP[this.patient.emotion] : manner.REPEATED[this.patient.comm_style],
      'again',
    )

  private agreeing({ claim, side, meaning }: Clause, absent: boolean) {
    if (claim === undefined || side || !isSymptom(meaning)) return ''
    return claim === !absent ? '对，' : absent ? '不是，' : '有的，'
  }

  private tell({ topic, side, answer, absent }: Thought, question: string, alone: boolean) {
    const sentences = this.voice.sentences(this.usual().sentences)
    // The sentence that speaks of what was asked comes first: "上次是十天前来的".
    const [start = ''] = answer
    const named = !side || side === 'site' || side === 'treatment'
    const meant = named && !shares(question, start) && answer.find((one) => shares(question, one))
    const inOrder = meant ? [meant, ...answer.filter((one) => one !== meant)] : answer
    // "做的什么手术" wants the thing itself again, not the next detail.
    const which = meant || (!isSymptom(topic) && /什么|哪(些|种|个)/.test(question))
    const fresh = which ? [] : answer.filter((text) => !this.said.known(text))
    const [first = '', ...rest] = fresh.length ? fresh : inOrder
    this.said.note(first, this.turn)
    const more = !fresh.length ? 0 : alone ? sentences - 1 : sentences > 2 ? 1 : 0
    const said = rest.slice(0, more)
    for (const text of said) this.said.note(text, this.turn)
    this.held = rest.slice(more)
    return this.voice.colour([first, ...said].join(''), { side, absent, symptom: isSymptom(topic) })
  }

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
    // "然后呢" after a single fact asks for nothing about the illness.
    if (!isSymptom(this.focus.topic) && this.turn > 3)
      return [this.choose(['就这些，别的我也说不上来了。', '没别的了，就是这样。'], 'enough')]
    for (const topic of new Set([this.focus.topic, this.file.main])) {
      const known = matter(this.file, this.patient, topic)
      for (const side of ['character', 'site', 'pattern', 'course', 'onset', 'severity'] as const) {
        if (!known?.[side]) continue
        const { answer } = recall(this.file, this.patient, topic, side)
        if (this.said.known(answer[0] ?? '')) continue
        exchange.volunteered.push(`${topic}.${side}`)
        return [this.tell({ topic, side, answer, absent: false }, '', false)]
      }
    }
    return [this.choose(['大概就是这样，别的也想不起来了。', '就这些了，您接着问吧。'], 'enough')]
  }
}

/**
 * Plays the whole talk from the doctor's lines. The same lines always bring the same answers,
 * so a transcript is all that has to be kept.
 */
export function talkWith(file: CaseFile, patient: Patient, lines: readonly string[]): Exchange[] {
  const talk = new Talk(file, patient)
  for (const line of lines) talk.hear(line)
  return talk.exchanges
}
