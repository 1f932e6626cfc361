import { JARGON, type Act } from './acts'
import type { CaseFile, Patient } from './case'
import { hash, pick } from './dice'
import { listen, mentions, type Heard, type Question } from './listen'
import * as manner from './manner'
import { reactTo, unknown } from './reactions'
import { matter, recall } from './recall'
import { elapsed } from './spans'
import { isSymptom, PAINS, SYMPTOMS, type SymptomId } from './symptoms'
import { isFact, type Facet, type Topic } from './topics'
import { caused, echoes, joined, sentencesOf } from './wording'

/** One exchange: what the doctor did with the line, and what the patient answered. */
export interface Exchange {
  heard: Heard
  reply: string
  /** Topics that this line brought to light. */
  learned: string[]
  /** Questions that had been answered before. */
  repeated: number
  /** Asked in words that the patient didn't understand. */
  notUnderstood: boolean
  /** Questions that were lost because there were too many at once. */
  lost: number
}

const SURNAME =
  /我(?:是|姓|叫)(?:.{0,10}的)?([赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦许何吕张孔曹严华金魏陶姜谢邹苏潘葛范彭鲁韦马方任袁柳唐薛雷贺倪汤罗郝安常于傅康伍余顾孟黄萧尹姚汪毛戴宋庞熊纪舒董梁杜阮蓝季贾江童郭梅林钟徐邱骆高夏蔡田胡凌霍万卢莫房丁邓洪包左石崔龚程邢裴陆翁段侯宁白叶温庄晏柴瞿阎龙史黎向廖耿欧曾关游])/

/** Whoever asks what is taken for these means the daily pills. */
const ILLNESSES: ReadonlySet<Topic> = new Set<Topic>([
  'past',
  'hypertension',
  'diabetes',
  'heart',
  'lipids',
  'lung',
  'stomach',
  'thyroid',
  'stroke',
])

class Talk {
  readonly exchanges: Exchange[] = []
  /** How often each sentence was said, and the turn it was last said in. */
  private readonly said = new Map<string, { times: number; turn: number }>()
  private readonly mentioned = new Set<SymptomId>()
  /** Everything asked and answered so far. */
  private readonly heard = new Set<string>()
  private readonly asked = new Set<number>()
  private readonly trusted = new Set<Topic>()
  private readonly reacted = new Set<readonly string[]>()
  private focus: Topic
  private held: string[] = []
  private comforted = 0
  private moods = 0
  private asides = 0
  private doubts = 0
  private questions = 0
  private turn = 0
  private last = ''

  constructor(
    private readonly file: CaseFile,
    private readonly patient: Patient,
  ) {
    this.focus = file.main
  }

  hear(line: string) {
    this.turn++
    const heard = listen(line)
    const exchange: Exchange = { heard, reply: '', learned: [], repeated: 0, notUnderstood: false, lost: 0 }
    if (this.did(heard, 'comfort')) this.comforted++
    const parts = this.answer(line, heard, exchange)
    const reply = this.tinted(parts.filter(Boolean), heard)
    exchange.reply = this.file.child
      ? reply.replaceAll('我这个', '孩子这个')
      : this.patient.age < 45
        ? reply.replaceAll('大夫', '医生')
        : reply
    for (const { symptom } of mentions(exchange.reply)) this.mentioned.add(symptom)
    for (const topic of exchange.learned) this.mentioned.add(topic.split('.')[0] as SymptomId)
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

    const odd = this.unknownWord(line, heard)
    if (odd) {
      exchange.notUnderstood = true
      return [odd]
    }
    const parts: string[] = []
    const opens = this.did(heard, 'opening')
    if (this.did(heard, 'greet', 'introduce') && this.turn <= 2) parts.push(this.greeting(line, opens))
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
    if (this.did(heard, 'summary')) return [this.check(line)]
    if (this.did(heard, 'again') && this.last) return [`我说，${this.last}`]
    const lines = reactTo(heard, this.patient, this.reacted)
    if (lines) return [this.choose(lines, 'reaction')]
    if (this.did(heard, 'agree') && heard.length < 9)
      return this.held.length ? this.further(exchange) : ['嗯。大夫，我这到底是怎么回事啊？']
    if (heard.asking) return [this.choose(unknown(line), 'unknown')]
    return [this.choose(['嗯。', '嗯，您说。', '哦，这样啊。'], 'nod')]
  }

  /** Nobody says hello twice: whoever goes straight on to the complaint only uses the doctor's name. */
  private greeting(line: string, goesOn: boolean) {
    const surname = SURNAME.exec(line)?.[1]
    const greeted = /好/.test(this.file.arrives)
    if (surname)
      return greeted && !goesOn ? `嗯，${surname}大夫。` : `${surname}大夫，${goesOn ? '' : '您好。'}`
    return this.turn === 1 && !(goesOn && greeted) ? '您好。' : ''
  }

  /** Asks back once for a word of the trade that the doctor left unexplained. */
  private unknownWord(line: string, heard: Heard) {
    const simple = this.patient.comm_style === 'low_literacy' || this.patient.comm_style === 'elderly_vague'
    if (!heard.asking || /就是|意思是|也就是|比如|换句话/.test(line) || this.asked.size >= (simple ? 4 : 2))
      return null
    const index = heard.jargon.find((one) => (simple || JARGON[one]?.hard) && !this.asked.has(one))
    if (index === undefined) return null
    this.asked.add(index)
    const word = JARGON[index]?.words.exec(line)?.[0]
    return this.choose([`『${word}』是什么意思啊？`, `您说的『${word}』我没听懂，能说简单点吗？`], 'jargon')
  }

  private complaint(exchange: Exchange): string[] {
    const chief = typeof this.file.chief === 'string' ? [this.file.chief] : this.file.chief
    const [first = '', ...rest] = chief
    if (this.said.size && this.known(first)) return this.further(exchange)
    this.note(first)
    exchange.learned.push('chief', this.file.main)
    const { sentences } = manner.talkativeness(this.patient, this.comforted > 0)
    this.held = rest.slice(sentences - 1)
    return [first, ...rest.slice(0, sentences - 1)]
  }

  private note(text: string) {
    for (const sentence of sentencesOf(text)) {
      const times = this.said.get(sentence)?.times ?? 0
      this.said.set(sentence, { times: times + 1, turn: this.turn })
    }
  }
  private known = (text: string) => sentencesOf(text).every((sentence) => this.said.has(sentence))

  private answers(questions: readonly Question[], exchange: Exchange): string[] {
    const limit = manner.talkativeness(this.patient, this.comforted > 0).questions
    const parts: string[] = []
    const denials: string[] = []
    const close = () => {
      if (denials.length) parts.push(joined(denials.splice(0)))
    }
    let told = 0
    for (const question of questions) {
      const topic = this.meant(question)
      const first =
        question.topic === 'it' && (!question.facet || question.facet === 'course') && !this.said.size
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
      if (this.heard.has(key) && answer.every(this.known)) exchange.repeated++
      this.heard.add(key)
      exchange.learned.push(key)
      // Whoever asks for a cold asks for the cause.
      if (topic === 'cold') exchange.learned.push(`${this.file.main}.trigger`)
      if (plain && question.claim === undefined) {
        denials.push((answer[0] ?? '').replace(/。$/, ''))
        this.note(answer[0] ?? '')
        continue
      }
      if (echoes(answer[0] ?? '', parts.join(''))) continue
      close()
      told++
      if (!absent || !isSymptom(topic)) this.turnTo(topic, question.facet, absent)
      const pressed = questions.some((other) => other !== question && other.topic === question.topic)
      if (dodge && !pressed && this.guarded(topic)) {
        exchange.learned.pop()
        parts.push(dodge)
        continue
      }
      const fresh = !answer.every(this.known)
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
    if (!memory.vague || !explicit) return memory
    const whole = recall(this.file, this.patient, topic)
    return whole.answer.some((text) => !this.known(text)) ? whole : memory
  }

  private meant({ topic, facet, earlier, implied }: Question): Topic {
    const knows = (one: Topic) => Boolean(facet && matter(this.file, this.patient, one)?.[facet])
    if (
      implied &&
      topic !== 'it' &&
      topic !== 'pain' &&
      !knows(topic) &&
      isSymptom(topic) &&
      knows(this.file.main)
    )
      return this.file.main
    // "以前吐过血吗": never, or as it is now.
    if (earlier)
      return isFact(topic) || recall(this.file, this.patient, this.meant({ topic })).absent
        ? this.meant({ topic })
        : 'before'
    if (facet === 'treatment' && isFact(topic))
      return ILLNESSES.has(topic) ? 'medication' : topic === 'before' ? topic : this.file.main
    if (topic === 'it') {
      return !facet || knows(this.focus) || !knows(this.file.main) ? this.focus : this.file.main
    }
    // Parents who died of something are the family history.
    if (topic === 'parents') {
      const lost = recall(this.file, this.patient, 'family').answer.some((text) => /走[了的]|没了/.test(text))
      return lost ? 'family' : topic
    }
    if (topic !== 'pain') return topic
    const hurts = (one: Topic) => (PAINS as readonly string[]).includes(one)
    if (hurts(this.focus)) return this.focus
    if (hurts(this.file.main)) return this.file.main
    return PAINS.find((one) => !recall(this.file, this.patient, one).absent) ?? 'aches'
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
    const fresh = answer.filter((text) => !this.known(text))
    const [first = '', ...rest] = fresh.length ? fresh : answer
    const times = Math.min(...sentencesOf(first).map((one) => this.said.get(one)?.times ?? 0))
    this.note(first)
    if (times > 0) {
      const before =
        times > 1 ? manner.FED_UP[this.patient.emotion] : manner.REPEATED[this.patient.comm_style]
      return this.choose(before, 'again') + first
    }
    const more = alone ? sentences - 1 : sentences > 2 ? 1 : 0
    const said = rest.slice(0, more)
    for (const text of said) this.note(text)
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
    exchange.learned.push(...named)
    const texts = named.map((topic) => recall(this.file, this.patient, topic).answer[0] ?? '')
    for (const text of texts) this.note(text)
    this.focus = named[0] ?? this.focus
    return texts.join('还有，')
  }

  /** "Tell me more": what was left out, else another side of what the talk is about. */
  private further(exchange: Exchange): string[] {
    const next = this.held.shift()
    if (next) return [next]
    const known = matter(this.file, this.patient, this.focus)
    const sides = ['character', 'site', 'pattern', 'course', 'onset', 'severity'] as const
    for (const side of sides) {
      if (!known?.[side]) continue
      const { answer } = recall(this.file, this.patient, this.focus, side)
      if (this.known(answer[0] ?? '')) continue
      exchange.learned.push(`${this.focus}.${side}`)
      return [this.tell(answer, false)]
    }
    return [this.choose(['大概就是这样，别的也想不起来了。', '就这些了，您接着问吧。'], 'enough')]
  }

  /** Confirms what the doctor sums up, or puts it right. */
  private check(line: string) {
    for (const { symptom, denied } of mentions(line)) {
      const { answer, absent } = recall(this.file, this.patient, symptom)
      if (denied === absent) continue
      return absent ? `有一点不对，${answer[0]}` : `不对，${SYMPTOMS[symptom].name}是有的。${answer[0]}`
    }
    const told = elapsed(line)
    const real = elapsed(this.file.complaint)
    if (told && real && (told > real * 1.6 || told < real / 1.6))
      return `时间不对，${recall(this.file, this.patient, this.file.main, 'onset').answer[0]}`
    return this.choose(['对，是这样。', '对对，就是这么回事。', '嗯，没错。'], 'right')
  }

  /** Puts the answers into the patient's way of speaking. */
  private tinted(parts: string[], heard: Heard) {
    const { comm_style, emotion } = this.patient
    const talk = parts.join('')
    const moods = manner.MOODS[emotion]
    const answered = heard.questions.length > 0 || this.did(heard, 'opening')
    const every = this.comforted ? 6 : 3
    const moody = answered && this.turn > 1 && (this.turn + hash(this.patient.id)) % every === 0
    const mood = moody && this.moods < moods.length && !talk.endsWith('？') ? moods[this.moods++] : ''
    const chatty = comm_style === 'verbose' && answered && !mood && this.turn % 3 === 0
    const aside = chatty && !this.did(heard, 'focus') ? (manner.ASIDES[this.asides++] ?? '') : ''
    if (talk && !this.did(heard, 'again')) this.last = talk
    const unsure = comm_style === 'elderly_vague' && /^[一二三四五六七八九十两半几昨前上今早]/.test(talk)
    const doubt = unsure ? (manner.UNSURE[this.doubts++ % manner.UNSURE.length] ?? '') : ''
    return `${doubt}${talk}${mood}${aside}`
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
