/** What a patient says where his case holds no answer: in the doctor's own words, and never more than he can know. */
import type { CaseFile, Patient } from './case'
import { everything, matter, sentencesIn, type Memory } from './recall'
import { TELLS } from './sides'
import { isSymptom } from './symptoms'
import type { Topic } from './topics'

/** Parts of the body as people call them, each with the words by which a case or a finding may speak of it. */
const PARTS: ReadonlyArray<readonly [part: RegExp, also: RegExp]> = [
  [/指甲盖?|甲床/, /甲(?!状)/],
  [/嘴唇|嘴角|口唇/, /唇|嘴角/],
  [/牙龈|牙床|牙肉/, /牙龈|牙床/],
  [/牙齿?|大牙|门牙/, /牙/],
  [/舌头|舌根|舌尖/, /舌/],
  [/口腔|嘴里|嘴巴?/, /嘴|口腔/],
  [/腮帮子|腮|下巴|颌/, /腮|下巴|颌/],
  [/眼皮|眼睑|眼眶|眼袋|眼角|眼白|眼睛?/, /眼/],
  [/眉毛|眉心|眉骨/, /眉/],
  [/鼻子|鼻梁|鼻孔|鼻翼/, /鼻/],
  [/耳朵|耳垂|耳后|耳根/, /耳/],
  [/头皮|头顶|后脑勺|太阳穴|额头|脑门/, /头[皮顶]|后脑|太阳穴|额/],
  [/脸上?|面部|脸蛋|颧骨/, /脸|面/],
  [/脖子|喉结|颈/, /脖|颈/],
  [/乳房|乳头|奶头|胸部/, /乳/],
  [/胳肢窝|腋窝|腋下/, /腋|胳肢窝/],
  [/锁骨|肩胛骨?|肩膀|肩/, /肩|锁骨/],
  [/手腕/, /手腕|腕/],
  [/手心|手掌|手背|虎口|手指头?|指头|指关节/, /手(?!脚)|指/],
  [/胳膊肘?|手肘/, /胳膊|肘/],
  [/肋骨|肋/, /肋/],
  [/尾巴骨|尾骨|胯骨?|髋/, /尾骨|胯|髋/],
  [/屁股|小?屁屁|肛门/, /屁股|肛/],
  [/大腿根|腹股沟|睾丸|蛋蛋|阴囊|龟头|包皮|阴茎|下身|外阴|私处/, /大腿根|腹股沟|阴|睾|下身|下面/],
  [/膝盖|腿窝|小腿肚?|大腿/, /膝|腿/],
  [/脚踝|脚脖子|脚后跟|脚背|脚底板?|脚心|脚趾头?|脚丫子?/, /脚|趾|踝/],
  [/手脚|四肢/, /手|脚|四肢/],
  [/肚脐眼?/, /肚脐/],
  [/头发/, /头发/],
  [/关节/, /关节/],
  [/淋巴结?/, /淋巴/],
  [/皮肤|身上/, /皮肤|身上|全身|浑身/],
  [/(?<!手)脚/, /脚|踝|腿/],
  [/(?<![对下上动出入])手(?![术脚机表续])/, /手/],
  [/腿/, /腿|脚/],
]
/** What can be the matter with them, and how findings write it. */
const SIGNS: ReadonlyArray<readonly [sign: RegExp, also: RegExp]> = [
  [/疼|痛/, /疼|痛|酸/],
  [/痒/, /痒/],
  [/麻|木/, /麻|木/],
  [/肿|胀|鼓|粗/, /肿|胀|鼓|膨隆/],
  [/酸/, /酸|疼/],
  [/紫|乌青?|青/, /紫|绀|瘀/],
  [/红/, /红|充血/],
  [/黄/, /黄/],
  [/(?<!眼)白/, /白/],
  [/黑/, /黑|色素/],
  [/干(?!什么|嘛|活)|裂|脱皮|掉皮|起皮/, /干|裂|脱皮|起皮/],
  [/破|烂|溃疡|口子|疮/, /破|烂|溃疡|糜烂/],
  [/疹|斑|疙瘩|泡|红点|痘/, /疹|斑|疙瘩|泡|结节|瘀点/],
  [/掉|脱/, /掉|脱/],
  [/松|脆|薄|厚/, /松|脆|薄|厚/],
  [/抖|颤/, /抖|颤/],
  [/抽/, /抽/],
  [/僵|硬/, /僵|硬|强直/],
  [/凉|冷|冰/, /凉|冷/],
  [/烫|发热|热/, /烫|热/],
  [/歪|斜/, /歪|斜/],
  [/凸|变形|弯/, /凸|突出|变形|畸形/],
  [/包块|硬块|肿块|鼓包|包(?!皮)/, /包|块|肿大/],
  [/出血|流血/, /血/],
  [/没劲|有劲|无力|力气|使不上/, /劲|力/],
]
const found = (table: typeof PARTS, text: string) => {
  for (const [words, also] of table) {
    const said = words.exec(text)
    if (said) return { text: said[0], at: said.index, also }
  }
  return null
}

const OPEN = /什么|啥|哪|怎么|咋|为何|多少|多[久长大高深重]|几|谁|还是|描述|说说/
const TAIL = /(了?(没有|没|吗|么|嘛|不|呢|啊|呀|吧|啦|的)+)$/
const LEAD =
  /^(请问|那|那么|您|你|平时|平常|现在|最近|这几天|这两天|这阵子|还|再|又|也|就|一般|经常|老是?|总是?|会|觉得|感觉|感到|发现|发觉|注意到|有没有(觉得|感觉|感到|发现|注意到?)|有没有注意|以前|之前|小时候|宝宝|孩子|大爷|大妈|阿姨|师傅)+(?=.{2})/

/** "牙齿松了没有" as somebody denies it: "牙齿没松"; null where the words don't turn so easily. */
export function denied(question: string): string | null {
  const asked = question
    .replace(/[。！？，!?,\s]+/g, '')
    .replace(LEAD, '')
    .replace(/[您你](的|家)?/g, '')
  if (OPEN.test(asked)) return null
  const text = asked.replace(TAIL, '')
  const turned = [
    () => text.replace(/([^有是会])([不没])\1/, '$2$1'),
    () => text.replace(/有没有?(?=(长|起|变|掉|脱|流|出|破|裂|抽|抖|肿|发|碰|磕|觉得|感到|咬))/, '没'),
    () => text.replace(/(是不是|会不会)(?=有)/, '没').replace(/有没有/, '没有'),
    () => text.replace(/(是不是|会不会)(老是?|经常|总是?|特别|有点)?/, '不').replace(/不发/, '没发'),
    () => text.replace(/(.)([不没])(?=\1)\1/, '$2$1'),
    () => text.replace(/((?:检查|发现|接触|受伤|.)过)(?!敏)/, '没$1'),
    () =>
      text.replace(
        /(?:有点|特别|老|总|经常|容易|会)?((?:[长起变掉脱流破裂抽抖松肿歪]|发(?=.)|出(?=[血汗])).*)$/,
        '没$1',
      ),
    () =>
      text.replace(/(?:有点|特别|老|总|经常|容易|会)?([疼痛痒麻胀酸红紫黑黄干凉冰烫僵硬沉].{0,2})$/, '不$1'),
    () => text.replace(/有(?=.)/, '没有'),
  ]
    .map((turn) => turn())
    .find((one) => one !== text)
  if (!turned || turned.length > 11 || /[不没].*[不没]|我|他|她/.test(turned)) return null
  return `${turned}。`
}

const phrases = (text: string) => text.split(/[，。！？；]/)

/** "嘴唇发紫吗", "指甲脆不脆": any small thing about the body that a question names and no topic covers. */
export function bodily(file: CaseFile, patient: Patient, question: string, topic?: Topic) {
  const part = found(PARTS, question)
  const sign = part && found(SIGNS, question.replace(part.text, ''))
  if (!part || !sign || OPEN.test(question.replace(/还是没/, ''))) return null
  // What the case tells of the complaint itself covers the part.
  const known = topic && matter(file, patient, topic)
  const here = known ? sentencesIn(known) : []
  if (here.some((text) => part.also.test(text) || /[全浑]身|身[上子]/.test(text))) return null
  if (here.length && (/身上|皮肤/.test(part.text) || !here.some((text) => found(PARTS, text)))) return null
  const told = everything(file, patient).find((text) =>
    phrases(text).some((one) => part.also.test(one) && sign.also.test(one)),
  )
  if (told)
    return { answer: [told], absent: /[不没]/.test(phrases(told).find((one) => part.also.test(one)) ?? '') }
  // The examination will find it, so nobody may deny it.
  const seen = Object.values(file.findings.physical).some((value) =>
    value.split(/[，。；]/).some((one) => part.also.test(one) && sign.also.test(one) && !/[无未]/.test(one)),
  )
  if (seen) return { answer: [`${part.text}好像是有点${sign.text}，我没太留意。`], absent: false }
  return { answer: [denied(question) ?? '没有，这个倒没有。'], absent: true }
}

const NUMBER = /\d|[一两二三四五六七八九十几半百]/
interface Kind {
  asks: RegExp
  /** The answer that was found stands beside the point and is left out. */
  alone?: boolean
  /** Any of these in an answer has told it. */
  tells: RegExp
  says: ReadonlyArray<readonly [when: RegExp, answer: string]>
}
/** What a question wants to have named, whatever it is about. The first that fits counts. */
const KINDS: readonly Kind[] = [
  {
    asks: /[跟和同]谁|[跟和同](哪些|什么)人/,
    alone: true,
    tells: /一块|一起|自己|老伴|朋友|同事|同学|家里/,
    says: [[/./, '跟几个熟人一块儿。']],
  },
  {
    asks: /谁.{0,4}(发现|看见|看到|注意)/,
    alone: true,
    tells: /发现|看见|看到/,
    says: [[/./, '我自己先觉出来的。']],
  },
  {
    asks: /谁.{0,4}(提醒|照顾|帮|管|伺候)/,
    alone: true,
    tells: /老伴|爱人|家里|孩子|自己|我[爸妈]|儿|女/,
    says: [[/./, '都是我自己来。']],
  },
  {
    asks: /谁|哪(个|位|里的?)(医生|大夫|老师|专家|人)|什么人/,
    alone: true,
    tells: /大夫|医生|医院|自己|我[爸妈哥姐弟妹姨舅姑叔爷奶]|孩子|同事|家里|老伴|爱人|同学|姥姥|奶奶|邻居/,
    says: [
      [/饭|菜/, '家里自己做的。'],
      [/开|配|看|查|诊断|说|让|叫|做|打|教/, '就是医院的大夫，姓什么我没记住。'],
      [/发现|看见|注意/, '是我自己先觉出来的。'],
      [/./, '具体是谁，我说不上来了。'],
    ],
  },
  {
    asks: /在?哪(里|儿|边)?(做|查|看|测|开|打|治|住|拍|检查|买|配)|哪家|哪个(医院|药店|诊所)|什么医院/,
    tells: /医院|诊所|社区|药店|卫生|单位|体检|急诊|门诊|网上|家里|自己/,
    says: [
      [/买|药/, '在家旁边的药店买的。'],
      [/./, '就在家附近的医院。'],
    ],
  },
  {
    asks: /几(个)?(公分|厘米|毫米)|(石头|结石|瘤子?|疙瘩|包|结节|囊肿|息肉|伤口|口子).{0,4}多大|^多大的?$/,
    tells: /公分|厘米|毫米|大小|拳头|鸡蛋|豆|枣|硬币|指甲/,
    says: [[/./, '多大我没记住。']],
  },
  {
    asks: /多久|多长时间|多少(年|天|个月|时间)|几(年|个月|个?星期|个?礼拜|个?小时|个?钟头)/,
    tells: new RegExp(`${NUMBER.source}|${TELLS.onset?.source}|天天|一直|刚|马上|很快|一会儿`),
    says: [
      [/年/, '好些年了，具体几年没算过。'],
      [/管|退|好|缓/, '多长时间我没掐着看。'],
      [/./, '具体多长时间，我记不准了。'],
    ],
  },
  {
    asks: /几(次|回|趟|片|粒|颗|口|喷|包|根|瓶|杯|碗|顿|斤|两|度)|多少(?!年|天)/,
    tells: new RegExp(`${NUMBER.source}|天天|每|没查|没量|不多|很多|少|多`),
    says: [
      [/次|回|趟|口|个/, '具体多少我没数过。'],
      [/./, '具体多少我没记住。'],
    ],
  },
  {
    asks: /换过|换了/,
    tells: /换/,
    says: [[/./, '没换过，还是原来的。']],
  },
]
/** "查过眼底吗": which examination it was doesn't matter, nobody made it. */
const EXAMINED = /(查|做|拍|照|测|化验|检查)过/
const kindOf = (question: string) => KINDS.find(({ asks }) => asks.test(question))

/** Who, where, how big, how long: what an answer leaves open although it was asked for. Null where nothing is missing. */
export function missing(
  file: CaseFile,
  patient: Patient,
  topic: Topic,
  question: string,
  { answer, vague }: Pick<Memory, 'answer' | 'vague'>,
): readonly string[] {
  const kind =
    PEOPLE.has(topic) && !(topic === 'contact' && /[跟和同]谁/.test(question)) ? undefined : kindOf(question)
  // "一天打几个": of the numbers in the case the one that counts the same.
  const measure = /(?:几|多少)(个|次|回|趟|片|粒|口|喷|包|根|瓶|杯|碗|顿|斤|两|度)/.exec(question)?.[1]
  const tells = measure ? new RegExp(`${NUMBER.source}[多来]?${measure}`) : kind?.tells
  if (!kind || kind.tells.test(answer.join(''))) return answer
  const known = matter(file, patient, topic)
  const told = [
    ...(known ? sentencesIn(known) : []),
    ...(topic === file.main ? [file.chief].flat() : []),
  ].find((text) => tells?.test(text))
  if (told) return [told]
  const open = kind.says.find(([when]) => when.test(question))?.[1]
  return open ? [open, ...(kind.alone || vague ? [] : answer)] : answer
}
/** Their answers name people and numbers of their own. */
const PEOPLE: ReadonlySet<Topic> = new Set<Topic>([
  'family',
  'contact',
  'phone',
  'relations',
  'support',
  'known',
])

/** Asked of the mind, so that "没留意" would deny it. */
const INWARD = /觉得|想|念头|感觉|心里|活着|害怕|担心|难过|情绪|撑/
/** Where any question may be about the mind. */
const MINDS = /精神|心理/
/** The words of a question without what makes it one. */
const named = (question: string) =>
  question
    .replace(/[。！？，!?,\s]+/g, '')
    .replace(/有没有|是不是|会不会|能不能|要不要|可不可以|有过?(?=那种)|那种|这种/g, '')
    .replace(LEAD, '')
    .replace(/[您你](的|家)?/g, '')
    .replace(TAIL, '')

/** A question of which only its kind is clear. Never denies: the trainee would learn a false history. */
export function unsure(question: string, topic: Topic): string | null {
  if (EXAMINED.test(question) && !OPEN.test(question)) return denied(question) ?? '没查过这个。'
  const kind = kindOf(question)
  if (kind) return kind.says.find(([when]) => when.test(question))?.[1] ?? null
  if (/再(去)?(查|看|做)|复查|复诊/.test(question)) return '后来没再去查过。'
  if (/为什么|为啥|怎么会/.test(question)) return '为什么会这样，我也说不上来。'
  if (INWARD.test(question)) return null
  if (/还是/.test(question)) return '这个我平时没在意，说不准。'
  if (/怎么|咋|什么|啥|哪/.test(question))
    return isSymptom(topic) ? '这个我说不太上来。' : '具体的我记不清了。'
  return null
}

/** An everyday matter that the case knows nothing of, when the line asked for nothing else. */
export function shrug(file: CaseFile, question: string) {
  if (MINDS.test(file.department) || INWARD.test(question) || named(question).length < 3) return null
  return question.replace(TAIL, '').endsWith('多') ? '也不算多，跟一般人差不多。' : '这个我平时没怎么在意。'
}

/** How the wound of an old operation healed. */
export function scar(file: CaseFile, patient: Patient) {
  const known = matter(file, patient, 'surgery')
  return (known && sentencesIn(known).find((text) => /化脓|愈合|裂开/.test(text))) ?? '伤口长得挺好的。'
}

/** Asks back with the doctor's own words. */
export function askedBack(question: string, times: number) {
  const words = named(question)
  if (words.length < 2 || words.length > 9 || OPEN.test(words)) return null
  return times % 2 ? `您说的『${words}』，具体是指什么？` : `${words}？您是指哪方面？`
}
