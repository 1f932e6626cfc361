import { biddingOf } from './orders'

const AMOUNT =
  /(?<![:：\d])(\d+(?:\.\d+)?|半|[一二两三四五六八十百千]+) ?(毫克|毫升|微克|单位|支|升|克|瓶|袋|mg|ml|ug|μg|u|g)(?![a-z/每])/i
const DRUG =
  /去甲(肾(上腺素)?)?|肾上腺素|副肾|多巴酚?丁?胺|地塞米松|地米|甲强龙|甲(基)?泼尼龙|氢化可的松|激素|苯海拉明|异丙嗪|非那根|氯苯那敏|扑尔敏|抗过敏药|胺碘酮|可达龙|利多卡因|阿托品|葡萄糖酸钙|高糖|(50%)?葡萄糖|碳酸氢钠|氨茶碱|沙丁胺醇|布地奈德|特布他林|(艾司)?奥美拉唑|泮托拉唑|生长抑素|氨甲环酸|呋塞米|速尿|氯化钾|西地兰|头孢[一-鿿]{0,3}?(?=\d|，|$)|美罗培南|亚胺培南|哌拉西林(他唑巴坦)?|抗生素|退烧药/
const FLUID = /生理盐水|盐水|平衡液|乳酸林格|林格|晶体液?|羟乙基淀粉|糖水|液体/
const BY: readonly (readonly [RegExp, string])[] = [
  [/雾化|吸入/, '雾化上了'],
  [/泵|维持/, '泵上了'],
  [/肌注|肌肉|皮下|大腿/, '打了'],
  [/静推|静注|推/, '推了'],
  [/滴|挂|静点|输/, '挂上了'],
  [/嚼|口服|吃|含/, '吃下去了'],
  [/头孢|培南|西林|抗生素/, '挂上了'],
]

/** Short orders that name no amount, and how a nurse says that they are done. */
const DONE: readonly (readonly [RegExp, string])[] = [
  [/(停|关|掐|撤).{0,6}(药|液|输|滴)|(药|液).{0,4}(停|关|撤)|停(了|掉|药)/, '药停了'],
  [/换.{0,10}(管|器)|(管|器).{0,8}换/, '管子换了'],
  [/(留|别拔).{0,6}(针|通路|通道)|(针|通路|通道).{0,6}(留|别拔)/, '针留着'],
  [/平(卧|躺)|放平|躺平/, '人放平了'],
  [/(腿|下肢|脚).{0,4}(抬|垫)|(抬|垫).{0,4}(腿|下肢|脚)/, '腿垫高了'],
  [/头.{0,4}偏|侧(卧|过去|躺)/, '头偏过去了'],
  [/监护/, '监护接上了'],
  [/两(条|路|个).{0,3}(静脉|通路|通道)/, '两路静脉都开了'],
  [/(再|又|多|另).{0,8}(通路|通道|静脉|一路)/, '又开了一路静脉'],
  [/^(?!.*(再|又|多|另|两)).*(开|建|打).{0,6}(通路|通道|静脉|留置针)/, '静脉开好了'],
  [/尿管|导尿/, '尿管插上了'],
  [/胃管|胃肠减压/, '胃管接上了'],
  [/血培养/, '血培养抽了'],
  [/血气/, '血气抽了'],
  [/配血|备血|交叉/, '血样送去配了'],
  [/抽血|血常规|急查|生化|凝血|乳酸|化验/, '血抽了，急查送下去了'],
  [/心电图/, '心电图拉着呢'],
  [
    /(药瓶|瓶子|输液(器|管)|管子|剩下的药|药液).{0,8}(留|封|别扔|保)|(留|封|保留|别扔).{0,6}(瓶|输液器|管子|药)/,
    '瓶子和管子封好留着',
  ],
  [/过敏.{0,8}(写|标|记)|(写|标|记).{0,10}过敏/, '过敏标上了'],
  [/(报|告诉).{0,4}时间|时间.{0,6}(报|告诉)/, '刚做完，时间写在单子上了'],
  [/(记|写).{0,6}(时间|几点|下来)|时间.{0,4}记/, '时间记着'],
  [/插管.{0,8}(备|准备|拿|推)|(备|准备|拿|推).{0,10}插管/, '插管的东西在床头'],
  [/(告诉|通知|跟).{0,4}家属|家属.{0,6}(说一声|通知|解释)/, '家属那边有人去说了'],
  [/保暖|盖/, '被子盖上了'],
]
const WHO = /麻醉科?|二线|上级|主任|ICU|重症|急诊科?|耳鼻喉科?|外科|内镜室?|介入|导管室|手术室|血库/gi

const OXYGEN = /(吸|给|上|接).{0,3}氧|氧气|面罩|鼻导管/
const EVERY = /(\d+|[一二两三五十]+) ?分钟.{0,6}(量|测|报|复测|一次)/
const STOPS = /^(先|马上|快|赶紧|立刻|立即|把)?.{0,6}(停|关|掐|撤)/

/** "盐水500毫升快滴" → "盐水500毫升快滴着": each order with its amount, in the nurse's words. */
export function reportOn(clause: string): string[] {
  const bidding = biddingOf(clause, 0)
  if (
    !['order', 'prepare'].includes(bidding) &&
    !(bidding === 'hold' && STOPS.test(clause) && /药|液|输|滴|瓶|管|^停/.test(clause))
  )
    return []
  const amount = AMOUNT.exec(clause)?.[0].replace(/\s/g, '') ?? ''
  const drug = DRUG.exec(clause)?.[0]
  const fluid = FLUID.exec(clause)?.[0]
  const reports: string[] = []
  if (drug && bidding === 'prepare') reports.push(`${drug}${amount}抽好了，等您一句话`)
  else if (drug) {
    const by = BY.find(([words]) => words.test(clause))
    reports.push(`${drug}${amount}${by?.[1] ?? '打了'}`)
  } else if (fluid && !/停/.test(clause)) {
    const much = amount || (/\d{3,4}/.exec(clause)?.[0] ?? '')
    reports.push(`${fluid}${much}${/慢|维持/.test(clause) ? '慢慢滴着' : '快滴着'}`)
  }
  if (OXYGEN.test(clause)) reports.push(`氧气${/\d+ ?升/.exec(clause)?.[0] ?? ''}上了`)
  const every = EVERY.exec(clause)?.[1]
  if (every && !drug) reports.push(`${every}分钟量一次，我记着`)
  const called = /叫|喊|通知|联系|电话|请/.test(clause) ? [...new Set(clause.match(WHO) ?? [])] : []
  if (called.length) reports.push(`${called.join('和')}的电话打了`)
  const rest = drug ? DONE.slice(0, 3) : DONE
  for (const [words, done] of rest) if (words.test(clause) && !reports.includes(done)) reports.push(done)
  return reports
}
