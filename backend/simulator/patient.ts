import { JARGON, type Act } from './acts'
import type { CaseFile, Patient } from './case'
import { pick } from './dice'
import { greeting } from './greeting'
import { listen, mentions, type Heard, type Question } from './listen'
import * as manner from './manner'
import { puzzled, reactTo } from './reactions'
import { matter, recall } from './recall'
import { meant } from './reference'
import { checked } from './summary'
import { isSymptom, type SymptomId } from './symptoms'
import { isFact, type Facet, type Topic } from './topics'
import { Said, Voice } from './voice'
import { caused, echoes, joined } from './wording'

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

/** Said back to the patient, not asked anew. */
const RECAP = /总结|归纳|小结|梳理|复述|也就是说|我理解/

class Talk {
  readonly exchanges: Exchange[] = []
  private readonly said = new Said()
  private readonly voice: Voice
  private readonly mentioned = new Set<SymptomId>()
  /** Everything asked and answered so far. */
  private readonly heard = new Set<string>()
  private readonly asked = new Set<number>()
  private readonly trusted = new Set<Topic>()
  private readonly reacted = new Set<readonly string[]>()
  private focus: Topic
  private held: string[] = []
  private comforted = 0
  private questions = 0
  private puzzles = 0
  private turn = 0
  private last = ''

  constructor(
    private readonly file: CaseFile,
    private readonly patient: Patient,
  ) {
    this.focus = file.main
    this.voice = new Voice(patient)
  }

  hear(line: string) {
    this.turn++
    const heard = listen(line)
    const exchange: Exchange = {
      heard,
      reply: '',
      asked: [],
      volunteered: [],
      repeated: 0,
      notUnderstood: false,
      lost: 0,
    }
    if (this.did(heard, 'comfort')) this.comforted++
    const parts = this.answer(line, heard, exchange)
    const talk = parts.filter(Boolean).join('')
    if (talk && !this.did(heard, 'again')) this.last = talk
    const reply = this.voice.speak(talk, this.turn, {
      answered: heard.questions.length > 0 || this.did(heard, 'opening'),
      comforted: this.comforted > 0,
      focused: this.did(heard, 'focus'),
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

  private did = (heard: Heard, ...acts: Act[]) => acts.some((act) => heard.acts.includes(act))
  private choose = (choices: readonly string[], what: string) =>
    pick(choices, `${this.patient.id}:${this.turn}:${what}`)

  private answer(line: string, heard: Heard, exchange: Exchange): string[] {
    if (heard.babble) return [this.choose(manner.PUZZLED, 'puzzled')]
    if (this.did(heard, 'machine'))
      return [
        this.choose(
          ['大夫您可别逗我了，我正难受着呢。', '啊？您说的这些我听不懂，我就是来看病的。'],
          'machine',
        ),
      ]
    if (this.did(heard, 'rude'))
      return [this.choose(['您这是什么态度啊？我是来看病的。', '……您别这么说话行吗？'], 'rude')]
    if (this.did(heard, 'askIllness'))
      return [this.choose(['这我哪知道啊，就是来找您看的。', '我要是知道就不来了，得您说。'], 'illness')]

    if (this.did(heard, 'summary') && RECAP.test(line))
      return [this.choose(checked(line, this.file, this.patient), 'right')]

    const odd = this.unknownWord(line, heard)
    if (odd) {
      exchange.notUnderstood = true
      return [...this.answers(listen(odd.clear).questions, exchange), odd.reply]
    }
    const parts: string[] = []
    const opens = this.did(heard, 'opening')
    if (this.did(heard, 'greet', 'introduce') && this.turn <= 2)
      parts.push(greeting(line, this.file.arrives, { goesOn: opens, first: this.turn === 1 }))
    if (this.did(heard, 'focus')) parts.push('哦，好好，我说重点。')
    if (opens) parts.push(...this.complaint(exchange))
    parts.push(...this.answers(heard.questions, exchange))
    if (this.did(heard, 'else') && !this.did(heard, 'invite') && !heard.questions.length)
      parts.push(this.otherComplaints(exchange))
    if (this.did(heard, 'more')) parts.push(...this.further(exchange))
    if (parts.filter(Boolean).length) return parts
    return this.react(line, heard, exchange)
  }

  /** Lines that ask nothing about the illness: comfort, plans, summaries, nods. */
  private react(line: string, heard: Heard, exchange: Exchange): string[] {
    if (this.did(heard, 'invite')) return [manner.OWN_QUESTIONS[Math.min(this.questions++, 3)] ?? '']
    if (this.did(heard, 'consent') && !this.did(heard, 'order'))
      return [this.choose(['行，听您的，您看着办。', '好，我配合。'], 'consent')]
    if (this.did(heard, 'summary')) return [this.choose(checked(line, this.file, this.patient), 'right')]
    if (this.did(heard, 'again') && this.last) return [`我说，${this.last}`]
    const lines = reactTo(heard, this.patient, this.reacted)
    if (lines) return [this.choose(lines, 'reaction')]
    if (this.did(heard, 'agree') && heard.length < 9)
      return this.held.length ? this.further(exchange) : ['嗯。大夫，我这到底是怎么回事啊？']
    if (heard.asking) return [puzzled(this.puzzles++ % 2)]
    return [this.choose(['嗯。', '嗯，您说。', '哦，这样啊。'], 'nod')]
  }

  /** Asks back once for a word of the trade that the doctor left unexplained; the rest of the line is clear. */
  private unknownWord(line: string, heard: Heard) {
    const simple = this.patient.comm_style === 'low_literacy' || this.patient.comm_style === 'elderly_vague'
    if (!heard.asking || /就是|意思是|也就是|比如|换句话/.test(line) || this.asked.size >= (simple ? 4 : 2))
      return null
    const index = heard.jargon.find((one) => (simple || JARGON[one]?.hard) && !this.asked.has(one))
    if (index === undefined) return null
    this.asked.add(index)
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
    const { sentences } = manner.talkativeness(this.patient, this.comforted > 0)
    this.held = rest.slice(sentences - 1)
    return [first, ...rest.slice(0, sentences - 1)]
  }

  private answers(questions: readonly Question[], exchange: Exchange): string[] {
    const limit = manner.talkativeness(this.patient, this.comforted > 0).questions
    const parts: string[] = []
    const denials: string[] = []
    const close = () => {
      if (denials.length) parts.push(joined(denials.splice(0)))
    }
    let told = 0
    for (const question of questions) {
      const topic = meant(question, this.file, this.patient, this.focus)
      const first =
        question.topic === 'it' && (!question.facet || question.facet === 'course') && this.said.nothing
      if (first) {
        parts.push(...this.complaint(exchange))
        continue
      }
      const explicit = question.topic === topic && !question.implied
      const { answer, absent, dodge } = this.remembered(topic, question.facet, explicit)
      const plain = absent && answer.length === 1 && !question.facet && !answer[0]?.includes('，')
      if (!plain && told >= limit) {
        exchange.lost++
        continue
      }
      const key = question.facet ? `${topic}.${question.facet}` : topic
      if (this.heard.has(key) && answer.every(this.said.known)) exchange.repeated++
      this.heard.add(key)
      exchange.asked.push(key)
      // Whoever asks for a cold asks for the cause.
      if (topic === 'cold') exchange.asked.push(`${this.file.main}.trigger`)
      if (plain && question.claim === undefined) {
        denials.push((answer[0] ?? '').replace(/。$/, ''))
        this.said.note(answer[0] ?? '', this.turn)
        continue
      }
      if (echoes(answer[0] ?? '', parts.join(''))) continue
      close()
      told++
      if (!absent || !isSymptom(topic)) this.turnTo(topic, question.facet, absent)
      const pressed = questions.some((other) => other !== question && other.topic === question.topic)
      if (dodge && !pressed && this.guarded(topic)) {
        parts.push(dodge)
        continue
      }
      const fresh = !answer.every(this.said.known)
      const text = this.tell(answer, questions.length === 1)
      const { cause } = question
      parts.push(this.agreeing(question, absent) + (cause && fresh ? caused(text, cause) : text))
    }
    close()
    if (exchange.lost) parts.push(this.choose(['您还问什么来着？', '后面那个是问什么？我没记住。'], 'lost'))
    return parts
  }

  /** A side of a thing that nobody ever thought about brings up the thing itself, once. */
  private remembered(topic: Topic, facet: Facet | undefined, explicit: boolean) {
    const memory = recall(this.file, this.patient, topic, facet)
    if (topic === 'aches' && !explicit && memory.absent) return { ...memory, answer: ['没有哪儿疼。'] }
    if (!memory.vague) return memory
    const whole = recall(this.file, this.patient, topic)
    // "有痰吗，什么颜色？" — "白色的泡沫痰。" has told both.
    const told = this.said.during(whole.answer[0] ?? '', this.turn)
    return told || (explicit && !whole.answer.every(this.said.known)) ? whole : memory
  }

  /** Some things a person admits only to a doctor who asks again or has won some trust. */
  private guarded(topic: Topic) {
    const { comm_style, emotion, difficulty } = this.patient
    const careful = comm_style === 'reluctant' || emotion === 'denial' || difficulty === 'hard'
    if (!careful || this.comforted > 0 || this.trusted.has(topic)) return false
    this.trusted.add(topic)
    return true
  }

  private turnTo(topic: Topic, facet: Facet | undefined, absent: boolean) {
    if (isFact(topic) && (absent || !matter(this.file, this.patient, topic)?.onset)) return
    this.focus = topic
    if (facet) return
    this.held = []
  }

  private agreeing({ claim }: Question, absent: boolean) {
    if (claim === undefined) return ''
    return claim === !absent ? '对，' : absent ? '不是，' : '有的，'
  }

  private tell(answer: readonly string[], alone: boolean) {
    const { sentences } = manner.talkativeness(this.patient, this.comforted > 0)
    const fresh = answer.filter((text) => !this.said.known(text))
    const [first = '', ...rest] = fresh.length ? fresh : answer
    const times = this.said.times(first)
    this.said.note(first, this.turn)
    if (times > 0) {
      const before =
        times > 1 ? manner.FED_UP[this.patient.emotion] : manner.REPEATED[this.patient.comm_style]
      return this.choose(before, 'again') + first
    }
    const more = alone ? sentences - 1 : sentences > 2 ? 1 : 0
    const said = rest.slice(0, more)
    for (const text of said) this.said.note(text, this.turn)
    this.held = rest.slice(more)
    return [first, ...said].join('')
  }

  /** The complaints nobody has asked about yet. */
  private otherComplaints(exchange: Exchange) {
    const { complaints } = manner.talkativeness(this.patient, this.comforted > 0)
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
    const named = left.slice(0, complaints)
    exchange.volunteered.push(...named)
    const texts = named.map((topic) => recall(this.file, this.patient, topic).answer[0] ?? '')
    for (const text of texts) this.said.note(text, this.turn)
    this.focus = named[0] ?? this.focus
    return texts.join('还有，')
  }

  /** "Tell me more": what was left out, else another side of what the talk is about. */
  private further(exchange: Exchange): string[] {
    const next = this.held.shift()
    if (next) {
      this.said.note(next, this.turn)
      return [next]
    }
    const known = matter(this.file, this.patient, this.focus)
    const sides = ['character', 'site', 'pattern', 'course', 'onset', 'severity'] as const
    for (const side of sides) {
      if (!known?.[side]) continue
      const { answer } = recall(this.file, this.patient, this.focus, side)
      if (this.said.known(answer[0] ?? '')) continue
      exchange.volunteered.push(`${this.focus}.${side}`)
      return [this.tell(answer, false)]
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
