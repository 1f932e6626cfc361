import { ACTS, JARGON, VERDICT, type Act } from './acts'
import { mendTyping } from './sounds'
import { isSymptom, PAINS, SYMPTOMS, type SymptomId } from './symptoms'
import { FACETS, FACTS, type Facet, type Topic } from './topics'

export type Asked = Topic | 'it' | 'pain'
export interface Question {
  /** "it" is whatever the talk is about at the moment, "pain" whatever hurts. */
  topic: Asked
  facet?: Facet
  /** What the doctor took for granted: "没有发烧吧？" claims false. */
  claim?: boolean
  /** Asked of earlier times: "以前有没有吐过血". */
  earlier?: boolean
  /** The line names no topic; it goes on about the last one. */
  implied?: boolean
  /** The words of a question about causes: "吃坏东西", "着凉". */
  cause?: string
}

export interface Heard {
  acts: Act[]
  questions: Question[]
  /** Positions in JARGON. */
  jargon: number[]
  /** The doctor has named an illness. */
  verdict: boolean
  asking: boolean
  /** Nothing that a person could make sense of. */
  babble: boolean
  length: number
}

interface Match {
  kind: 'topic' | 'facet' | 'pain'
  name: string
  start: number
  end: number
}

const PRESSING = /我.{0,6}(按|压|摸|敲|碰)|按(着|这|下去)|松手/
const PAIN = /疼痛?|痛|难受|不舒服|这种?(情况|症状|毛病|感觉)|它/g
const LEXICON: Array<[Match['kind'], string, RegExp]> = [
  ...Object.entries(SYMPTOMS).map(([name, { words }]): [Match['kind'], string, RegExp] => [
    'topic',
    name,
    words,
  ]),
  ...Object.entries(FACTS).map(([name, { words }]): [Match['kind'], string, RegExp] => [
    'topic',
    name,
    words,
  ]),
  ...Object.entries(FACETS).map(([name, words]): [Match['kind'], string, RegExp] => ['facet', name, words]),
  ['pain', 'it', PAIN],
]

/** Every known word of a phrase; where two overlap, the longer one counts. */
function scan(phrase: string) {
  const found: Match[] = []
  for (const [kind, name, words] of LEXICON)
    for (const match of phrase.matchAll(words))
      if (match[0]) found.push({ kind, name, start: match.index, end: match.index + match[0].length })
  const order = { topic: 0, facet: 1, pain: 2 }
  found.sort((a, b) => b.end - b.start - (a.end - a.start) || order[a.kind] - order[b.kind])
  const kept: Match[] = []
  for (const match of found)
    if (kept.every((other) => match.end <= other.start || match.start >= other.end)) kept.push(match)
  return kept.sort((a, b) => a.start - b.start)
}

const ASKING =
  /[?？]|吗|呢$|么$|什么|啥|怎么|怎样|哪|谁|几|多少|多久|多长|多大|多高|多重|有没有|有无|是不是|会不会|能不能|是否|如何|为什么|还是|(.)不\1|说说|讲讲|描述|告诉我|介绍|谈谈|指(给|一下|出来)|吧$|没有$|贵姓|称呼/
/** "住院观察几天" counts no days, it only says a few. */
const SOME =
  /(这|前|过|那|等|好|没|观察|休息|住|住院|歇|养|做|查|问)(上|个)?几(?!岁|点)|几天(就|后)|问(您|你)?几个/g
const asks = (text: string) => ASKING.test(text.replace(SOME, ''))

/** "疼的时候出汗吗" asks about the sweat, not about the pain. */
const FRAME = /^(那|您|你|就是|在|每次|当)*(.{1,8}?)(的时候|时|之前|之后|以后)(?!间|候)/

/** "腿呢": the same thing there, or pain. */
const PART =
  /^(?:那|还有)?(?:左|右)?(?:边)?(后背|腰|腿|脚|胳膊|肩膀|脖子|头|肚子|胸口|嗓子|眼睛|耳朵|关节)(?:呢|怎么样)$/
/** "那次是怎么好的" */
const BACK_THEN = /^(那|上|前)(一)?(次|回)/

const side = (topic: Asked, { name, start, end }: Match, phrase: string): Question => ({
  topic,
  // "疼起来什么样" asks for no colour.
  facet: (name === 'colour' && /[疼痛]/.test(phrase) ? 'character' : name) as Facet,
  ...(name === 'trigger' ? { cause: phrase.slice(start, end) } : {}),
})

function askedIn(phrase: string, previous: Asked | undefined): Question[] {
  const matches = scan(phrase)
  const frame = FRAME.exec(phrase)
  const framed = frame && !/什么|啥/.test(frame[0]) ? frame[0].length : 0
  const topics = matches.filter((match) => match.kind === 'topic')
  const sides = matches.filter((match) => match.kind === 'facet')
  const has = (side: Facet) => sides.some(({ name }) => name === side)
  // "昨晚吃了什么" isn't about the night, "什么时候跑到右边的" not about the beginning, "躺下会好点吗" about lying.
  const beside = [
    ...(sides.length > 1 ? ['night'] : []),
    ...(has('radiation') && !/开始/.test(phrase) ? ['onset'] : []),
    ...(has('posture') ? ['relief'] : []),
  ]
  const facets = sides.filter(({ name }) => !beside.includes(name))
  const pains = matches.filter((match) => match.kind === 'pain')
  const outside = topics.filter((match) => match.start >= framed)
  // "咳嗽的时候会不会更大" asks about whatever grows then.
  if (framed && !outside.length && /更|变(大|重)|加重/.test(phrase.slice(framed)))
    return [{ topic: previous ?? 'it', facet: 'worse', implied: true }]
  const within = outside.length ? outside : topics
  // "家里有没有人得过高血压" asks about the family only.
  const home = within.some(({ name }) => ['marriage', 'pets', 'support', 'known', 'smokers'].includes(name))
  const relatives = within.filter(({ name }) => (name === 'family' && !home) || name === 'contact')
  // "以前有没有过胸痛" asks about earlier times, "能平躺睡觉吗" about lying flat.
  const isTime = ({ name }: Match) => name === 'past' || name === 'before'
  const others = within.filter((match) => !isTime(match))
  const earlier =
    others.length > 0 && others.length < within.length && others.every(({ name }) => isSymptom(name))
  const flat = facets.some(({ name }) => name === 'posture')
  const specific = within.filter(
    ({ name }) =>
      name !== 'tests' &&
      !(flat && name === 'sleep') &&
      !(others.length && name === 'before') &&
      !(home && name === 'family'),
  )
  const asked = relatives.length ? relatives : earlier ? others : specific.length || flat ? specific : within
  const denied =
    /(?<!有)(没有?|不|无)(?!知道|清楚|舒服).{0,8}(吧|是吧|对吧|对吗|是吗)$|(?<!有)没有?(?!劲|力|精神|胃口).{1,6}吗$/.test(
      phrase,
    )
  const assumed = !denied && /(是吧|对吧|对吗|是吗|吧)$/.test(phrase) && !/有没有|什么|哪|几|多/.test(phrase)
  const claim = denied ? { claim: false } : assumed ? { claim: true } : {}
  if (!asked.length) {
    const part = PART.exec(phrase)?.[1]
    if (part) return askedIn(`${part}疼`, undefined).map((question) => ({ ...question, implied: true }))
    const hurts = /疼|痛/.test(phrase) || facets.some(({ name }) => name === 'radiation')
    const painful = previous && (PAINS as readonly string[]).includes(previous)
    const topic = hurts && !painful ? 'pain' : (previous ?? 'it')
    if (BACK_THEN.test(phrase) && facets.some(({ name }) => name === 'treatment' || name === 'relief'))
      return [{ topic: 'before', facet: 'treatment' }]
    if (facets.length) return facets.map((match) => ({ ...side(topic, match, phrase), implied: true }))
    return pains.length ? [{ topic, ...claim }] : []
  }
  const questions: Question[] = []
  const limbs = previous === 'numb' || previous === 'limbWeak'
  for (const { name } of asked) {
    // "脚麻不麻？有没有没劲？"
    const topic = (limbs && name === 'tired' ? 'limbWeak' : name) as Topic
    if (questions.some((one) => one.topic === topic)) continue
    questions.push({ topic, ...claim, ...(earlier ? { earlier } : {}) })
  }
  // A facet belongs to the topic before it, or to the first one: "什么时候开始咳嗽的".
  for (const facet of facets) {
    const before = asked.findLast((match) => match.start < facet.start) ?? asked[0]
    const name = facet.name as Facet
    // "疼之前吃了什么、喝酒没有": the first half is about the illness.
    if (name === 'trigger' || (name === 'treatment' && phrase.includes('、'))) {
      const first = facet.start < (asked[0]?.start ?? 0)
      questions[first ? 'unshift' : 'push'](side('it', facet, phrase))
      continue
    }
    const plain = questions.find((one) => one.topic === before?.name && !one.facet)
    if (plain) Object.assign(plain, { facet: name })
    else questions.push({ topic: before?.name as Topic, facet: name })
  }
  return questions
}

function tidy(line: string) {
  return line
    .normalize('NFKC')
    .replace(/\s+/g, ' ')
    .replace(/(?<=[一-鿿]) (?=[一-鿿])/g, '，')
    .replace(/咋/g, '怎么')
    .replace(/啥/g, '什么')
    .replace(/(?<=[一-鿿])不(?=[?,，。]|$)/g, '吗')
    .replace(/(?<=[一-鿿A-Za-z0-9])没(?=[?,，。]|$)/g, '没有')
    .replace(/[大二][小]?便都?(?=正常|怎么样|情况|还|如何|吗|呢)|大小便|二便/g, (text) =>
      /小|二/.test(text) ? '大便小便' : text,
    )
    .replace(/串(?!门|通)/g, '窜')
    .replace(/便便/g, '大便')
    .replace(/尿尿/g, '小便')
    .replace(/无痛/g, '舒适')
    .replace(/三高/g, '高血压糖尿病高血脂')
    .replace(/烟酒/g, '抽烟喝酒')
    .replace(/(吃饭|饮食)[、和]?(睡觉|睡眠)/g, '胃口睡眠')
    .replace(/尿频[、,]?尿急[、,]?尿痛/g, '尿频')
    .trim()
}

function understand(line: string): Heard {
  const acts = new Set<Act>()
  const questions: Question[] = []
  let previous: Asked | undefined
  const wholeAsking = asks(line)
  // "过敏史" alone is a question, "手术很安全的" isn't.
  const terse =
    line.length <= 12 &&
    !wholeAsking &&
    !/的$|了$|很|会|要|先|可以|放心|别|我|少|早点|按时|注意|记得/.test(line)
  for (const sentence of line.match(/[^。!?;\n]+[!?]?/g) ?? []) {
    const asking = asks(sentence)
    for (const raw of sentence.split(/[,，:：]/)) {
      const phrase = raw.replace(/[!?.~…\s]+$/g, '').trim()
      if (!phrase) continue
      const found = (Object.keys(ACTS) as Act[]).filter((act) => ACTS[act].test(phrase))
      for (const act of found) acts.add(act)
      const told = /^(那|所以|这样)?(您|你|既然|因为|除了|虽然|如果|我)/.test(phrase) && !asks(phrase)
      const stated = found.some((act) =>
        ['advise', 'order', 'examine', 'admit', 'operate', 'comfort'].includes(act),
      )
      const opens = found.some((act) =>
        ['opening', 'else', 'askIllness', 'invite', 'machine', 'consent', 'urge', 'chat'].includes(act),
      )
      if (opens || (!asking && !terse) || told || (stated && !asks(phrase))) continue
      // "吃药了吗？吃的啥？" still speaks of the medicine.
      if (questions.at(-1)?.facet === 'treatment' && /^(都)?吃(的|了)(都是)?(什么|啥|哪)/.test(phrase))
        continue
      const asked = askedIn(phrase, previous)
      // "我按一下，这里疼吗": the hand is on the belly.
      if (PRESSING.test(line))
        for (const one of asked) if (one.topic === 'pain' && !one.facet) one.topic = 'touch'
      questions.push(...asked)
      previous = asked.at(-1)?.topic ?? previous
    }
  }
  const known = questions.length > 0 || acts.size > 0
  return {
    acts: [...acts],
    questions: questions.filter(
      (one, index) =>
        questions.findIndex((other) => other.topic === one.topic && other.facet === one.facet) === index,
    ),
    jargon: JARGON.flatMap(({ words }, index) => (words.test(line) ? [index] : [])),
    verdict: VERDICT.test(line),
    asking: wholeAsking,
    babble: !known && !/[一-鿿]{2}/.test(line),
    length: line.length,
  }
}

/** The symptoms that a text speaks of, and whether it denies them. */
export function mentions(text: string) {
  return text.split(/[,，。;；!?！？]/).flatMap((phrase) =>
    scan(phrase)
      .filter(({ kind, name }) => kind === 'topic' && isSymptom(name))
      .map(({ name, start }) => ({
        symptom: name as SymptomId,
        denied:
          /(没有?|无|不|否认)[^,，]{0,4}$/.test(phrase.slice(0, start)) || /^(没有?|无|不)/.test(phrase),
      })),
  )
}

/** What a doctor's line says and asks, whatever the illness. */
export function listen(text: string): Heard {
  const line = tidy(text)
  const heard = understand(line)
  const mended = mendTyping(line)
  if (mended === line) return heard
  const better = understand(mended)
  return better.questions.length > heard.questions.length ? better : heard
}
