/*
 * Turns written examination findings into what a person at the bed would say. Two lists pair a
 * pattern for a question with a function that words the reply, and the longer list begins with the
 * whole shorter one. The helpers keep no state and read their finding through bodyOf on each call.
 * Several of them also call mind and test how its sentence begins, so its opening words work as
 * codes: rewording them changes other answers.
 */
import type { CaseFile, Patient } from './case'
import { bodyOf } from './catalogue'
import { read } from './condition'
import { reading } from './scripts/knowledge'

/** How somebody at the bed puts what the papers call "嗜睡". */
export function mind(now: CaseFile) {
  const text = bodyOf(now, '意识与定向')
  if (/^(意识|神志)清/.test(text)) return '人清楚，问什么答什么'
  if (text.startsWith('嗜睡')) return '老想睡，能简单说两句'
  return text.startsWith('意识模糊') ? '人迷糊，叫得应，答不对题' : aloud(text)
}
function throat(now: CaseFile) {
  const text = bodyOf(now, '咽喉部')
  if (!text.includes('水肿')) return text
  // The finding is the same in both cases; a clear mind alone makes the swelling sound milder.
  return mind(now).startsWith('人清楚') ? '喉咙还有点肿，说话不费劲了' : '喉咙里肿着，声音发哑'
}

function lips(now: CaseFile) {
  if (!/肿/.test(bodyOf(now, '皮肤黏膜'))) return '嘴唇舌头不肿'
  return mind(now).startsWith('人清楚') ? '嘴唇消了些，吸气不响了' : '嘴唇肿着，吸气有点响'
}

function breath(now: CaseFile) {
  const text = bodyOf(now, '呼吸')
  const rate = Number.parseInt(text)
  // Catches a rate of 0 as well as NaN, which parseInt gives when the text doesn't begin with a
  // number.
  if (!rate) return '自己没有呼吸'
  // From 28 on it is heavy, 23 to 27 is a little short, 22 and below is calm: "18 次/分" becomes
  // "喘气平稳，一分钟 18 次".
  const how = rate > 27 ? '喘得厉害' : rate > 22 ? '还有点喘' : '喘气平稳'
  return `${how}，一分钟 ${rate} 次`
}

function lungs(now: CaseFile) {
  const text = bodyOf(now, '肺部听诊')
  return text.includes('哮鸣音') && mind(now).startsWith('人清楚')
    ? '哮鸣音少多了'
    : text.replace('可闻及', '有')
}

/** How blue the lips are follows from the oxygen. */
function colour(now: CaseFile) {
  const oxygen = Number.parseInt(bodyOf(now, '指脉氧饱和度'))
  // Each bound belongs to the better side: 89 is blue, 90 to 93 still a little, 94 no longer.
  return oxygen < 90 ? '嘴唇发紫' : oxygen < 94 ? '嘴唇还有点紫' : '嘴唇不紫'
}

function rash(now: CaseFile) {
  if (!bodyOf(now, '皮肤黏膜').includes('风团')) return '身上没有疹子'
  if (mind(now).startsWith('人清楚')) return '疹子退了大半'
  // Whoever is neither clear nor confused, such as a drowsy person, gets the answer in between.
  return mind(now).startsWith('人迷糊') ? '身上一大片红疹子' : '疹子没再往外冒，颜色浅了一点'
}

function belly(now: CaseFile) {
  const text = bodyOf(now, '反跳痛与肌紧张')
  // 无 counts only at the start of the text, 未 anywhere in it.
  if (/^无|未/.test(text)) return '肚子是软的'
  return /板|全腹/.test(text) ? '肚子硬得很，一碰就疼' : '肚子有点硬，按着疼'
}

/**
 * In the pupil rows $2 is the diameter, because the optional 等圆 takes the first group.
 */
const SPOKEN: readonly (readonly [RegExp, string])[] = [
  [/^睁眼，反应迟钝，能答简单问题/, '眼睛睁开了，反应还慢，简单的话能答'],
  [/^昏迷，压眶有反应/, '叫不醒，按眼眶才动一下'],
  [/^昏睡，疼痛刺激能睁眼/, '还叫不醒，掐一下能睁眼'],
  [/^意识丧失.*/, '人一点反应都没有'],
  [/^双侧等大(等圆)?，直径 (\d) mm，对光反射(灵敏|存在)/, '两边一样大，$2 毫米，照着会缩'],
  [/^双侧等大(等圆)?，直径 (\d) mm，对光反射迟钝/, '两边一样大，$2 毫米，照着缩得慢'],
  [/面色仍苍白/, '脸还白着'],
  [/面色苍白/, '脸煞白'],
  [/四肢渐转温|四肢转温/, '手脚在回暖'],
  [/四肢湿冷/, '手脚又湿又凉'],
  [/四肢温暖/, '手脚暖了'],
  [/毛细血管充盈 4 秒/, '按一下指甲要 4 秒才红'],
  [/精神(稍)?弱/, '人还没什么力气'],
  [/无出汗/, '汗停了'],
  [/出汗减少/, '汗少了'],
]
/**
 * Runs the text through every row in turn, each changing its first match only, so several phrases
 * of one finding can be reworded and the rest stays as written.
 */
const aloud = (text: string) => SPOKEN.reduce((all, [written, said]) => all.replace(written, said), text)

type Sign = readonly [RegExp, (now: CaseFile, patient: Patient) => string]
/** What only the monitor and the meter know. */
export const MEASURED: readonly Sign[] = [
  [/体温|发烧|烧到|多少度/, (now) => read('体温 {体温}', now)],
  [/血压|压力/, (now) => read('血压 {血压}', now)],
  [
    /颈动脉|摸.{0,4}脉|脉.{0,3}摸|有脉搏/,
    (now) => (bodyOf(now, '脉搏').startsWith('未') ? '颈动脉摸不到' : '颈动脉摸得到'),
  ],
  [
    /窦律|窦性|心律(?!失常)|节律|什么波|波形|还?是(不是)?室颤|看.{0,3}监护/,
    (now) => {
      const pulse = bodyOf(now, '脉搏')
      // Has to come first: any text without 不齐 or 短绌 ends as sinus rhythm below, a missing pulse
      // included.
      if (pulse.startsWith('未')) return '还是乱糟糟的波，像室颤'
      return /不齐|短绌/.test(pulse) ? '还是房颤，没有宽的波' : '波形齐的，是窦性'
    },
  ],
  [
    /心率|心跳|脉搏|(?<!静|颈动)脉(?!冲)/,
    (now) => (bodyOf(now, '脉搏').startsWith('未') ? '摸不到脉搏' : read('心率 {心率}', now)),
  ],
  [/呼吸音|肺|啰音|哮鸣/, lungs],
  [/呼吸(?!音|机)|喘(?!鸣)|气(吗|没|不)/, breath],
  [/血氧|氧饱|饱和度|氧合/, (now) => read('血氧 {血氧}', now)],
  [
    /血糖|糖多少/,
    (now, patient) => (now.findings.lab.GLU ? read('血糖 {血糖}', now) : reading(now, patient, '血糖')),
  ],
]
/** What can be asked of whoever stands at the bed. */
export const SIGNS: readonly Sign[] = [
  ...MEASURED,
  [
    /尿|小便/,
    (now) => (bodyOf(now, '意识与定向').startsWith('意识清楚') ? '尿管里有 40 毫升了' : '尿管里几乎没有'),
  ],
  [/紫|发绀/, colour],
  [/充盈/, (now) => `按一下指甲 ${/充盈 (\d)/.exec(bodyOf(now, '一般情况'))?.[1] ?? 2} 秒红回来`],
  [/瞳孔/, (now) => `瞳孔${aloud(bodyOf(now, '瞳孔'))}`],
  [/肚子|腹部|腹膜|反跳痛|压痛|肌紧张/, belly],
  [/疹|风团|痒|红疙瘩|(皮肤|身上).{0,3}红/, rash],
  [/(嘴唇|口唇)(?!.{0,3}紫)|舌|喘鸣|喉鸣/, lips],
  [/嘴里|嗓子|声音|哑|咽|喉(?!鸣|镜)/, throat],
  [
    /意识|神志|精神|清醒|清楚|醒|胡话|认人|糊涂|迷糊|认得|睁(眼|开)|叫得应|答应|讲话|说得出|答话|对答|回答|[有没]反应|反应(怎么|呢)|说话/,
    mind,
  ],
  [/面色|脸色|(四肢|手脚)(?!.{0,3}(动|劲|力))|末梢|汗|皮肤/, (now) => aloud(bodyOf(now, '一般情况'))],
]
