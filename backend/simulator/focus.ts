import type { CaseFile, Patient } from './case'
import type { Clause } from './listener/hear'
import { plain } from './listener/plain'
import { matter, recall, sentencesIn } from './recall'
import { isSymptom, PAINS } from './symptoms'
import type { Facet, Topic } from './topics'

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
/** What can sit in any part of the body: "腿呢" after a weak arm asks whether the leg is weak. */
const EVERYWHERE: ReadonlySet<Topic> = new Set<Topic>([
  'limbWeak',
  'numb',
  'swelling',
  'rash',
  'itch',
  'jointPain',
])
/** The sides that a single fact can have; any other question goes on about the illness. */
const HABITS = 'onset amount pattern quit'
const PAST = 'onset treatment effect severity amount'
const ILLS: ReadonlySet<Topic> = new Set<Topic>([
  ...ILLNESSES,
  'infection',
  'kidney',
  'uricAcid',
  'piles',
  'stones',
  'cancer',
])
const SIDES: Partial<Record<Topic, string>> = {
  smoking: HABITS,
  alcohol: HABITS,
  exercise: 'amount pattern',
  diet: 'amount pattern',
  medication: 'onset amount effect pattern trigger called quit',
  remedy: 'onset amount effect called',
  allergy: 'onset severity',
  surgery: 'onset site trigger called treatment course effect amount',
  hospital: 'onset amount trigger treatment',
  injury: 'onset site trigger severity treatment',
  before: 'onset treatment effect amount pattern course relief severity',
  family: 'treatment',
  menses: 'amount colour onset',
  stool: 'onset amount colour',
  urine: 'onset amount colour',
  sleep: 'onset amount course',
  appetite: 'onset amount course',
  mood: 'onset trigger course pattern',
  interest: 'onset',
  selfHarm: 'onset pattern amount',
  births: 'onset amount treatment',
  tests: 'onset',
  cold: 'onset treatment effect',
  travel: 'onset',
  contact: 'onset',
  weight: 'onset amount',
  memory: 'onset course',
  vaccine: 'onset',
  pregnancy: 'onset',
  stress: 'onset',
}
const ORGANS: ReadonlyArray<readonly [RegExp, readonly Topic[]]> = [
  [/荨麻疹|湿疹|皮炎|皮肤病|疱疹/, ['rash', 'itch']],
  [/尿路|膀胱|泌尿/, ['dysuria', 'fever', 'backPain']],
  [/中耳炎|耳病/, ['hearing']],
  [/鼻炎/, ['nose']],
  [/气胸|肺大泡/, ['chestPain', 'breathless']],
  [/阑尾|胰腺炎|胆囊炎|肠梗阻|胃病|溃疡/, ['stomachache']],
  [/痛风|关节炎/, ['legPain', 'jointPain']],
  [/偏头痛/, ['headache']],
  [/哮喘|气喘/, ['breathless']],
]
const BLEEDS: readonly Topic[] = [
  'vaginalBleeding',
  'bloodVomit',
  'hemoptysis',
  'bloodUrine',
  'blackStool',
  'bleeding',
]
/** Happened on some day, which "上次是哪天" asks for. */
const DATED: ReadonlySet<Topic> = new Set<Topic>([
  'surgery',
  'hospital',
  'menses',
  'tests',
  'births',
  'injury',
  'travel',
  'vaccine',
])
const CHILDREN: ReadonlySet<Topic> = new Set<Topic>(['births', 'marriage', 'kin'])
/** Done again and again, so that "最后一次是什么时候" doesn't ask for its beginning. */
const REPEATED: ReadonlySet<Topic> = new Set<Topic>(['urine', 'stool', 'vomit', 'gas', 'diarrhea', 'seizure'])
const OF_PILLS: ReadonlySet<Topic> = new Set<Topic>(['usage', 'dose', 'regular', 'lapse'])
const HARMS: ReadonlySet<Topic> = new Set<Topic>(['selfHarm', 'mood', 'interest', 'plan'])
const EASES: ReadonlySet<Topic> = new Set<Topic>(['vomit', 'gas', 'stool', 'diarrhea'])
const CHEST: ReadonlySet<Topic> = new Set<Topic>(['chestTight', 'breathless', 'chestPain'])
const OTHERS: ReadonlySet<Topic> = new Set<Topic>(['family', 'parents', 'contact', 'smokers', 'companion'])
const THEN = /当时|那时|那次|那回|上次|上回|后来|当年/
/** "吃了多久" asks of the pills, "多久了" of the illness. */
const TAKES = /[吃用喷抹涂打贴滴喝喂输含服]|药/
const takes = (topic: Topic, side: Facet, text: string) =>
  !(topic === 'remedy' && side === 'onset' && !TAKES.test(text)) &&
  !(topic === 'before' && (side === 'treatment' || side === 'effect') && !THEN.test(text)) &&
  (SIDES[topic] ?? (ILLS.has(topic) ? PAST : '')).split(' ').includes(side) &&
  (side !== 'treatment' ||
    topic === 'surgery' ||
    topic === 'hospital' ||
    topic === 'injury' ||
    THEN.test(text) ||
    /治/.test(text))

/** What "it", "the pain" and "then" are at this point of the talk. */
export class Focus {
  /** The last thing told, be it a symptom or a single fact. */
  private last: Topic
  private symptom: Topic

  constructor(
    private readonly file: CaseFile,
    private readonly patient: Patient,
  ) {
    this.last = this.symptom = file.main
  }

  get topic() {
    return this.last
  }

  turnTo(told: Topic, absent: boolean) {
    const pills = OF_PILLS.has(told) || told === 'medication'
    const topic = pills ? (this.absent('medication') ? 'remedy' : 'medication') : told
    // A pain that only spreads there is still the same pain.
    if (isSymptom(topic) && !absent && !matter(this.file, this.patient, topic)) return
    if (absent) {
      // "没开过刀" leaves nothing to go on about.
      if (!isSymptom(topic)) this.last = this.symptom
      return
    }
    this.last = topic
    if (isSymptom(topic)) this.symptom = topic
  }

  private knows = (topic: Topic, side: Facet) => Boolean(matter(this.file, this.patient, topic)?.[side])
  private absent = (topic: Topic) => recall(this.file, this.patient, topic).absent

  private hurting(): Topic {
    const hurts = (topic: Topic) =>
      (PAINS as readonly string[]).includes(topic) &&
      (topic !== 'dysuria' ||
        recall(this.file, this.patient, topic).answer.some((text) => /疼|痛/.test(text)))
    return (
      [this.last, this.symptom, this.file.main].find(hurts) ??
      PAINS.find((topic) => !this.absent(topic)) ??
      'aches'
    )
  }

  /** Whether the pain that the talk is about sits there. */
  sits(part: string) {
    const known = matter(this.file, this.patient, this.hurting())
    return [known?.say, known?.site].flat().some((text) => text?.includes(part))
  }

  /** "血是什么颜色": the blood of whatever bleeds. */
  private bleeding = () =>
    [this.last, this.symptom, ...BLEEDS].find((topic) => BLEEDS.includes(topic) && !this.absent(topic))

  /** "肿几天了" of a tooth whose gum is swollen. */
  private speaksOf(words: Clause['words']) {
    const known = matter(this.file, this.patient, this.file.main)
    const said = known ? plain(sentencesIn(known).join('')) : ''
    return words.some(({ kind, text }) => kind === 'symptom' && new RegExp(`(?<![不没])${text}`).test(said))
  }

  /** "以前得过尿路感染吗" of somebody who once had the same trouble: he knows the trouble, not its name. */
  private sameOrgan(topic: Topic, text: string) {
    const organ = ORGANS.find(([words]) => words.test(text))?.[1]
    const known = (one: Topic) => matter(this.file, this.patient, one)
    return Boolean(
      organ?.includes(this.file.main) &&
      (topic === 'past' || ILLS.has(topic)) &&
      /以前|得过|有过|从前|小时候/.test(text) &&
      !known(topic)?.say.includes('得过') &&
      known('before'),
    )
  }

  /** The case may tell of the family what was asked of people around, and the other way round. */
  private people(topic: Topic) {
    const other = topic === 'contact' ? 'family' : topic === 'family' ? 'contact' : topic
    const known = (one: Topic) => matter(this.file, this.patient, one)
    return !known(topic) && known(other) ? other : topic
  }

  /** What a question asks of this patient: the topic and its side. */
  meant(question: Clause, before?: Topic): { topic: Topic; side: Facet | undefined } {
    const topic = this.about(question, before)
    const { side, text, words } = question
    // "喂药了吗？什么药？" of somebody who takes nothing else
    if (
      topic === 'medication' &&
      !side &&
      before === 'remedy' &&
      this.absent(topic) &&
      this.knows('remedy', 'called')
    )
      return { topic: 'remedy', side: 'called' }
    // "吃了以后胃会难受吗" of the pills
    const pills = this.last === 'medication' || this.last === 'remedy'
    if (pills && side === 'eating' && question.implied && !/饭|东西|饿|空腹/.test(text))
      return { topic: this.last, side: 'effect' }
    // "疼的时候吃什么药"
    if (topic === 'medication' && /(疼|痛|犯|难受|发作)的?时候/.test(text))
      return { topic: this.file.main, side: 'treatment' }
    // "吃的什么降压药" of somebody who has said that he takes some
    const which =
      (!side || side === 'treatment' || side === 'trigger') &&
      /(?<!为)什么|(?<!为)啥|哪/.test(text) &&
      words.some(({ kind }) => kind === 'drug')
    if (topic === 'medication' && which && this.knows(topic, 'called')) return { topic, side: 'called' }
    if (topic === 'medication' && which && this.knows('remedy', 'called') && !this.knows(topic, 'called'))
      return { topic: 'remedy', side: 'called' }
    // "用过什么药" asks about this illness where something was taken for it.
    const lately =
      /(过|[吃用抹涂打贴喷滴]了).{0,4}药|[抹涂贴]的/.test(text) && !/平时|长期|最近|一直|每天/.test(text)
    if (topic === 'medication' && lately && this.knows(this.file.main, 'treatment'))
      return { topic: this.file.main, side: 'treatment' }
    if (topic === 'medication' && side === 'treatment') return { topic, side: undefined }
    if (topic === 'medication' && /几[粒片颗次]|多少/.test(text)) return { topic, side: 'amount' }
    // "咳嗽的时候腿会不会更疼" of a pain that comes from the back
    const { main } = this.file
    const vague = (one: Topic) => Boolean(side && recall(this.file, this.patient, one, side).vague)
    const pains: readonly string[] = PAINS
    if (pains.includes(topic) && pains.includes(main) && vague(topic) && !vague(main))
      return { topic: main, side }
    if (topic === 'menses' && side === 'onset' && /上次|最后|末次|来的|几号|几天(?!了)/.test(text))
      return { topic, side: undefined }
    if (REPEATED.has(topic) && side === 'onset' && /(最后|最近|上)一?[次回]/.test(text))
      return { topic, side: undefined }
    // "什么时候发烧" of a fever that comes every afternoon
    const usually = side === 'onset' && /什么时候(会|最|容易)?[^的了起始来]*$/.test(plain(text))
    return { topic, side: usually && this.knows(topic, 'pattern') ? 'pattern' : side }
  }

  /** Whose name or dose is asked for: of what was told last, else of whatever is taken. */
  private pills(text: string): Topic {
    if (takes(this.last, 'called', text)) return this.last
    const known = (topic: Topic) => matter(this.file, this.patient, topic) && !this.absent(topic)
    const lately = /了|这次|这回/.test(text) && known('remedy')
    return lately || !known('medication') ? 'remedy' : 'medication'
  }

  /** What a question is about for this patient. */
  private about({ meaning, side, earlier, implied, words, text }: Clause, before?: Topic): Topic {
    if (meaning === 'pain') {
      const pain = this.hurting()
      const { main } = this.file
      return side && !this.knows(pain, side) && this.knows(main, side) ? main : pain
    }
    if (implied) {
      const since = side === 'onset' && /[吃用]了.{0,4}药|药.{0,3}[吃用]了/.test(text)
      if (
        since ||
        /药.{0,3}[吃用喷抹]了?[几多]/.test(text) ||
        side === 'called' ||
        (side === 'amount' && /[片粒颗喷]/.test(text) && !/换|卫生巾|护垫/.test(text))
      )
        return this.pills(text)
      if (this.last === 'remedy' && !side) return this.symptom
      const blood = side && /血(?![压糖脂氧型常红小色管])/.test(text) && this.bleeding()
      if (blood) return blood
      const part = words.some(({ kind }) => kind === 'part')
      if (part && EVERYWHERE.has(this.last)) return this.last
      if (part && !side && isSymptom(meaning) && meaning !== this.last) return meaning
      // "喝了多少" after the feast
      if (side === 'amount' && /喝/.test(text) && !/水/.test(text) && !this.absent('alcohol'))
        return 'alcohol'
      // "吐过没有，带血没": still about what the same line named.
      if (before && (isSymptom(before) || !side || takes(before, side, text))) return before
      if (meaning === 'touch') return 'touch'
      const ill = /犯|发作|难受|不舒服/.test(text)
      if (/他|她/.test(text) && OTHERS.has(this.last)) return this.last
      // "那次怎么好的" in the middle of this illness
      const then =
        (side === 'onset' && /上次|上回/.test(text) && !DATED.has(this.last)) ||
        (side && THEN.test(text) && /^(treatment|relief|effect)$/.test(side))
      if (
        then &&
        (isSymptom(this.last) || !DATED.has(this.last)) &&
        matter(this.file, this.patient, 'before')
      )
        return 'before'
      if (!isSymptom(this.last) && !ill && (!side || takes(this.last, side, text))) return this.last
      // "吃的什么药" after the high blood pressure
      const daily =
        side === 'treatment' && ILLS.has(this.last) && /吃的?(是)?(什么|哪).{0,3}药|用药|吃药吗/.test(text)
      if (daily) return matter(this.file, this.patient, 'medication') ? 'medication' : this.last
      // "吃过什么药": where nothing was taken for this illness, the other pills.
      const pills = side === 'treatment' && /药/.test(text) && !this.knows(this.file.main, side)
      if (pills && matter(this.file, this.patient, 'medication')) return 'medication'
      const vague = (topic: Topic) => recall(this.file, this.patient, topic, side).vague
      const { symptom } = this
      const { main } = this.file
      if (!side || this.knows(symptom, side)) return symptom
      return this.knows(main, side) || (vague(symptom) && !vague(main)) ? main : symptom
    }
    // "伤口后来长得好吗" of an old operation
    if (meaning === 'wound' && this.last === 'surgery') return 'surgery'
    if (meaning === 'age' && [before, this.last].some((one) => one && CHILDREN.has(one))) return 'kin'
    // "查过过敏原没，查出来什么"
    if (meaning === 'tests' && /查出|结果/.test(text) && before && before !== 'tests') return before
    // "这次跟平时一样多吗" of the period
    if (meaning === 'before' && /平时|往常/.test(text) && before && !isSymptom(before)) return before
    if (meaning === 'age' && !this.file.child && /孩子|孙|儿子|女儿|闺女|爱人/.test(plain(text))) return 'kin'
    // "那次吃什么药好的"
    if (meaning === 'medication' && THEN.test(text) && matter(this.file, this.patient, 'before'))
      return 'before'
    // "试过没有" of the cigarettes
    if (meaning === 'plan' && !HARMS.has(this.last)) return this.last
    const topic = this.people(meaning as Topic)
    // "吐完舒服点没": does it hurt less?
    if (side === 'relief' && EASES.has(topic) && !this.knows(topic, side)) return this.file.main
    const swollen = isSymptom(topic) && !matter(this.file, this.patient, topic) && this.speaksOf(words)
    if (swollen) return earlier ? 'before' : this.file.main
    // "憋醒过吗" of somebody who calls it "喘"
    const main = this.file.main
    if (side && CHEST.has(topic) && CHEST.has(main) && !this.knows(topic, side) && this.knows(main, side))
      return main
    if (this.sameOrgan(topic, text)) return 'before'
    const again = /(以前|之前).*(疼|痛|犯|发作|这样)过/.test(text)
    if (earlier || (again && !isSymptom(topic) && this.hurting() === main))
      return isSymptom(topic) && this.absent(topic) ? topic : 'before'
    if (topic === 'tired' && (this.last === 'numb' || this.last === 'limbWeak')) return 'limbWeak'
    if (side === 'treatment' && !isSymptom(topic)) return ILLNESSES.has(topic) ? 'medication' : topic
    // Parents who died of something are the family history.
    const lost = () =>
      recall(this.file, this.patient, 'family').answer.some((text) => /走[了的]|没了/.test(text))
    return topic === 'parents' && lost() ? 'family' : topic
  }
}
