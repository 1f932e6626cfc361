/*
 * Works out what the patient can say about a topic, or about one side of it such as its onset or
 * severity. Here matter merges what the persona, the case and any illness brought along have to
 * say, and recall turns that into an answer. It tries sources from the most specific to the most
 * general: the written side, another sentence that tells it, the main illness, and finally a stock
 * phrase. Each step returns at once, so their order decides what is said. Nothing is stored
 * between calls; the same file and patient give the same answer.
 */
import type { Answer, CaseFile, Matter, Matters, Patient } from './case'
import { FACET_NONE, FACT_NONE, pace, PLACES, TELLS, TOLD_BY } from './sides'
import { isSymptom, SYMPTOMS } from './symptoms'
import { FACTS, isFact, type Facet, type FactId, type Topic } from './topics'

/**
 * The flags absent and vague are separate: absent means the patient denies the thing, vague that
 * it exists but this side of it is unknown.
 */
export interface Memory {
  /** The answer, and after it what comes out on asking further. */
  answer: readonly string[]
  /** There is nothing: the symptom is absent, the illness never occurred. */
  absent: boolean
  /**
   * Set only where a whole topic is answered, not when a written side is. It is also kept out of
   * sentencesIn, so it can't be mistaken for a fact of the case.
   */
  dodge?: string
  /** Nothing is known of this side. */
  vague?: boolean
}

/**
 * Adds a full stop unless the text already ends in a closing mark. Sentences get joined without a
 * separator later on, so they need one.
 */
const closed = (text: string) => (/[。！？…]$/.test(text) ? text : text + '。')
const list = (answer: Answer): readonly string[] =>
  (typeof answer === 'string' ? [answer] : answer).map(closed)
/**
 * Lets the case files give a bare string or list where only the main answer matters; from here on
 * everything has a say. The casts are needed because Array.isArray doesn't narrow a readonly
 * array.
 */
const matterOf = (entry: Answer | Matter): Matter =>
  typeof entry === 'string' || Array.isArray(entry) ? { say: entry as Answer } : (entry as Matter)

/** Earlier illnesses that a patient may bring along, and the age from which they are likely. */
const COMORBIDITIES: Array<{ from: number; topic: FactId; matters: Matters }> = [
  {
    from: 45,
    topic: 'hypertension',
    matters: {
      hypertension: ['有高血压，七八年了。', '吃着药呢，平时一百三四十。'],
      past: '有高血压，七八年了。',
      medication: '降压药，每天早上一片氨氯地平。',
    },
  },
  {
    from: 25,
    topic: 'stomach',
    matters: {
      stomach: ['胃不太好，老胃病了。', '前两年做过胃镜，说是浅表性的。'],
      past: '胃不太好，老胃病了。',
      medication: '胃不舒服的时候吃点奥美拉唑。',
    },
  },
  {
    from: 4,
    topic: 'allergy',
    matters: {
      past: '有过敏性鼻炎，一换季就打喷嚏。',
      allergy: ['花粉过敏，春天老打喷嚏。', '药倒没发现对哪个过敏。'],
    },
  },
]

function broughtAlong(file: CaseFile, patient: Patient) {
  // How many illnesses to add at most; fewer come out if age or the case rules some of them out.
  const wanted = { none: 0, one: 1, multiple: 2 }[patient.comorbidity]
  // Filtering comes before slicing, so an illness the case already has doesn't use up a place.
  // With multiple, a patient of 50 gets hypertension and stomach, one of 30 gets stomach and
  // allergy.
  return COMORBIDITIES.filter(({ from, topic }) => patient.age >= from && !file.matters[topic])
    .slice(0, wanted)
    .map(({ matters }) => matters)
}

/** Whether an illness that this patient has besides the one of the case changes what he says of a topic. */
export const bringsAlong = (file: CaseFile, patient: Patient, topic: Topic) =>
  [file.besides ?? {}, ...broughtAlong(file, patient)].some((matters) => topic in matters)

/**
 * Also answers for men who are asked about births, so both questions give the same family.
 */
const count = (age: number) =>
  age < 24 ? '还没结婚。' : age < 31 ? '结婚了，还没要孩子。' : '结婚了，有一个孩子。'

/**
 * The heights spoken in build are written out by hand and must agree with these.
 */
const metres = ({ gender }: Patient) => (gender === '男' ? 1.72 : 1.6)
export function kilosOf(file: CaseFile, patient: Patient) {
  // A child's weight goes by age: 18 kilos at five.
  if (file.child) return 8 + patient.age * 2
  // Takes the body mass index from the wording of the examination and assumes 22 if none is found.
  // For a man that gives 22 * 1.72 squared, or 65 kilos.
  const index = Number(/指数 ([\d.]+)/.exec(file.findings.physical.身高体重 ?? '')?.[1] ?? 22)
  return Math.round(index * metres(patient) ** 2)
}
/** Height and weight as the scales would show them. */
function build(file: CaseFile, patient: Patient) {
  const kilos = kilosOf(file, patient)
  if (file.child) return `${75 + patient.age * 7} 公分，${kilos} 公斤左右。`
  // Two of these pounds make a kilo, and people give round figures: 56 kilos are 112, said as 110.
  const pounds = Math.round((kilos * 2) / 5) * 5
  return `${patient.gender === '男' ? '一米七二' : '一米六'}，${pounds} 斤上下。`
}

/**
 * getDay starts with Sunday as 0, which is why the string does too; getMonth counts from 0 and
 * needs the 1 added.
 */
const dayOf = (day: Date) =>
  `今天星期${'日一二三四五六'[day.getDay()]}，${day.getFullYear()} 年 ${day.getMonth() + 1} 月 ${day.getDate()} 号。`

/** Whether the hand on the sore place hurts, by what the examination finds. */
const tender = ({ findings }: CaseFile, sign: RegExp) =>
  Object.entries(findings.physical).some(
    ([name, value]) => sign.test(name + value) && !/[无未]|阴性|柔软/.test(value),
  )

/** What follows from who the patient is. */
function personal(file: CaseFile, patient: Patient, topic: FactId): string | null {
  const { age, gender, name } = patient
  // An index without a persona falls back to the first one, as in matter.
  const persona = file.people[patient.persona] ?? file.people[0]
  switch (topic) {
    case 'name':
      return file.child ? `孩子叫${name}，我是孩子妈妈。` : `我叫${name}。`
    case 'age':
      return file.child ? `${age}岁。` : `我今年${age}。`
    case 'job':
      return persona?.job ?? '就普通上班的。'
    // The cause of the main illness is repeated only if it speaks of a fall or a knock. Otherwise
    // null lets the general answer for this topic through.
    case 'injury': {
      const cause = matter(file, patient, file.main)?.trigger
      const told = cause ? (list(cause)[0] ?? '') : ''
      return /摔|滑|碰|磕|闪|撞/.test(told) ? told : null
    }
    case 'marriage':
      return file.child ? '就这一个孩子。' : age > 58 ? '早结婚了，孩子都成家了。' : count(age)
    case 'day':
      return patient.today ? dayOf(new Date(patient.today)) : null
    // Answers as if the hand were on the spot, so it must agree with the written findings. A
    // finding that contains a negation or is called soft doesn't count.
    case 'touch':
      return tender(file, /压痛|触痛|叩/) ? '疼，您轻点。' : null
    case 'rebound':
      return tender(file, /反跳痛/) ? '嘶……松手更疼。' : null
    case 'fertility':
      return age > 42 ? '不要了，这个岁数了。' : age < 20 ? '还早着呢，没想过。' : '以后还想要的。'
    case 'sleep':
      return file.child ? '夜里醒了好几回。' : null
    case 'kin':
      return age > 58
        ? '都挺好的，孙子上小学了。'
        : age > 45
          ? '都挺好的，孩子工作了。'
          : age < 31
            ? '都挺好的。'
            : '都挺好的，孩子上学呢。'
    // Goes through recall so that illnesses brought along count too. This can't loop, because
    // medication has no case of its own in this switch.
    case 'usage':
      return recall(file, patient, 'medication').absent ? '平时不吃药。' : null
    case 'dose':
      return recall(file, patient, 'medication').absent ? '平时不吃药。' : '今天还没来得及吃。'
    case 'regular':
      return recall(file, patient, 'medication').absent ? '平时不吃药。' : '大多数时候记得，忙起来就忘。'
    case 'build':
      return build(file, patient)
    case 'cramps':
      return gender === '男' ? '啊？大夫，我是男的。' : null
    case 'births':
      if (gender === '男') return count(age)
      return age < 31 ? '还没生过。' : '生过一个，顺产的，没流过产。'
    case 'cold':
    // Both look at the one trigger of the main illness, each for its own words. A cause that
    // mentions neither yields null.
    case 'stress': {
      const cause = matter(file, patient, file.main)?.trigger
      const told = cause ? (list(cause)[0] ?? '') : ''
      return (topic === 'cold' ? /感冒/ : /累|忙|加班|熬|气|压力/).test(told) ? told : null
    }
    case 'parents':
      return age < 60 ? '都在，身体还行。' : '早不在了，岁数到了。'
    case 'sex':
      return age < 18 || age > 62 ? '……没有。' : '正常，没什么特别的。'
    case 'menses':
      if (gender === '男') return file.child ? '我家是男孩。' : '啊？大夫，我是男的。'
      if (age < 12) return '还小呢，没来过。'
      return age > 51 ? '早就停了，好几年了。' : '挺准的，一个月一回，上次是十来天前。'
    case 'pregnancy':
      if (gender === '男') return '啊？大夫，我是男的。'
      return age > 51 || age < 15 ? '不可能，这个年纪了您说。' : '没有，前阵子月经刚来过。'
    // Null means that nothing follows from the person, and recall goes on to the fixed facts.
    default:
      return null
  }
}

/** These belong to the illness as a whole, whatever symptom they are asked of. */
const SHARED: ReadonlySet<Facet> = new Set(['onset', 'pace', 'trigger', 'treatment'])

/**
 * Complaints are often worded as negations, hence the exceptions: 没胃口 and 不舒服 report trouble,
 * while 没有 denies it.
 */
const DENIAL = /^(我|都|倒|也|还|从来)?(没(?!劲|精神|力气|胃口)|不(?!太|舒服|爱|敢|想))/
/** "小便不疼" denies, "喘不上气" doesn't. */
const ABSENT =
  /^[^，。]{0,4}(没(?!劲|精神|力气|胃口|好)|不(?![上着住了清动起进出下平开太是好准踏舒爱想肯由]))/

/**
 * For a symptom, being fine is as good as a denial.
 */
const FINE = /^[^，。]{0,6}(有劲|能动|还能玩|正常|还行|没事)/
/**
 * A symptom may be denied a few characters into its first clause, whereas a fact counts as denied
 * only if the answer opens that way.
 */
const denies = (topic: Topic, text: string) =>
  isSymptom(topic) ? ABSENT.test(text) || FINE.test(text) : DENIAL.test(text)

/**
 * Claims of good health or of taking no medicine, which would contradict an illness added to the
 * case.
 */
const HEALTHY = /没(得过)?什么(大)?(病|毛病)|身体(一直)?(挺|还|都)?(好|行|壮)|^(平时|没)(不)?吃药|不吃药/

export function matter(file: CaseFile, patient: Patient, topic: Topic): Matter | null {
  const persona = file.people[patient.persona] ?? file.people[0]
  // What the persona says replaces the entry of the case as a whole; the sides of the two aren't
  // mixed.
  const own = persona?.matters?.[topic] ?? file.matters[topic]
  // If no remedy was written down, the treatment of the main illness is the remedy.
  if (!own && topic === 'remedy') {
    const treatment = matter(file, patient, file.main)?.treatment
    return treatment ? { say: treatment } : null
  }
  const others = broughtAlong(file, patient).flatMap((matters) => {
    const entry = matters[topic]
    return entry ? [matterOf(entry)] : []
  })
  // The case's own entry normally stands alone. Only the past and the medication are lists to
  // which an added illness contributes.
  if (own && !(others.length && (topic === 'past' || topic === 'medication'))) return matterOf(own)
  // "没得过什么病" doesn't go with an illness that was brought along.
  const healthy = own && others.length && HEALTHY.test(list(matterOf(own).say)[0] ?? '')
  // A past of 没得过什么病 is dropped when hypertension was added, and the answer begins with 有高血压
  // instead.
  const all = [...(own && !healthy ? [matterOf(own)] : []), ...others]
  const first = all[0]
  if (!first) return null
  // The opening sentences of all sources are joined, so a patient with both illnesses names both
  // medicines at once. The further sentences and the other sides come from the first source alone.
  return { ...first, say: [all.map(({ say }) => list(say)[0]).join(''), ...list(first.say).slice(1)] }
}

/** Whether what was taken did any good. */
function effect(file: CaseFile, patient: Patient, topic: Topic): Memory {
  // An effect written for the topic itself goes before one written for the remedy.
  const known = matter(file, patient, topic)?.effect ?? matter(file, patient, 'remedy')?.effect
  if (known) return { answer: list(known), absent: false }
  const sources = [matter(file, patient, topic), matter(file, patient, file.main)]
  const told = sources.flatMap((known) =>
    [known?.treatment, known?.relief].flatMap((side) => (side ? list(side) : [])),
  )
  // A sentence must name some way of treating and also some outcome. 吃了药没什么用 passes; 躺着好点 doesn't,
  // since lying down isn't among the treatments.
  const found = told.filter(
    (text) =>
      /[药吃喷打含滴抹贴输喂按敷]/.test(text) && /越.越|没(什么)?用|不管用|没压|没见|[管退好轻]/.test(text),
  )
  // Decides between the stock phrase for an unknown effect and saying that nothing was taken yet.
  const taken = sources.some((known) => known?.treatment)
  return {
    answer: found.length ? found.slice(0, 1) : [taken ? FACET_NONE.effect : '还没吃过药呢。'],
    absent: false,
  }
}

/** Everything that somebody can say about one thing. */
export const sentencesIn = (known: Matter) =>
  Object.entries(known).flatMap(([side, answer]) => (side === 'dodge' ? [] : list(answer)))

/** The side that was never written down may stand in another sentence: "六年前割过阑尾" tells since when. */
const mined = (known: Matter, facet: Facet, more: readonly string[] = []) => {
  const words = TELLS[facet]
  // The first match wins, with the topic's own sentences before the extra ones.
  const found = words && [...sentencesIn(known), ...more].find((text) => words.test(text))
  // Of two relatives, the one told of first.
  const first = list(known.say)[0] ?? ''
  // If the topic opens with 我爸 and the match speaks only of 我妈, the opening sentence is returned,
  // so that one relative's years aren't given to another.
  const who = RELATIVE.exec(first)?.[0]
  return who && found && RELATIVE.test(found) && !found.includes(who) ? first : found
}
/**
 * Declared below its user, which works because mined reads it only when called, after the module
 * has loaded.
 */
const RELATIVE = /我[爸妈哥姐弟妹舅姨姑爷奶]/

/** Where nothing is known of the one, the other tells it: "小便怎么样", "尿线细". */
const KIN: Partial<Record<Topic, readonly Topic[]>> = {
  stool: ['blackStool', 'diarrhea', 'constipation'],
  urine: ['dysuria', 'polyuria', 'bloodUrine'],
  appetite: ['hunger'],
  polyuria: ['urine'],
  vaginalBleeding: ['menses'],
  rash: ['lump'],
  confused: ['memory'],
  bulge: ['sight'],
  goitre: ['thyroid'],
  constipation: ['stool'],
  discharge: ['itch'],
  residue: ['dysuria'],
  chestTight: ['breathless'],
  swelling: ['ankleSwell'],
  tired: ['limbWeak'],
  ankleSwell: ['swelling'],
}
/**
 * Takes the topic separately so that it can be handed to find. Something written down as a denial
 * doesn't count as present.
 */
const present = (file: CaseFile, patient: Patient) => (topic: Topic) => {
  const known = matter(file, patient, topic)
  return known !== null && !denies(topic, list(known.say)[0] ?? '')
}

/** Too many things at once to have one beginning or number. */
const BROAD: ReadonlySet<Topic> = new Set<Topic>([
  'diet',
  'past',
  'job',
  'stress',
  'marriage',
  'tests',
  'regular',
])

/** Tells of a side that the illness itself leaves open. */
const NEARBY: Partial<Record<Facet, Topic>> = { moving: 'walking', night: 'sleep' }
/** Words by which some other sentence of the case tells of a fact, so that no fixed answer stands against it. */
const TOLD_ASIDE: Partial<Record<Topic, RegExp>> = {
  touch: /不敢碰|碰不得|一碰|受不了.*碰|蹭/,
  regular: /想起来才|吃吃停停|有一顿没一顿|自己停|按时|天天吃|没天天|断了药/,
  sleep: /睡不着|睡不好|没合眼|疼醒|一宿没睡|没睡/,
  appetite: /吃不下|没胃口|嚼不了/,
  walking: /下不了地|走不了|走不动/,
  stress: /加班|天天忙/,
}
/**
 * Main illness first, then medication, so a search for the first fitting sentence prefers them.
 * Both may turn up again among the topics, which does no harm to such a search.
 */
const everything = (file: CaseFile, patient: Patient) => {
  const topics = Object.keys({ ...file.matters, ...file.people[patient.persona]?.matters }) as Topic[]
  return [file.main, 'medication' as const, ...topics].flatMap((topic) => {
    const known = matter(file, patient, topic)
    return known ? sentencesIn(known) : []
  })
}

/** Asked of whatever hurts. */
const FEELS: ReadonlySet<Facet> = new Set(['character', 'severity', 'worse', 'relief'])
/**
 * Sides that a related complaint takes over from the main illness, because it began and changes
 * along with it.
 */
const SHARED_STATE: ReadonlySet<Facet> = new Set(['onset', 'trigger', 'pattern', 'course'])
/** Changed with the illness, so since then. */
const NOW: ReadonlySet<Topic> = new Set<Topic>([
  'mood',
  'interest',
  'sleep',
  'appetite',
  'stool',
  'urine',
  'worry',
  'ankleSwell',
])

/** What somebody knows of the illness of a relative. */
const RELATED: Partial<Record<Facet, string>> = {
  onset: '具体哪年我记不清了，好些年了。',
  treatment: '一直吃着药，具体什么药我说不上来。',
  called: '具体叫什么我说不上来。',
  course: '现在还行，一直看着呢。',
  effect: '管点用吧，具体我没问过。',
  severity: '不算太重，平时还能走动。',
}
/**
 * Used instead of the phrases above once the family entry says that the relative has died.
 */
const GONE: Partial<Record<Facet, string>> = { course: '人已经不在了。', severity: '挺重的，没救过来。' }
/** What the patient can say about a topic or one side of it. */
export function recall(file: CaseFile, patient: Patient, asked: Topic, facet?: Facet): Memory {
  // What colour the urine has is told by the blood in it.
  const red = asked === 'urine' && facet === 'colour' && present(file, patient)('bloodUrine')
  // A related topic steps in only if nothing at all is written for the one asked, and the first
  // one present is taken. Asked about appetite, a patient with only hunger on file tells of that.
  const kin = matter(file, patient, asked) ? null : KIN[asked]?.find(present(file, patient))
  // Unlike the related topics, this applies even if urine has an entry of its own: how it feels is
  // a matter of the pain.
  const sore = asked === 'urine' && facet && FEELS.has(facet) && present(file, patient)('dysuria')
  const bleeds = asked === 'menses' && facet === 'amount' && present(file, patient)('vaginalBleeding')
  const topic = (bleeds ? 'vaginalBleeding' : red ? 'bloodUrine' : sore ? 'dysuria' : kin) ?? asked
  const known = matter(file, patient, topic)
  // Judges absence by the first sentence and by the topic finally chosen, which may differ from
  // the one asked.
  const told = (answer: Answer, dodge?: string): Memory => {
    const texts = list(answer)
    return { answer: texts, absent: denies(topic, texts[0] ?? ''), ...(dodge ? { dodge } : {}) }
  }
  // How somebody sleeps follows from the illness: the posture of the main complaint comes first,
  // then that of breathlessness.
  if (topic === 'sleep' && facet === 'posture' && !known?.posture) {
    const lies = matter(file, patient, file.main)?.posture ?? matter(file, patient, 'breathless')?.posture
    return { answer: lies ? list(lies) : ['平躺着睡，没什么讲究。'], absent: false }
  }
  // Has to come before the check for an unknown topic, because effect finds an answer even when
  // there is no entry.
  if (facet === 'effect') return effect(file, patient, topic)
  if (!known) {
    const place = PLACES[topic]
    const spread = matter(file, patient, file.main)?.radiation
    const clauses = spread ? list(spread).flatMap((text) => text.split(/[，。]/)) : []
    // Checked clause by clause, so that a denial about one place doesn't hide pain spreading to
    // another. In 往背上放，胳膊不疼 the back counts and the arm doesn't.
    if (spread && place && clauses.some((text) => place.test(text) && !/[不没]/.test(text)))
      return told(spread)
    if (isSymptom(topic)) return { answer: [SYMPTOMS[topic].not + '。'], absent: true }
    const words = TOLD_ASIDE[topic]
    // A sentence elsewhere in the case goes before the fixed fact, which might contradict it.
    const aside = words && everything(file, patient).find((text) => words.test(text))
    if (aside) return { answer: [aside], absent: false }
    const answer = personal(file, patient, topic) ?? FACTS[topic]
    // A fact stored without a closing mark counts as absent, so adding a full stop to such an
    // entry changes its meaning. 还没生过。 is absent because of its opening words.
    return { answer: [closed(answer)], absent: DENIAL.test(answer) || answer !== closed(answer) }
  }
  if (!facet) return told(known.say, known.dodge)
  const words = TOLD_BY[facet]
  // Looks at the opening sentences of four sides first and then returns the matching side whole.
  // Only after that does it accept a single sentence from anywhere in the entry.
  const elsewhere =
    [known.worse, known.relief, known.pattern, known.posture].find(
      (answer) => answer && words?.test(list(answer)[0] ?? ''),
    ) ??
    (words && sentencesIn(known).find((text) => words.test(text)))
  // What makes it worse is often written as its pattern or its trigger, so these are tried before
  // a search by words.
  const side = known[facet] ?? (facet === 'worse' ? (known.pattern ?? known.trigger) : undefined) ?? elsewhere
  if (side) return told(side)
  // Asking whether somebody has given it up makes sense only for something that isn't denied.
  // Medicine is searched for 停, other habits for 戒.
  if (facet === 'quit' && !denies(topic, list(known.say)[0] ?? '')) {
    const quit = topic !== 'medication' && sentencesIn(known).find((text) => /戒/.test(text))
    if (quit) return { answer: [quit], absent: false }
    const pills = topic === 'medication' && sentencesIn(known).find((text) => /停/.test(text))
    return {
      answer: [pills || (topic === 'medication' ? '没停，一直吃着。' : FACET_NONE.quit)],
      absent: false,
    }
  }
  // Supplies a reading only if the patient has neither named one nor denied anything. The entry
  // brought along says 一百三四十 and is left alone.
  if (
    topic === 'hypertension' &&
    (facet === 'amount' || facet === 'severity') &&
    told(known.say).answer.every((text) => !/一百|没|不/.test(text))
  )
    return { answer: ['高的时候一百六七。'], absent: false }
  // What helped the last time is the same as how it was treated. The second call asks for another
  // side, so it can't come back here.
  if (topic === 'before' && facet === 'relief') return recall(file, patient, topic, 'treatment')
  if (
    topic === 'before' &&
    facet === 'treatment' &&
    !/好[了的]|排了|治|药|输液|住院/.test(list(known.say).join(''))
  )
    return { answer: ['那回没怎么治，自己慢慢缓过来的。'], absent: false }
  // If there is no such thing, any side of it gets the denial again. This must precede the
  // borrowing below, or an absent symptom would receive an onset.
  const absent = denies(topic, list(known.say)[0] ?? '')
  if (absent) return told(known.say)
  // "闪光有多久" of what is gone in some minutes
  if (facet === 'onset' && topic !== file.main && /(分钟|钟头|小时)就/.test(list(known.say).join('')))
    return told(known.say)
  if (facet === 'amount' && isSymptom(topic) && known.pattern) return told(known.pattern)
  // Appetite or mood that changed with the illness takes its beginning from the main complaint,
  // unless the entry itself gave one earlier.
  const since =
    SHARED_STATE.has(facet) &&
    (NOW.has(topic) || KIN[file.main]?.includes(topic)) &&
    matter(file, patient, file.main)?.[facet]
  if (since) return told(since)
  // The presenting complaint is searched too, but only for the main topic, since it tells nothing
  // certain about the others.
  const written = BROAD.has(topic) ? null : mined(known, facet, topic === file.main ? list(file.chief) : [])
  if (written) return told(written)
  if (topic === 'family' && RELATED[facet]) {
    const gone = /走[了的]|没了/.test(list(known.say).join(''))
    return { answer: [(gone && GONE[facet]) || RELATED[facet]], absent: false, vague: true }
  }
  // Facts stop here, so everything below concerns symptoms. Broad topics repeat their whole answer
  // rather than claim that a side is unknown.
  if (isFact(topic)) {
    const nothing = BROAD.has(topic) || topic === 'before' ? null : FACT_NONE[facet]
    return nothing ? { answer: [nothing], absent: false, vague: true } : told(known.say, known.dodge)
  }
  // The sides in SHARED hold for the illness as a whole, so a symptom without its own takes them
  // from the main one.
  const main = matter(file, patient, file.main)?.[facet]
  if (main && SHARED.has(facet)) return told(main)
  if (facet === 'pace') return { answer: [pace(file)], absent: false }
  // "吐了五六回" also says how often, "两条腿都肿" where.
  if (
    facet === 'amount' &&
    /[一两二三四五六七八九十几半][多来]?(次|回|趟|口|片|包|根|斤|遍)/.test(list(known.say)[0] ?? '')
  )
    return told(known.say)
  // A sentence that names left, right or both already says where it is.
  if (facet === 'site' && /[左右两双]/.test(list(known.say)[0] ?? '')) return told(known.say)
  // Only for the main complaint: trouble with moving is told by the walking, and the nights by the
  // sleep.
  const nearby = topic === file.main && NEARBY[facet] && matter(file, patient, NEARBY[facet])
  if (nearby) return told(nearby.say)
  // The last resort: the symptom is there, but nothing tells of this side, so the answer is marked
  // vague and not absent.
  return { answer: [FACET_NONE[facet]], absent: false, vague: true }
}
