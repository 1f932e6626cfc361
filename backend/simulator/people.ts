/*
 * Turns an id and a set of wishes into a patient for a case file, and puts that patient's
 * histories into written form. The id is hashed with a different suffix for each draw, so a person
 * can be rebuilt from the id and the wishes without being stored. generatePatient does the
 * drawing; standardPatients feeds it fixed ids and wishes, and readPatient uses its result as the
 * fallback for what an incoming record lacks. histories starts from a finished patient and gets
 * its answers from recall.
 */
import type { CaseFile, CommStyle, Difficulty, Emotion, Gender, Patient, Persona } from './case'
import { hash, pick } from './dice'
import { recall } from './recall'
import type { Facet, FactId } from './topics'

/**
 * One character is one surname, because the string is spread into single characters when a name is
 * drawn. A two-character surname would be torn apart here.
 */
const SURNAMES = '王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕'
/**
 * Names are split at single spaces, so a doubled space would add an empty name to the draw.
 */
const NAMES: Record<Gender, readonly [older: string, younger: string]> = {
  男: ['建国 志强 国庆 福生 德顺 卫东 永贵 长河 树林 新民', '浩然 子轩 宇航 俊杰 一鸣 晨 凯 文博 磊 志远'],
  女: ['秀英 桂兰 玉梅 淑芬 凤琴 丽华 春燕 素珍 月娥 金花', '雨桐 欣怡 佳宁 思琪 梦瑶 晓雯 婷 静 可 若溪'],
}

/** The whole patient record as it travels to the client and back with the start. */
export interface PatientProfile extends Patient {
  age_months: number
  patient_type: 'ai_random' | 'expert' | 'member_custom'
  department: string
  disease_id: string
  typicality: string
  stage: string
  teaching_focus: string
}

/**
 * The permitted values, which also give Style its types through "as const". A wish outside its
 * list gives way to the preset.
 */
const STYLES = {
  typicality: ['typical', 'subtypical', 'atypical'],
  stage: ['acute', 'progressive', 'chronic_stable', 'recovery'],
  comorbidity: ['none', 'one', 'multiple'],
  comm_style: ['cooperative', 'verbose', 'reluctant', 'elderly_vague', 'low_literacy'],
  emotion: ['calm', 'anxious', 'depressed', 'fearful', 'irritable', 'denial'],
  teaching_focus: ['comprehensive', 'history', 'differential', 'urgent', 'communication'],
} as const
/**
 * Each field becomes the union of its list, so a new key above also demands a value in every
 * preset and in styleOf.
 */
type Style = { [Key in keyof typeof STYLES]: (typeof STYLES)[Key][number] }

/** What a difficulty brings along where nothing else was chosen. */
const PRESETS: Record<Difficulty, Style> = {
  easy: {
    typicality: 'typical',
    stage: 'acute',
    comorbidity: 'none',
    comm_style: 'cooperative',
    emotion: 'calm',
    teaching_focus: 'comprehensive',
  },
  normal: {
    typicality: 'subtypical',
    stage: 'acute',
    comorbidity: 'one',
    comm_style: 'cooperative',
    emotion: 'anxious',
    teaching_focus: 'comprehensive',
  },
  hard: {
    typicality: 'atypical',
    stage: 'progressive',
    comorbidity: 'multiple',
    comm_style: 'reluctant',
    emotion: 'anxious',
    teaching_focus: 'differential',
  },
}

/**
 * Compares strictly and returns the list's own entry, so an unknown value of whatever type ends as
 * the fallback and the result needs no cast.
 */
const oneOf = <T extends string>(choices: readonly T[], value: unknown, otherwise: T): T =>
  choices.find((choice) => choice === value) ?? otherwise

const difficultyOf = (value: unknown): Difficulty => (value === 'easy' || value === 'hard' ? value : 'normal')

/**
 * Fields fall back one by one: hard with the emotion "calm" stays calm but is still atypical and
 * reluctant.
 */
function styleOf(wishes: Record<string, unknown>, difficulty: Difficulty): Style {
  const preset = PRESETS[difficulty]
  return {
    typicality: oneOf(STYLES.typicality, wishes.typicality, preset.typicality),
    stage: oneOf(STYLES.stage, wishes.stage, preset.stage),
    comorbidity: oneOf(STYLES.comorbidity, wishes.comorbidity, preset.comorbidity),
    comm_style: oneOf<CommStyle>(STYLES.comm_style, wishes.comm_style, preset.comm_style),
    emotion: oneOf<Emotion>(STYLES.emotion, wishes.emotion, preset.emotion),
    teaching_focus: oneOf(STYLES.teaching_focus, wishes.teaching_focus, preset.teaching_focus),
  }
}

/**
 * Needs the final age, since 47 draws from the younger names and 48 from the older ones. Separate
 * keys keep surname and given name from being tied to one draw.
 */
const named = (gender: Gender, age: number, id: string) =>
  pick([...SURNAMES], `${id}:surname`) + pick(NAMES[gender][age >= 48 ? 0 : 1].split(' '), `${id}:name`)

/** A person who might have this illness, as wished; the same id always gives the same person. */
export function generatePatient(
  file: CaseFile,
  id: string,
  wishes: Record<string, unknown> = {},
): PatientProfile {
  const difficulty = difficultyOf(wishes.difficulty)
  const style = styleOf(wishes, difficulty)
  const old = style.comm_style === 'elderly_vague'
  // A vague elderly talker gets the persona whose age range reaches highest, the first one on a
  // tie; others are drawn by id. The result is an index into file.people, which must not be empty,
  // as reduce would throw.
  const persona = old
    ? file.people.indexOf(file.people.reduce((one, other) => (other.age[1] > one.age[1] ? other : one)))
    : hash(`${id}:persona`) % file.people.length
  const { gender, age: range } = file.people[persona] as Persona
  const [from, to] = range
  // Both ends of the range count: 30 to 40 takes a remainder of 11, so 0 to 10 is added to 30. The
  // elderly talker takes the upper end itself.
  const age = old ? to : from + (hash(`${id}:age`) % (to - from + 1))
  return {
    id,
    name: named(gender, age, id),
    gender,
    age,
    age_months: file.child ? hash(`${id}:months`) % 12 : 0,
    persona,
    difficulty,
    patient_type: 'ai_random',
    department: file.department,
    disease_id: file.id,
    ...style,
  }
}

/** The prepared patients of an illness, one for each way of being difficult. */
export const standardPatients = (file: CaseFile): PatientProfile[] =>
  (file.care
    ? [
        { difficulty: 'easy' },
        { difficulty: 'normal', emotion: 'fearful' },
        { difficulty: 'hard', comm_style: 'elderly_vague', emotion: 'irritable' },
      ]
    : [{ difficulty: 'normal' }]
  ).map((wishes, index) => ({
    ...generatePatient(file, `${file.id}s${index + 1}`, wishes),
    patient_type: 'expert',
  }))

/** The patient out of a record that came from outside: known values only, the rest as generated. */
export function readPatient(file: CaseFile, record: Record<string, unknown>, id: string): Patient {
  // The record's own id goes before the given one and must be settled first, because the fallback
  // person is drawn from it.
  const own = typeof record.id === 'string' && record.id ? record.id.slice(0, 40) : id
  // The record serves as the wishes too, so its style fields are checked against the lists there.
  const usual = generatePatient(file, own, record)
  // A missing, fractional or too large index finds no persona and leaves the drawn one in place.
  const persona = file.people[Number(record.persona)] ? Number(record.persona) : usual.persona
  const age = Number(record.age)
  // The checked fields must follow the spread to replace the drawn ones. An age of "45" is taken
  // as 45, while 45.5 or 120 falls back.
  return {
    ...usual,
    persona,
    name: typeof record.name === 'string' && record.name ? record.name.slice(0, 20) : usual.name,
    gender: record.gender === '男' || record.gender === '女' ? record.gender : usual.gender,
    age: Number.isInteger(age) && age >= 0 && age < 120 ? age : usual.age,
  }
}

/**
 * The keys have to match the alternatives in the pattern of written; a key added only here would
 * not be replaced. "我老伴" becomes "配偶".
 */
const KIN: Record<string, string> = {
  爸: '父亲',
  妈: '母亲',
  哥: '哥哥',
  姐: '姐姐',
  弟弟: '弟弟',
  老伴: '配偶',
}
/** "我爸" is "父亲" on paper. */
const written = (text: string) =>
  text
    .replace(/我(爸|妈|哥|姐|弟弟|老伴)/g, (_, who: string) => KIN[who] ?? who)
    .replace(/我(?=[姨舅姑叔奶姥外不没])/g, '')

type Named = readonly [name: string, topic: FactId, ...sides: Facet[]]

/** The histories that the record shows once the talk is over, each part under its name. */
export function histories(file: CaseFile, patient: Patient) {
  const told = ([name, topic, ...sides]: Named) => {
    const { answer, absent } = recall(file, patient, topic)
    // When the main answer is that there is nothing, the details are not asked: no onset or amount
    // for someone who does not smoke.
    const more = absent ? [] : sides.map((side) => recall(file, patient, topic, side))
    // Drops vague details and those that merely repeat the main answer.
    const known = more.filter(({ vague, answer: [text = ''] }) => !vague && text !== answer[0])
    const texts = [answer[0], ...known.map(({ answer: [text] }) => text)]
    // End marks come off each part before joining, so "抽烟。" and "二十年。" become "抽烟，二十年".
    return `${name}：${written(texts.map((text) => text?.replace(/[。！？…]+$/, '')).join('，'))}`
  }
  const grown = patient.age >= 14
  const habits: Named[] = [
    ['吸烟', 'smoking', 'onset', 'amount'],
    ['饮酒', 'alcohol', 'amount'],
  ]
  const personal: Named[] = [[grown ? '职业' : '日常', 'job'], ...(grown ? habits : [])]
  // For men and for those under 14 the menstrual key is left out altogether, not set to an empty
  // text.
  return {
    family_history: written(recall(file, patient, 'family').answer[0] ?? ''),
    personal_history: personal.map(told).join('；'),
    ...(patient.gender === '女' && grown
      ? { menstrual_history: [told(['婚育', 'marriage']), told(['月经', 'menses'])].join('；') }
      : {}),
  }
}
