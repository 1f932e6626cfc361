/**
 * What a line says, clause by clause. Whoever sits opposite (patient, relative, nurse) listens with this.
 *
 *   hear('开过刀没？哪一年的？', { about: 'cough' })
 *   → [{ act: 'ask', meaning: 'surgery', … }, { act: 'ask', meaning: 'surgery', side: 'onset', implied: true, … }]
 *
 * The tables are plain text in "../talk": acts.txt, symptoms.txt, history.txt and sides.txt hold example lines by
 * meaning, words.txt and cues.txt the words that tell a meaning, same.txt other words for the same. A new way of
 * asking is one more line there.
 */
import type { Topic } from '../topics'
import { ask, sure, type Read } from './asking'
import { UNSURE, type Clause, type ClauseAct, type Context } from './clause'
import { formed, plain } from './plain'
import { mended } from './sounds'
import { judgeAct } from './tables'
import { isTopical, traitsOf, unitsOf, wordsIn, type Unit } from './words'

export { UNSURE, type Clause, type ClauseAct, type Context } from './clause'

const FORBIDS = /别(?!的|人|处|家|墅)|不要|不能|不用|先不|不准|停(掉|用|了)|准备好/
/** "住院观察几天" counts no days, it only says a few. */
const SOME =
  /(这|前|过|那|等|好|没|观察|休息|住|住院|歇|养|做|查|问)(上|个)?几(?!岁|点|次|回|趟|片|粒|根|度|个)|几天(就|后|液)|(输|打|挂)几天|问你?几个|没什么|什么都|怎么都|[不没]怎么/g
const ASKS =
  /[?？]|吗(?!啡)|呢$|么$|什么|怎么|哪|谁|几|多少|多久|多大|多高|多重|多远|有没有|有无|是不是|是否|会不会|能不能|要不要|为什么|还是|贵姓|姓名|称呼|年龄|电话|联系方式|说说|讲讲|描述|介绍一下|指指|指一下|(.)[不没]\1|(.).{1,2}[不没]\2$|没有?$|不$|吧$/
const STATES =
  /^(如果|要是|万一|一旦)|不一定|不行(再|就)|再说|容易|最好|建议|因为|所以|吃了.{2}|不需要|没必要|不建议|不至于|[多少](喝|吃|动|走|休|睡|说)|^(赶紧|快|马上)|[了的]$|^你|\d|用|很|会|要|先|可以|放心|别|我|注意|记得|这|那|是|在|给|就|也/
/** Tells what will be written down, looked for or said: "疼多久、吃了什么药都写上", "看石头多大". */
const TOLD =
  /(写上|写下来?|记上|记下来?|带来|就行了?|就好了?|就可以了?|喊停|说一声|吭声|(一起|一块儿?|都)查)$|^(再|就|先|好)?(看看|看一下|查查|查一下|弄清楚?|看(?!东西|人|书|电视|得|不|病|字|手机|过|远|近))(?!.*[吗？?]$).{1,14}(多大|在哪儿?|什么.{0,3}|多少|是不是.*|有没有.*|怎么样)$/
const hasForm = (text: string, clause: string) =>
  !TOLD.test(text) &&
  !(/^(如果|要是|万一|一旦|一般[不没都可]|先.+再)/.test(clause) && !/[?？]$|吗$/.test(text)) &&
  [text, clause].some((one) => ASKS.test(one.replace(SOME, '')))
/** Whether it is put as a question, by its words alone. */
export const isAsked = (text: string) => hasForm(text, plain(text))
/** Tells somebody what to do with his body: "慢慢吸气", "把腿蜷起来". */
const TELLS =
  /^(来|再|现在|好|先|你|就|往|朝)*(慢慢(?=[喘吸呼走坐躺起吃喝])[喘吸呼走坐躺起吃喝]$|慢慢(?!说|讲|来)|深呼?吸|吸气|呼气|吐气|放松|使劲|用力|跟着我?|把|屏|憋住|张嘴|张开|闭|睁开|抬(头|手|腿|胳膊|起)|伸(手|舌|出|直)|躺(下|好|平)|坐(下|好|起|直)|站(起|好|直)|翻(个|一?下)?身|转(个|一?下)?(身|过)|侧过|往[上下左右前后]|咳[一两]声|忍)(?!.*(疼|费劲|困难|难受|晕|喘|得[了起住动上下来]|不[了起住动上下来]))/
/** "过敏史" alone is a question, "手术很安全" isn't. */
const isTerse = (clause: string, units: readonly Unit[]) =>
  clause.length <= 9 &&
  !STATES.test(clause) &&
  !TELLS.test(clause) &&
  units.filter((unit) => typeof unit === 'string').length <= (wordsIn(units).length ? 3 : 5)

/** Never meant as a question. */
export const TELLING: ReadonlySet<ClauseAct> = new Set<ClauseAct>([
  'advise',
  'order',
  'treat',
  'examine',
  'admit',
  'operate',
  'spared',
  'news',
  'verdict',
  'comfort',
  'tell',
])
/** Never in the form of an open question. */
const STATEMENTS: ReadonlySet<string> = new Set<ClauseAct>([...TELLING, 'introduce', 'wait', 'thanks'])
const AGREES =
  /^(嗯|哦|噢|好|行|对|是|明白|知道|了|的|吧|啊|我|你|清楚|懂|收到|ok|原来|如此|这样|没事|没关系|那|可以|谢谢|呀|嘞)+$/
/** What the talk itself is about, never a symptom. */
const ABOUT_US: ReadonlySet<string> = new Set(['!invite', '!again', '!follows', '!doubt', '!chat'])
/** Never without that form. */
const QUESTIONS: ReadonlySet<string> = new Set(['!askIllness', '!invite', '!follows', '!else'])
/** "先去抽个血好吗" is an order all the same. */
const INVITES =
  /(好|行|可以|成)吗$|好不好$|行不行$|可不可以|能不能(把|少|抽|给|帮|先|让|配合)|^(能|可以)(把|给|帮|先|让我|配合)|知道吗$|^(我要|我给|我们|咱们|要|得|先|去|给你|需要|建议).*(看看|查查|查一下|看一下|明确|确定).{0,3}[有是]|^(先|再|去|得|要|给你)?(拍|做|查|抽|验|照)(个|一下|张|些).*(看|明确|确认)/

const BIDS =
  /^(以后|回去|写下|记下|千万|今后|记得|注意|每天|平时|尽量|最好|一定要|千万|多|少|得|要)|记得|一定要|尽量/

const ILLNESS =
  /炎|癌|瘤|病|症|梗|石|疮|疹|疱|出血|感染|骨折|孕|疝|亢|减|喘|风|贫血|堵|破|中毒|过敏|休克|衰竭|气胸|溃疡|积水|血肿|突出/
/** "豆腐海鲜先别吃了" forbids some food, not all of it. */
const ONE_FOOD =
  /^(?!现在|今天|明天|从|这|那|你|暂|手术|检查|饭|水|东西|先|什么)[^别不饭水]{2,}(别|不要|不能)再?吃/
/** "如果一直吐要马上回来" */
const RETURNS = /^(如果|要是|万一|一旦).*(来|叫|告诉|找|说|急诊|复诊)/
/** "做个CT，看看里面有没有出血" */
const LOOKS = /^(看看|看一下|看|查查|明确|排除)/

/** Goes on with what the clause before it did: "饭先别吃了，水也别喝". */
const GOES_ON: ReadonlySet<ClauseAct> = new Set<ClauseAct>([
  'advise',
  'order',
  'treat',
  'comfort',
  'admit',
  'operate',
  'tell',
])
const ADDRESS =
  /^(大爷|奶奶|爷爷|老哥|老弟|老兄|小兄弟|大兄弟|小哥|小妹|妹子|大姨|大伯|婆婆|阿婆|婶子|老乡|请坐|坐|快坐下?|请进|老爷子|老太太|大妈|大娘|大叔|大姐|大哥|阿姨|叔叔|师傅|老师傅|老人家|老伯|姑娘|小伙子|小朋友|宝宝|同学|先生|女士|美女|帅哥|同志|老乡|哥们|兄弟|妈妈|家长|李明|那个?|这个|呃+|嗯+|哦+|好|好的|对了|另外|还有|请问)+$/

function read(text: string): Read {
  const take = (clause: string) => {
    const units = unitsOf(formed(clause))
    return { text, clause, units, traits: traitsOf(clause, units) }
  }
  const typed = take(plain(text).replace(/大小便|二便/g, '大便小便'))
  const told = (trait: string) => /^(symptom|illness|habit|drug|person|cue):[^.]/.test(trait)
  if ([...typed.traits.keys()].some(told)) return typed
  // Nothing in it names a thing: perhaps a word was typed by its sound only.
  const spelt = take(mended(formed(typed.clause)))
  return wordsIn(spelt.units).some(isTopical) ? spelt : typed
}

/** What a clause does, and whether it is put as a question. */
function actOf(text: string, { clause, units, traits }: Read, before: Clause | undefined) {
  const form = hasForm(text, clause)
  const question = form || (isTerse(clause, units) && !(before && GOES_ON.has(before.act)))
  const open =
    form &&
    !/吧[。！？?，,!]*$/.test(text) &&
    !INVITES.test(clause) &&
    !(BIDS.test(clause) && !/[?？]$/.test(text))
  // Nobody asks without the form of a question, though a few bare words do; nor orders with one.
  const named = wordsIn(units).some(isTopical)
  const fits = (label: string) => {
    // "那时候是什么症状" asks of then.
    if (label === '!opening' && /左|右|那时|当时|那次|那回|上次|上回|以前/.test(clause)) return false
    // "小便有什么问题" invites nobody to ask.
    if (form && named && ABOUT_US.has(label) && !/疑问|想问|要问|明白/.test(clause)) return false
    // "药是谁给你拿的" offers nothing.
    if (label.startsWith('!offer') && /谁|多久|什么|几|哪|怎么|多少/.test(clause)) return false
    // "舅舅是什么病走的"
    if (
      /走的|(后来|前年|去年|已经)走了|去世|过世|没了的|怎么没的/.test(clause) &&
      (label === '!askIllness' || label === '!farewell')
    )
      return false
    // "三年前查出来指标高" is no news.
    if (label.startsWith('!news') && /年前|以前|上次|去年/.test(clause)) return false
    // "阴天下雨会加重吗" isn't about the weather.
    if (form && label === '!chat' && [...traits.keys()].some((trait) => trait.startsWith('cue:.')))
      return false
    if (open) return !STATEMENTS.has(label.slice(1).split('.')[0]!)
    if (form) return label !== '!tell'
    if (label === 'ask') return question
    return !QUESTIONS.has(label) && (label !== '!agree' || AGREES.test(clause))
  }
  const { label, score } = judgeAct(traits).find((one) => fits(one.label))!
  const doubtful = question && score < (named ? 0.6 : 0.2)
  const looks = before?.act === 'order' && LOOKS.test(clause)
  return { label, score, form, asks: !looks && (label === 'ask' || doubtful) }
}

/** The heading under which a clause falls that asks nothing. */
function headingOf(label: string, score: number, clause: string, before: Clause | undefined) {
  if (RETURNS.test(clause)) return 'advise.return'
  if (/^(如果|要是|万一|一旦)/.test(clause)) return 'tell'
  if (label === '!operate' && /不一定|不用|先不|未必|不需要|不急/.test(clause)) return 'spared'
  if (label === '!verdict' && /不是/.test(clause)) return 'comfort.calm'
  const weak = score < 0.4
  if (weak && TELLS.test(clause)) return 'examine'
  if (before && GOES_ON.has(before.act) && (weak || LOOKS.test(clause))) return before.meaning
  if (label === '!verdict' && !ILLNESS.test(clause)) return 'tell'
  if (!weak) return label === '!advise.fast' && ONE_FOOD.test(clause) ? 'advise.food' : label.slice(1)
  return FORBIDS.test(clause) || BIDS.test(clause) ? 'advise.other' : 'tell'
}

const CUTS =
  /(?<=[，。？！；,?!;…~\n])|(?<=\.)(?!\d)|(?<=[一-鿿])\s+(?=[一-鿿])|(?<=吗|呢)(?=[^，。？！,.?!]{2})|(?<=.{3}(?:[不没].{1,2}|没有))(?=有没有|是不是|会不会)/

/** "啊？" alone hasn't heard. */
const HUH = /^(啊|什么|啥|嗯|哈)[?？]+$/

function listenTo(line: string, context: Context): Clause[] {
  if (HUH.test(line.trim())) return [{ text: line, act: 'again', meaning: 'again', certainty: 1, words: [] }]
  const clauses: Clause[] = []
  let about = context.about
  let noun = ''
  for (const piece of line.normalize('NFKC').split(CUTS)) {
    const text = noun + piece.trim()
    noun = ''
    const bare = text.replace(/[，。？！；,.?!;…~\s]+$/, '')
    // "吃素吗平时"
    if (clauses.length && /^(平时|平常|一般|现在|最近|大概|到底|你|您|这次|那)+$/.test(bare)) continue
    if (!bare || (ADDRESS.test(bare) && line.length > text.length + 1)) continue
    const said = read(bare)
    const before = clauses.at(-1)
    const { label, score, form, asks } = actOf(text, said, before)
    // "手上的疤。怎么弄的？" is one question.
    if (
      !form &&
      bare.length <= 7 &&
      NOUN.test(text) &&
      BARE.test(line.slice(line.indexOf(piece) + piece.length))
    ) {
      noun = bare
      continue
    }
    if (!asks) {
      const meaning = headingOf(label, score, said.clause, before)
      // "您说您爸有糖尿病，他打胰岛素吗"
      const relative =
        meaning === 'tell' && !context.child && wordsIn(said.units).some(({ id }) => id === 'family')
      if (relative) about = 'family'
      clauses.push({
        text: bare,
        act: meaning.split('.')[0] as ClauseAct,
        meaning,
        certainty: sure(score),
        words: wordsIn(said.units),
        ...(FORBIDS.test(said.clause) ? { not: true } : {}),
      })
      continue
    }
    // "我按一下，疼吗": the hand is on the sore place.
    const pressing = before?.act === 'examine' && /按|压|摸|敲|碰/.test(before.text)
    if (pressing && said.clause.includes('疼')) about = 'touch'
    const asked = ask(said, { ...context, ...(about ? { about } : {}) }, clauses.length > 0)
    // Not put as a question, and nothing is asked: it was told.
    if (!form && asked.every(({ certainty }) => certainty < UNSURE)) {
      clauses.push({ text: bare, act: 'tell', meaning: 'tell', certainty: 0, words: wordsIn(said.units) })
      continue
    }
    // "深吸一口气，疼吗"
    const breath = before?.act === 'examine' && /吸|呼气/.test(before.text) && said.clause.includes('疼')
    if (breath && asked[0]) asked[0] = { ...asked[0], side: 'breathing', certainty: 1 }
    if (about === 'touch' && asked[0]?.implied) asked[0] = { ...asked[0], meaning: 'touch', certainty: 1 }
    clauses.push(...asked)
    const last = asked.at(-1)
    if (last && !last.implied) about = last.meaning as Topic
  }
  return clauses.filter((clause, at) => !settled(clause, clauses[at + 1]))
}

/** A few words without a verb, closed like a sentence. */
const NOUN = /^(?![好嗯哦行对是])[^，吗呢吧不没别了]+[。.\s]$/
/** A question that names nothing itself. */
const BARE =
  /^\s*(什么时候|多久|几|多少|怎么(弄|来|回事|样)|有没有|有吗|啥时候|哪|谁|[取摘拿].{0,3}吗|(.)不\3)/
const OWN =
  /^[^，]{0,3}[一两三四五六七八九十半几\d]+[^，]{0,4}(左右|吧|就行|就好|就可以)(了)?$|^(当然)?(可以|不可以|能|不能|会|不会|行|不行|不用|需要|不需要)(的|啊|哦)?$|^(可以|不能|不用|不会|一般不|一般没|一般可|暂时|最近|现在|先)(?!.*[吗?？])/
/** "能坐飞机吗？最近先别坐" has answered itself; "不严重，但是……" hasn't calmed anybody. */
const settled = ({ act, text }: Clause, next?: Clause) =>
  next !== undefined &&
  next.act !== 'ask' &&
  ((act === 'ask' && /可以|能|会|要不要|用不用/.test(text) && OWN.test(next.text)) ||
    (act === 'news' && /^(但是?|不过|可是|就是)/.test(next.text)))

const heard = new Map<string, readonly Clause[]>()
/** The clauses of a line. A talk is replayed with every new line, so none is taken apart twice. */
export function hear(line: string, context: Context = {}): readonly Clause[] {
  const key = `${context.about}|${context.child}|${line}`
  const known = heard.get(key)
  if (known) return known
  const clauses = listenTo(line, context)
  if (heard.size > 5000) heard.clear()
  heard.set(key, clauses)
  return clauses
}
