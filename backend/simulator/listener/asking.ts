import type { Facet, Topic } from '../topics'
import { UNSURE, type Clause, type Context } from './clause'
import { formed } from './plain'
import { judgeSide, judgeTopic } from './tables'
import { isTopical, wordsIn, type Unit, type Word, type WordKind } from './words'

const DENIED =
  /(没有?|不|无)(?!知道|舒服|多).{0,8}(吧|是吧|对吧|对吗|是吗)$|(?<!有)没有?(?!劲|力|精神|胃口).{1,6}吗$/
const ASSUMED = /(是吧|对吧|对吗|是吗|吧)$/
const EARLIER =
  /(?<![疼痛烧病作来饭吐食])(以前|之前|从前|原来|曾经|(?<![晕昏抽])过去)|(后来|又|再)[^，]{0,6}(犯|疼|发作|这样)过/
/** "疼的时候出汗吗" asks about the sweat, not about the pain. */
const FRAME = /^.{0,9}?(的时候|时|之前|之后|以后|(?<!晚上|早上|半夜)起来)(?!间|候)(?=.{2})/

/** "规律吗" goes on about whatever was told last. */
const GOES_ON = /^(平时|现在|一般|都|还|那)?(规律|正常|准|多|经常|稳定)(吗|呢)$/

/** After these "he" is somebody else than the patient. */
const PEOPLE: ReadonlySet<string> = new Set<Topic>(['family', 'parents', 'contact', 'smokers', 'companion'])
/** What a side already says: "吃完饭疼吗" asks about the pain, not about the appetite. */
const WITHIN: Partial<Record<Facet, readonly string[]>> = {
  eating: ['appetite', 'diet', 'meal', 'thirst', 'hunger'],
  moving: ['exercise', 'walking', 'job'],
  breathing: ['cough', 'nose', 'breathless'],
  posture: ['sleep', 'walking'],
  night: ['sleep'],
  pattern: ['sleep'],
  relief: ['sleep', 'appetite'],
  trigger: ['injury', 'diet', 'appetite', 'urine'],
  treatment: ['hospital'],
  character: ['bloating', 'aches', 'numb'],
  severity: ['job', 'sleep', 'walking', 'exercise'],
}
const PARTS: Partial<Record<string, Topic>> = {
  limb: 'limbWeak',
  skin: 'rash',
  groin: 'lump',
  seat: 'backPain',
}
/** "跟平时来月经一样吗" asks of something else than the period. */
const COMPARED = /(跟|和|比)[^，]{1,8}?(一样|比|相比|(更?(多|少|重|厉害)|加重))/
/** What a topic is by itself: "咯血" asks for blood, not for its colour. */
const INHERENT: Partial<Record<Facet, readonly string[]>> = {
  colour: [
    'constipation',
    'diarrhea',
    'hemoptysis',
    'bloodVomit',
    'bloodUrine',
    'blackStool',
    'bleeding',
    'vaginalBleeding',
    'jaundice',
    'allergy',
    'ankleSwell',
    'lump',
    'plan',
    'wish',
  ],
  severity: ['heat', 'walking', 'chills'],
  relief: ['weight'],
  course: ['weight', 'appetite', 'hair', 'mood'],
  pace: ['panic', 'rebound'],
  effect: ['pregnancy'],
  character: ['touch', 'medication'],
  worse: ['touch'],
  amount: ['age', 'build', 'sex'],
  onset: ['meal', 'menses', 'day', 'age'],
}
const THINGS = /药|喷|片|膏|针|手术|牌子/
/** A general word beside one that says it more exactly: "大便拉稀吗". */
const GENERAL: Partial<Record<string, readonly string[]>> = {
  stool: ['diarrhea', 'constipation', 'blackStool', 'bearing'],
  urine: ['polyuria', 'dysuria', 'bloodUrine', 'residue', 'retention'],
  diarrhea: ['blackStool', 'constipation'],
  throat: ['swallow', 'hemoptysis'],
  nose: ['smell'],
  toothache: ['bleeding'],
  hearing: ['bleeding'],
}

/** A score of the tables as a certainty from 0 to 1. */
export const sure = (score: number) => Math.max(0, Math.min(1, score / 1.5))

/** Who else is meant by a symptom or an illness: "身边有没有人发烧", "家里谁有糖尿病". */
function othersIn(clause: string, words: readonly Word[]): Topic | null {
  const who = words.filter(({ kind }) => kind === 'person').map(({ id }) => id)
  if (!who.length || /说|比|你(?!家|妈|爸)/.test(clause)) return null
  const has = (wanted: WordKind) => words.some(({ kind }) => kind === wanted)
  const ill = has('symptom') || /不舒服|有事|没事|生病|难受|感冒/.test(clause)
  if (words.some(({ id }) => id === 'smoking')) return 'smokers'
  if (words.some(({ id }) => id === 'pets')) return 'pets'
  if (who.includes('others')) return ill || /也|这样|一样|得|发病|症状/.test(clause) ? 'contact' : null
  if (
    has('illness') ||
    words.some(({ id }) => id === 'allergy') ||
    /毛病|这种|这个病|变形|遗传|[吃治].*药|怎么治/.test(clause)
  )
    return 'family'
  return ill ? 'contact' : null
}

const KIN =
  /^你(爸爸?|妈妈?|父亲|母亲|哥哥?|姐姐?|弟弟?|妹妹?|舅舅?|姨妈?|姑[姑妈]|叔叔?|爷爷|奶奶|外公|外婆|姥姥|姥爷)(?!妈|爸|家)|^(妈妈|爸爸|父亲|母亲|哥哥|姐姐|弟弟|妹妹|舅舅)/
/** What relatives do for the patient. */
const WITH_ME: ReadonlySet<string> = new Set<Topic>([
  'companion',
  'known',
  'support',
  'relations',
  'kin',
  'phone',
])
const OF_DRUGS: ReadonlySet<string> = new Set<Topic>([
  'medication',
  'regular',
  'lapse',
  'usage',
  'dose',
  'allergy',
  'plan',
  'vaccine',
  'pregnancy',
])
const HABITS: ReadonlySet<string> = new Set<Topic>([
  'alcohol',
  'smoking',
  'appetite',
  'diet',
  'exercise',
  'sleep',
  'mood',
  'stress',
  'menses',
  'pets',
  'cold',
  'meal',
])
const DOES = '(更?[疼喘咳晕痒胀憋慌]|加重|厉害|变大|更重|犯|发作|明显|难受)'
const AFTER = new RegExp(
  `^.{1,10}?(之后|以后|完|了|的时候|时|在旁边)(?=(会|就|也|更|是不是)*${DOES})|^.{2,12}?(?=会(更|不会)?${DOES})`,
)
const CIRCUMSTANCE: Partial<Record<string, Facet>> = {
  exercise: 'moving',
  diet: 'eating',
  appetite: 'eating',
}
/** A clause taken apart: as typed, in plain words, in units, and what can be told from it. */
export interface Read {
  text: string
  clause: string
  units: readonly Unit[]
  traits: ReadonlyMap<string, number>
}

/** What asks for a side in so many words, whatever stands around it. */
const PLAIN: ReadonlyArray<readonly [RegExp, Facet]> = [
  [/是(哪年|哪一年|哪天|什么时候)$|(多久|几年|几天|几个月|多少年|几个小时|几周)了/, 'onset'],
  [/^[疼晕痒咳喘胀]得.*能/, 'severity'],
  [/(早上|上午|白天|下午|晚上).*还是.*(早上|上午|白天|下午|晚上)/, 'pattern'],
  [/(多少|几(片|次|根|两|斤|杯|包|粒|口))$/, 'amount'],
]
const plainSide = (clause: string) => PLAIN.find(([words]) => words.test(clause))?.[1]

/** The side that a question asks for, as the sentence and not only its words have it. */
function sideIn({ clause }: Read, label: string, words: readonly Word[]): Facet | undefined {
  if (label === 'whole') return plainSide(clause)
  const side = label.slice(1) as Facet
  // What was taken as a drug isn't the cause.
  if (side === 'trigger' && clause.includes('药')) return 'treatment'
  if (side === 'eating' && (clause.includes('药') || words.some(({ kind }) => kind === 'drug')))
    return 'treatment'
  if (side === 'onset' && /起效|见效|管用/.test(clause)) return 'effect'
  if (side === 'onset' && /隔/.test(clause)) return 'amount'
  if (side === 'onset' && /(一般|通常|平均|大概)[^了]{0,4}多久$/.test(clause)) return 'pattern'
  if (side === 'treatment' && /(几天|多久|几年|几个月)/.test(clause)) return 'onset'
  if (side === 'onset' && /(的时候|发作|疼起来|一阵|持续)[^了]{0,4}多久$/.test(clause)) return 'pattern'
  if (side === 'onset' && /每(次|回)|一(次|回|阵)(会|能|得)?.{0,3}多久/.test(clause)) return 'pattern'
  if (side === 'onset' && /停/.test(clause) && !/停经/.test(clause)) return 'quit'
  if (side === 'onset' && /[时天久]吃?一次/.test(clause))
    return /[吃喝用]/.test(clause) ? 'amount' : 'pattern'
  // "一个月吃几天药" asks how much, "一个月犯几天" how often.
  if (side === 'onset' && /(一个?|每个?)(月|周|星期|礼拜|年|天|次|晚上)[^了]*(几|多少)[^了]*$/.test(clause))
    return /[吃喝抽用]/.test(clause) ? 'amount' : 'pattern'
  // "换季会不会厉害" asks what makes it worse.
  if (side === 'trigger' && /加重|厉害|会(更|不会)?重/.test(clause)) return 'worse'
  // "疼起来什么样" asks for no colour, "要等多久才尿出来" not since when.
  if (side === 'colour' && clause.includes('疼')) return 'character'
  if (side === 'onset' && /多久(才|能)/.test(clause)) return undefined
  // "持续多久了" asks since when, "每次多久" how long it lasts.
  const since =
    side === 'pattern' && /(多久|几天|几年|多少年|几个月)了/.test(clause) && !clause.includes('次')
  return since ? 'onset' : side
}

function claimIn(text: string) {
  if (DENIED.test(text)) return { claim: false }
  return ASSUMED.test(text) && !/有没有|什么|哪|几|多/.test(text) ? { claim: true } : {}
}

/** The topics that a question names, without those that only tell when: "疼的时候出汗吗" names the sweat. */
function namedIn({ clause }: Read, words: readonly Word[], within: readonly string[]) {
  const all = words.filter((word) => isTopical(word) && !within.includes(word.id))
  const framed = FRAME.exec(formed(clause))?.[0].length ?? 0
  const compared = COMPARED.exec(clause)
  const beside = (word: Word) =>
    compared && word.start >= compared.index && word.end <= compared.index + compared[0].length
  const outside = all.filter((word) => word.start >= framed && !(beside(word) && !all.every(beside)))
  const ids = [...new Set((outside.length ? outside : all).map(({ id }) => id))]
  const exact = ids.filter((id) => !GENERAL[id]?.some((other) => ids.includes(other)))
  return { all, ids: ids.includes('vaccine') ? ['vaccine'] : exact }
}

/** What a question asks about. `inLine`: something came before it in the same line. */
export function ask(said: Read, { about, child }: Context, inLine: boolean): Clause[] {
  const { text, clause, units, traits } = said
  const words = wordsIn(units)
  const [first = { label: 'it', score: 0 }, second = first] = judgeTopic(traits)
  const [likeliest = { label: 'whole', score: 0 }] = judgeSide(traits)
  const side = /颜色|什么色|[一-鿿]色的?(吗)?$/.test(clause) ? 'colour' : sideIn(said, likeliest.label, words)
  // "It" alone asks nothing.
  const best = first.label === 'it' && !side ? second : first
  const common = { text, act: 'ask' as const, words, ...claimIn(text) }
  // "那药叫什么" asks for the name of the pills, not of the patient.
  if ((side === 'called' && !/为什么/.test(clause)) || (first.label === 'name' && THINGS.test(clause))) {
    const surgery = words.some(({ id }) => id === 'surgery')
    const meaning = surgery ? 'surgery' : (about ?? 'it')
    return [{ ...common, meaning, ...(surgery ? {} : { implied: true }), side: 'called', certainty: 1 }]
  }
  const sideOf = (topic: string) =>
    side && !(INHERENT[side]?.includes(topic) && !/色|什么|样/.test(clause)) ? { side } : {}

  // "小时候就有吗，几岁？"
  if (about && !child && inLine && best.label === 'age' && clause.startsWith('几岁'))
    return [{ ...common, meaning: about, implied: true, side: 'onset', certainty: 1 }]
  const elsewhere = about && PEOPLE.has(about) && !child
  // "他多大岁数得的" after the father's illness
  if (elsewhere && /他|她|老人/.test(text)) {
    const asked = best.label === 'age' ? 'onset' : side
    return [{ ...common, meaning: about, implied: true, ...(asked ? { side: asked } : {}), certainty: 1 }]
  }
  // "您父亲还在吗，有没有心脏病"
  // "您妈妈是什么时候做的手术": whatever is asked, it is asked of her.
  if (!child && KIN.test(clause) && !WITH_ME.has(best.label))
    return [{ ...common, meaning: 'family', ...(side ? { side } : {}), certainty: 1 }]
  const theirs = elsewhere && inLine && about !== 'companion' && !clause.includes('你')
  const ill = theirs && words.some(({ kind }) => kind === 'illness')
  const others = ill ? 'family' : WITH_ME.has(best.label) && best.score > 1.2 ? null : othersIn(clause, words)
  if (others) return [{ ...common, meaning: others, certainty: 1 }]

  const within = (side && WITHIN[side]) || []
  const { all, ids } = namedIn(said, words, within)
  // "喝酒以后会加重吗" asks what the drink does to the illness.
  const effect = AFTER.exec(clause)
  if (effect && all.every(({ id, start }) => start < effect[0].length && HABITS.has(id))) {
    const does =
      CIRCUMSTANCE[all[0]?.id ?? ''] ?? (side && !(all.length && side === 'eating') ? side : 'worse')
    return [{ ...common, meaning: about ?? 'it', implied: true, side: does, certainty: 0.8 }]
  }
  const circumstance = within.includes(best.label)
  const unnamed = circumstance || best.label === 'it' || (best.label === 'plan' && ids.length > 0)
  if (ids.length && (unnamed || all.some(({ id }) => id === best.label)))
    return ids.map((topic, index) => ({
      ...common,
      meaning: topic as Topic,
      ...(index === ids.length - 1 ? sideOf(topic) : {}),
      ...(EARLIER.test(text) && words.some(({ id, kind }) => id === topic && kind === 'symptom')
        ? { earlier: true }
        : {}),
      certainty: 1,
    }))
  const pills = words.some(({ kind }) => kind === 'drug')
  const part = words.find(({ kind }) => kind === 'part')
  // "胳膊疼不疼": any part of the body can be asked after.
  if (part && /疼|(?<!尿)酸|难受/.test(clause) && !pills && best.score < 1.2 && !all.length)
    return [{ ...common, meaning: 'pain', implied: true, ...(side ? { side } : {}), certainty: 1 }]
  // "后背呢", "左手怎么样"
  if (
    part &&
    best.score < 1 &&
    (/呢$|怎么样$|有吗$/.test(formed(clause)) || clause.length <= part.text.length + 1)
  )
    return [{ ...common, meaning: PARTS[part.id] ?? (part.id as Topic), implied: true, certainty: 1 }]
  if (unnamed || sure(best.score) < UNSURE) {
    if (pills && side !== 'treatment')
      return [{ ...common, meaning: 'medication', ...(side ? { side } : {}), certainty: 0.8 }]
    const meaning = clause.includes('疼') ? 'pain' : (about ?? 'it')
    const whole = meaning === 'pain' || GOES_ON.test(formed(clause)) ? 0.7 : 0
    const certainty = side ? sure(likeliest.score) : whole
    return [{ ...common, meaning, implied: true, ...(side ? { side } : {}), certainty }]
  }
  // "血压药天天吃吗" asks about the pills, not about the blood pressure.
  if (pills && !OF_DRUGS.has(best.label)) {
    const asked = side === 'effect' || side === 'treatment'
    return asked
      ? [{ ...common, meaning: about ?? 'it', implied: true, side, certainty: 1 }]
      : [{ ...common, meaning: 'medication', certainty: 0.8 }]
  }
  const drug = pills ? 0.7 : 0
  const certainty = Math.max(drug, sure(best.score))
  return [{ ...common, meaning: best.label as Topic, ...sideOf(best.label), certainty }]
}
