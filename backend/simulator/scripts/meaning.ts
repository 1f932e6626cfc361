import { cases } from '../../seed/cases'
import { hash } from '../dice'
import { sections } from '../listener/lines'
import { formed, plain } from '../listener/plain'
import { Weights } from '../listener/weights'
import { traitsOf, unitsOf } from '../listener/words'

const CUES = '词：'
const table = [...sections('scenes.txt')]
/** What can be said to relatives and colleagues; the examples stand in talk/scenes.txt under these headings. */
export const EXAMPLES = table.flatMap(([meaning, lines]) =>
  lines.filter((text) => !text.startsWith(CUES)).map((text) => ({ meaning, text })),
)
/** A third of the lines is never learned: it shows how well lines are understood that nobody has seen. */
export const isTest = ({ text }: { text: string }) => hash(text) % 3 === 0

/** What the case files say of each illness is said to relatives and colleagues in much the same words. */
function inCases() {
  const pieces = (meaning: string, ...texts: string[]) =>
    texts.flatMap((text) =>
      text.split(/[，；。]/).flatMap((one) => (one.length > 2 ? { meaning, text: one } : [])),
    )
  const labels = (list: ReadonlyArray<readonly [string, ...string[]]>) => list.map(([label]) => label)
  return cases.flatMap(({ care, complaint, mustAsk }) => [
    ...pieces('plain', care.plain),
    ...pieces('story', complaint),
    ...pieces('signs', ...labels(care.signs).slice(0, 4)),
    ...pieces('tests', ...labels(care.tests).slice(0, 4)),
    ...pieces('treatment', ...labels(care.treatment)),
    ...pieces('ahead', ...labels(care.watch)),
    ...pieces('risk', ...labels(care.operation.risks)),
    ...pieces('instead', care.operation.instead[0]),
    ...pieces('drug', care.home.drugs[0]),
    ...pieces('living', care.home.living[0]),
    ...pieces('alarm', care.home.alarm[0]),
    ...pieces('visit', care.home.visit[0]),
    ...pieces('op.name', care.operation.name),
    ...pieces('op.anaesthesia', care.operation.anaesthesia),
    ...pieces('op.seen', ...labels(care.operation.seen)),
    ...mustAsk.slice(-2).map(({ ask }) => ({ meaning: '?patient', text: ask })),
  ])
}

/** Words that speak for a meaning, each as a pattern that allows for a few letters between its parts. */
const cues = table.flatMap(([meaning, lines]) =>
  lines
    .filter((text) => text.startsWith(CUES))
    .flatMap((text) => text.slice(CUES.length).split(' '))
    .map((word) => {
      const parts = word.split('~').map(plain)
      return { meaning, length: parts.join('').length, words: new RegExp(parts.join('.{0,6}')) }
    }),
)

function traits(text: string) {
  const words = plain(text.replace(/[?？!！。，,]/g, ''))
  const found = new Map(traitsOf(words, unitsOf(formed(words))))
  for (const { meaning, length, words: cue } of cues)
    if (cue.test(words)) {
      const trait = `ward:${meaning}`
      found.set(trait, Math.max(found.get(trait) ?? 0, Math.min(4, length) / 3))
    }
  return found
}

/** Ends or forms that only questions have. */
const FORMS =
  /[?？]|吗(?!啡)|^(?!有|在|还|才|都).{1,5}(?<!着)呢$|么$|(?<=.[一-鿿])不$|(?<=.)(?<!还|都|也|就|倒|真|正)没有?$|要不要|(?<!看|查|注意)有没有|需不需要|可不可以|(?<verb>.)不\k<verb>|(?<=.{2})(?<!觉得|认为|最好|建议|先)还是(?!没|有点|那|很|会|可能|要|得|有)(?=.{2})|^(您|你)是.*吧$|(明白|清楚|懂|记住|有数|糊涂)了?吧$|(没问题|对|是|行)吧$|来着$/
const WORDS =
  /什么|怎么|咋|啥|为何|多少|哪|谁|多(久|长|大|高|重)|第几|几(点|岁|度)(?!了$)|几(次|天|个|片|支|层|趟)(了|来着|能.*|才.*)?$/
/** After these "哪天", "几天" or "什么" ask for nothing: "不补的话哪天卡住了", "可能会肿几天". */
const ANY =
  /(如果|要是|的话|万一|不管|无论|一旦|没|不用|别|可能|也许|会|记|慌|观察|休息|养|住|和|都|说|顶|撑|靠|过|等|再)[^，]{0,5}$/

/** "我跟您说一下怎么治" */
const ANNOUNCES =
  /^(?!.*[吗?？]$).{0,12}我(先|再|来)?(跟|给|和|向)(您|你|大家|老师).{0,3}(说|讲|解释|介绍|交代|汇报)/
/** "晚上看看肚子还疼不疼" sets a task. */
const TASK =
  /^(?!.*[吗?？]$)(?!(你|您|我|帮)).{0,6}(注意|留意|观察|盯着?|看看|看一下|问问|摸摸|查查|测测|随访).{1,12}(有没有|是不是|会不会|(.)不\2|多少|怎么样|情况)/

/** Whether a clause wants an answer. */
export function asks(clause: string) {
  // "会不会出问题我们也担心" says what the speaker thinks of himself.
  if (/(也|都)(担心|考虑|想过|怕|知道)$/.test(clause)) return false
  // Tells of somebody else's question, or of a day that may come.
  if (
    /^(他|她|家属|病人|老人|孩子|家里人).{0,6}问|^(哪天|什么时候)(又|再|要是)|^(如果|要是|万一|一旦|先看|看看)(?!.*[吗?？]$)/.test(
      clause,
    )
  )
    return false
  if (TASK.test(clause) || ANNOUNCES.test(clause)) return false
  // "看清楚到底是什么菌" tells what something is good for.
  if (/^(也|好|再|就|先|是)?(为了|想)?(看清楚?|弄清楚?|查清楚?|弄明白)(?!.*[吗?？]$)/.test(clause))
    return false
  if (FORMS.test(clause)) return true
  const word = WORDS.exec(clause)
  return (
    word !== null &&
    !/^(什么|怎么)?都/.test(clause.slice(word.index + word[0].length)) &&
    !ANY.test(clause.slice(0, word.index))
  )
}
/** "想请您看看要不要手术" is a question that tells something. */
const ASKED: ReadonlySet<string> = new Set(['machine', 'purpose'])
/** Questions in the form of a request: "您给我重复一遍", "想听听您的意见". */
const REQUESTS: ReadonlySet<string> = new Set(['?repeat', '?open'])
const REQUEST =
  /重复|复述|说一?遍|讲一?遍|说说|学一?遍|问题|疑问|意见|补充|想问|要问|提|嘱咐|指示|不清楚|不明白|不放心|没听懂|您说|讲讲|随时|指教/
const ADVICE = /意见|把关|拿不准|指点|请教|指示|帮.{0,4}看看|您看$/

const LESSONS = [...EXAMPLES.filter((one) => !isTest(one)), ...inCases()]
let weights: Weights | undefined
const learned = () =>
  (weights ??= new Weights(
    LESSONS.map(({ meaning, text }) => ({
      label: meaning,
      traits: traits(text),
    })),
    (trait) => (trait.startsWith('ward:') ? trait.slice(5) : null),
  ))

export interface Guess {
  label: string
  score: number
}
const heard = new Map<string, Guess[]>()
/** What a clause means, the likeliest first. A talk is replayed with every line, so nothing is judged twice. */
export function guesses(clause: string): Guess[] {
  const known = heard.get(clause)
  if (known) return known
  const asking = asks(clause)
  const all = learned()
    .judge(traits(clause))
    .filter(({ label }) =>
      asking
        ? label.startsWith('?') || ASKED.has(label)
        : !label.startsWith('?') ||
          (REQUESTS.has(label) && REQUEST.test(clause)) ||
          (label === '?opinion' && ADVICE.test(clause)),
    )
  if (heard.size > 5000) heard.clear()
  heard.set(clause, all)
  return all
}
