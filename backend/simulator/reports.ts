/*
 * Turns one clause of the doctor's into the nurse's words: reportOn gives what she has just done,
 * promiseOn what she will remember for later or leave alone. Both ask biddingOf how the clause is
 * meant and then go through tables of patterns, so much of the behaviour sits in the expressions
 * and in the order of their rows. promiseOn hands whatever stands before a time to reportOn. The
 * sentences are more than text: isSame and rescue.ts take them apart again, so a change of wording
 * has to be followed there.
 */
import { biddingOf } from './orders'

/**
 * A number after a colon doesn't count, nor does a unit that goes on with a letter, "/" or "每".
 * There is no g flag, so replace and exec work on the first amount alone.
 */
const AMOUNT =
  /(?<![:：\d])(\d+(?:\.\d+)?|半|[零一二两三四五六八十百千]+(?:点[一二三四五六七八九]+)?) ?(毫克|毫升|微克|单位|支|升|克|瓶|袋|mg|ml|ug|μg|u|g)(?![a-z/每])/i
/**
 * "去甲肾上腺素" is matched whole, so no "肾上腺素" is found inside it, and "糖" is passed over in "血糖" and
 * "降糖". Because of the g flag, keep to match, search and matchAll: test or exec would carry
 * lastIndex over from one clause to the next.
 */
const DRUG =
  /去甲(肾(上腺素)?)?|肾上腺素|副肾|多巴酚?丁?胺|地塞米松|地米|甲强龙|甲(基)?泼尼龙|氢化可的松|激素|苯海拉明|异丙嗪|非那根|氯苯那敏|扑尔敏|西替利嗪|氢可|H1受体拮抗剂|氯雷他定|抗过敏药|抗组胺药|胺碘酮|可达龙|利多卡因|阿托品|葡萄糖酸钙|高糖|(\d+%)?(葡萄糖|GS|(?<![血降])糖(?!水))|碳酸氢钠|氨茶碱|沙丁胺醇|布地奈德|万托林|爱全乐|异丙托溴铵|氨溴索|多索茶碱|特布他林|(艾司)?奥美拉唑|泮托拉唑|生长抑素|氨甲环酸|雷尼替丁|法莫替丁|呋塞米|速尿|氯化钾|西地兰|头孢[一-鿿]{0,8}?(?=\d|，|$)|甲硝唑|左氧氟沙星|莫西沙星|美罗培南|亚胺培南|泰能|舒普深|左氧|万古霉素|哌拉西林(他唑巴坦)?|抗生素|退烧药/g
/** Whatever is named before its amount and given in some way. */
const OTHER =
  /^(?:再|先|马上|赶紧|然后|接着|那|就|给他?|来|上|用|静推|肌注|静滴|推)*((?!接着|然后|马上|赶紧)[一-鿿]{2,9}?)(?<!水|液|格|糖|氧|氧气)[\d.零一二两三四五六八十半]+ ?(?:毫克|克|单位|支|mg|g|u)(?=.*(?:推|注|滴|挂|口服|泵|入壶|im|iv))/i
const FLUID =
  /生理盐水|盐水|平衡[液盐]|乳酸林格|林格|晶体液?|羟乙基淀粉|胶体液?|(?<!喝.{0,3})糖水|补液(?=.{0,4}\d)|液体/g
/** The first drug that is named. */
export const drugIn = (text: string) => text.match(DRUG)?.[0] ?? ''
/** The same, or the first fluid. */
export const thingIn = (text: string) => drugIn(text) || (text.match(FLUID)?.[0] ?? '')
/** Whether a clause brings something to give of its own. */
export const gives = (clause: string) => clause.search(DRUG) >= 0 || clause.search(FLUID) >= 0
const VAGUE = /^(抗生素|激素|抗过敏药|抗组胺药|液体|补液)$/
/** "每公斤0.01毫克" and "0.01mg/kg" are no doses of 0.01 mg. */
const PER_KILO =
  /[每/] ?(?:公斤|千克|kg) ?([\d.]+ ?(?:毫克|毫升|微克|单位|mg|ml|ug))(?![/每])|([\d.]+ ?(?:毫克|毫升|微克|单位|mg|ml|ug)) ?[每/] ?(?:公斤|千克|kg)(?![/每])/i
/** Nobody writes the millilitres of a bottle. */
const BOTTLE = /(?<![\d.])\d{3,4}(?![\d.])/

/** Each drug or fluid with its own amount; "抗生素换成美罗培南" names one. */
function named(clause: string, names: RegExp) {
  // A drug prefers a weight to a count or a volume and otherwise takes the last amount; a fluid
  // takes the first. Only a fluid may fall back on a bare number, so "盐水500快滴" gives "500". A dose
  // per kilo is kept with its "每公斤" for rescue.ts to multiply, and nothing found gives an empty
  // string.
  const amountIn = (text: string) => {
    // "每公斤0.01毫克，就是0.15毫克": what is given is 0.15 mg.
    const perKilo = PER_KILO.exec(text)
    const rest = perKilo ? text.replace(perKilo[0], '') : text
    const amounts = rest.match(new RegExp(AMOUNT, 'gi')) ?? []
    // "抽一支，0.5毫克肌注", "一支，半支肌注"
    const exact = names === DRUG ? amounts.find((one) => !/支|瓶|毫升|ml/i.test(one)) : undefined
    const amount = exact ?? (names === DRUG ? amounts.at(-1) : amounts[0])
    const told =
      amount ??
      (names === FLUID ? BOTTLE.exec(rest)?.[0] : undefined) ??
      (perKilo ? `每公斤${perKilo[1] ?? perKilo[2]}` : '')
    return told.replace(/\s/g, '')
  }
  const all = [...clause.matchAll(names)]
  // A group name such as "抗生素" gives way to an exact one, unless "和", "跟" or "、" follows it and
  // makes it an item of its own. If there are only group names, they are all kept.
  const exact = all.filter(
    ({ 0: name, index }) => !VAGUE.test(name) || /^[和跟、]/.test(clause.slice(index + name.length)),
  )
  const found = exact.length ? exact : all
  // A single name may have its amount before or after it, so the whole clause is searched. With
  // several, each looks only as far as the next name, or the second dose could be credited to the
  // first drug.
  if (found.length < 2) return found.map(([name]) => name + amountIn(clause)).join('')
  return found
    .map(({ 0: name, index }, at) => name + amountIn(clause.slice(index + name.length, found[at + 1]?.index)))
    .join('和')
}
/**
 * The first row that fits wins. "推.*泵" therefore stands before "泵" and "推", and the last two rows,
 * which go by the drug's name, only serve when no way of giving it was said.
 */
const BY: readonly (readonly [RegExp, string])[] = [
  [/雾化|吸入/, '雾化上了'],
  [/推.*泵/, '推了，泵也接上了'],
  [/泵/, '泵上了'],
  [/肌注|肌肉|皮下|大腿|im/i, '打了'],
  [/静推|静注|推|入壶|iv(?!gtt)/i, '推了'],
  [/滴|挂|静点|输|维持|接上/, '挂上了'],
  [/嚼|口服|吃|含/, '吃下去了'],
  [/头孢|培南|西林|沙星|甲硝唑|泰能|舒普深|左氧|霉素|抗生素/, '挂上了'],
  [/去甲|多巴|升压/, '泵上了'],
]

/**
 * rescue.ts compares with this very constant to hold back the pressing while there is a pulse.
 */
export const PRESSES = '在按，手没停'
/** Short orders that name no amount, and how a nurse says that they are done. */
const DONE: readonly (readonly [RegExp, string])[] = [
  [
    /(停|关|掐|撤).{0,6}(药|液|输|滴)|(药|液|点滴).{0,4}(停|关|撤)|关.{0,2}(夹|调节器)|夹(住|闭|掉)$|停(了|掉|药)|停$/,
    '药停了',
  ],
  [/接.{0,2}新.{0,3}管|换(?!下).{0,10}((?<!鼻导)管|器)|(?<!鼻导)(管|器).{0,8}换/, '管子换了'],
  [/(留(?!置)|别拔).{0,6}(针|通路|通道|静脉)|(针|通路|通道).{0,6}(留|别拔)/, '针留着'],
  [/平(卧|躺)|放平|躺平/, '人放平了'],
  [/(腿|下肢|脚|床尾).{0,4}(抬|垫|高)|(抬|垫).{0,4}(腿|下肢|脚)/, '腿垫高了'],
  [/头.{0,4}偏|侧(卧|过去|过来|着|躺)/, '头偏过去了'],
  [
    /^(?!.*((?<!腕)带(上|好|着|齐)|(路上|途中).{0,3}带)).*(?<!看|盯|继续|接着|至少)监护(?!室|病房|\d|仪?.{0,3}(带|推))/,
    '监护接上了',
  ],
  [/呼吸机/, '呼吸机推来了'],
  [/气切包|气管切开/, '气切包在床头'],
  [/两(条|路|个).{0,3}(静脉|通路|通道)|两路(一起|都)/, '两路静脉都开了'],
  [/(再|又|多|另).{0,8}(通路|通道|静脉|一路)/, '又开了一路静脉'],
  [/^(?!.*(再|又|多|另|两)).*(开|建|打).{0,6}(通路|通道|静脉|留置针)/, '静脉开好了'],
  [/尿管|导尿/, '尿管插上了'],
  [/胃管|胃肠减压/, '胃管接上了'],
  [/血培养/, '血培养抽了'],
  [/^(?!.*(肌钙|电解质|血常规|凝血|生化|血酮|肝肾|乳酸)).*血气/, '血气抽了'],
  [/配血|备血|交叉/, '血样送去配了'],
  [/^(?!.*(配血|备血|交叉)).*(备|要|拿|申请).{0,4}(红细胞|悬浮红|血浆|两个红)/, '跟血库要了'],
  [
    /^(?!.*(配血|备血|交叉)).*(抽血|血常规|急查|生化|凝血|乳酸(?!林格|钠)|化验|肌钙|电解质|血酮)/,
    '血抽了，急查送下去了',
  ],
  [/心电图/, '心电图拉着呢'],
  [/(接着|继续|马上|赶紧).{0,2}按(?!住|时|铃|着不)|按压/, PRESSES],
  [
    /(药瓶|瓶子?|输液(器|管)|管子|剩下的药|药液|药品|液体).{0,8}(留|封|别扔|保)|(留|封|保留|别扔).{0,6}(瓶|输液器|管子|药)|^封(好|存)/,
    '瓶子和管子都封好留着了',
  ],
  [/过敏.{0,8}(写|标|记)|(写|标|记).{0,10}过敏/, '过敏标上了'],
  [/(?<!登)(记|写).{0,6}(时间|几点|下来)|时间.{0,4}记/, '时间记着'],
  [/插管.{0,8}(备|准备|拿|推)|(备|准备|拿|推).{0,10}插管/, '插管的东西在床头'],
  [
    /^(?!我|.{0,4}我).*(告诉|通知|跟|叫|让|请).{0,4}家属|家属.{0,6}(说一声|通知|解释|安抚|交代|说明)/,
    '家属那边有人去说了',
  ],
  [/保暖|盖/, '被子盖上了'],
  [/禁食|禁水|禁饮/, '吃的喝的都停了'],
  [/平车|推床(?!旁|边)/, '平车推来了'],
  [/(推|拿|叫|来).{0,5}(超声|B超)/i, '超声机推来了'],
  [/除颤仪?.{0,4}(推|拿|备)|(推|拿).{0,4}除颤/, '除颤仪在床边'],
  [/冲管/, '管子冲了'],
  [/充.{0,2}电(?!.*放)|充到/, '充好了，大家离床，您说放就放'],
  [/出入量.{0,3}记|记.{0,3}出入量/, '出入量记着'],
  [/端坐|半卧|床头.{0,4}(摇|抬|高)|(摇|抬)高?.{0,2}床头/, '床头摇起来了'],
  [/床栏|护栏/, '床栏拉起来了'],
  [/上报|不良反应.{0,4}(报|填)/, '上报的表我来填'],
  [/^(赶紧|马上|快|立即)?(气管)?插管$/, '喉镜和管子递给您了'],
  [/吸.{0,2}痰/, '痰吸干净了'],
  [/抢救车/, '抢救车在床边'],
  [/^(?!.*(小时内|补签|医嘱)).*(签字|签名|同意书)/, '笔和同意书拿过去了'],
  [/备皮/, '皮备好了'],
  [/[送转去](到|往)?.{0,3}([PE]?ICU|CCU|监护室|重症)/i, '跟监护室说好了，监护和氧气都带着'],
  [/^先?(都)?(配|备|抽|准备)(好|着)(放着|备着)?$/, '先备好了'],
]
/**
 * The rank is tried together with the department first, so "妇产科主任" is one person to call and not a
 * department and a "主任".
 */
const WHO =
  /(?:妇产?|儿|骨|眼|[普胸骨]?外|[一-鿿]内)科?(?:主任|二线)|PICU|EICU|麻醉科?|二线|上级|主任|ICU|重症|急诊科|耳鼻喉科?|眼科|口腔科|骨科|血液科?|皮肤科|肾内科?|神经外科|肝胆外科|[普胸]?外科|普外|妇产?科|儿科|内分泌科?|神经?内科?|泌尿外?科|呼吸科|心内科?|消化科?|内镜室?|介入|导管室|手术室|血库/gi

/** Who is named of those who can be called. */
export const calledIn = (clause: string) => [...new Set(clause.match(WHO) ?? [])]

const OXYGEN = /氧流量|(调|开|加)到? ?\d+ ?(升|L)|(吸|给|上|接).{0,3}氧|氧气|面罩|鼻导管/
const SPAN = '(?:\\d+|[一二两三四五六十半]+)? ?个?(?:分钟|小时|钟头)'
/**
 * An interval right after an amount, as in "5ml每小时", is a rate and no appointment. The position of
 * the match matters as well: promiseOn cuts the clause there.
 */
const TIMED = new RegExp(
  `(?<!\\d ?(?:ml|mg|ug|毫升|毫克|微克|单位|升|L) ?|公斤|kg)[每隔]${SPAN}(?!.{0,2}(?:泵|滴|公斤|\\d+ ?[升L]))|${SPAN}(?:以后|之后|后|到了(?=.)|.{0,4}一(?:次|回|遍)|(?:再|复)(?:测|查|量))|一刻钟|(?:滴|输|推|补)完(?:再|后|就)`,
)
const WATCH = /^((推|打|滴|输)完|继续|同时|注意|密切|接着|随时|多|你|帮我)*(观察|盯|看着|留意|监测|注意)/
const CALLS =
  /(低于|高于|超过|少于|多于|大于|小于|不到|以下|以上|变化|不对|不好|有事|有情况|不舒服|掉|再|又|一(旦|有)|随时|结果|出来|到了|来了).*(叫|喊|告诉|通知|报告?|电话给|给|打)(我|一声|医生)/
const THEN =
  /^继续(?!按|滴|补|输|吸|推|泵|给)|保持|稳后|好转后|^路上(?!.{0,4}带)|^(输|滴|补|推|打|做)完.{0,3}(复|再|就|查|测)|继续.{1,4}着|今晚|今天晚上|夜里|夜班|明早|明天|的时候|过程中|之前(再|先|要)|^(输|用|打|推|转|插|手)[一-鿿]{0,3}前|^有.{2,}(马上|立刻|就|及时)|(超过|低于|高于|不到|大于|小于).{0,6}(给|上|用|加|改|停|打)|^没(有)?(脉搏|心跳|呼吸|反应).{0,4}(就|马上|立刻)|.{3,}(?<!现在|马上|立刻|那)就(把|给|改|停|换|上|用|再|推|打|降|减|接|叫|喊)|(到|完|好|醒|醒透|稳|(?<!回)来)了?(就|再|先|马上|立即|立刻|以后|之后|可以|才)/

/**
 * The lookarounds keep out what only looks like a ban: "别慌" calms, "要不要" asks, "拿不准" doubts.
 */
const LEFT =
  /别(?!慌|急|怕|紧张|的|扔|呛)|针.{0,3}别扔|(?<!要)不要|(?<!能)不能|不许|(?<!拿)不准|(?<!用)不用|先不|先等|等等|先缓|缓缓|暂缓|禁止|^不.{1,3}了$/

/** "麻烦你低于90叫我" → "低于90叫您" */
export const saidBack = (clause: string) =>
  clause
    .replace(/^(那|然后|护士|你|麻烦|请|如果|要是)+/, '')
    .replace(/[吧啊哦]$/, '')
    .replace(/请(?=[一-鿿]{2})/g, '')
    .replace(/[我你]/g, (who) => (who === '我' ? '您' : '我'))

/** Says back what is for later and what is to be left alone. */
export function promiseOn(clause: string): string[] {
  const bidding = biddingOf(clause, 0)
  const watched = WATCH.test(clause) || CALLS.test(clause)
  if ((bidding === 'ask' && !watched) || /[?？]$/.test(clause)) return []
  // -1 means that no time is named and 0 that the clause opens with it; in both cases nothing
  // stands before it that could be done now.
  const timed = TIMED.exec(clause)?.index ?? -1
  const leaves = LEFT.exec(clause)
  // If a stop comes before the ban, as in "停了别再滴", this isn't something to leave alone: the stop
  // has to be reported as done.
  const left = leaves && clause.length > 2 && !STOPS.test(clause.slice(0, leaves.index))
  if (!watched && !left && timed < 0 && bidding !== 'plan' && !THEN.test(clause)) return []
  // Only the part before the time is carried out. If that yields a report, just the rest is
  // promised; otherwise the whole clause is said back.
  const now = bidding === 'plan' || timed < 1 ? [] : reportOn(clause.slice(0, timed))
  return [...now, `${saidBack(now.length ? clause.slice(timed) : clause)}，我记着。`]
}

/** For the way to another ward. */
const TAKEN = /(?<!腕)带(上|好|着|齐)(?!.{0,2}面罩)|(路上|途中).{0,3}带/
/** What is stopped besides the infusion. */
const STOPPED =
  /^(?:今天|下午|中午|晚上|剩下|的|先|把|他|她|马上)*((?!.*[药液输滴瓶管我]|赶紧|赶快|马上|立刻|立即|全部)(?:(?!停)[一-鿿]){2,8}?|降[压糖]药|止痛药)(?:今天|现在|也|都|全部?)*先?(?:停|暂停)(?:了|掉|用)?$/
const STOPS = /^(先|马上|快|赶紧|立刻|立即|把)?.{0,6}(停|关|掐|撤)/

/** "保留液体和输液器", "盐水冲管" */
const KEPT =
  /(保?留|封存?|别扔).{0,4}(液|水)|(液|水).{0,4}(留着|封|别扔)|冲管|换.{0,6}液体(?!.*\d)|\d ?(mg|毫克|g|克|单位)[^，]{0,3}(加|配|兑)|(盐水|糖水?).{0,4}(稀释|配|里)/
/** "盐水500毫升快滴" → "盐水500毫升快滴着": each order with its amount, in the nurse's words. */
export function reportOn(clause: string): string[] {
  // "药已经停了，别怕"
  if (/已经.*了$/.test(clause)) return []
  const bidding = biddingOf(clause, 0)
  const stopped =
    STOPPED.exec(clause)?.[1] ??
    /^(?:先|马上|赶紧)?停[用掉]?((?!下来|一下|[了它]|.*[药液输滴瓶管])[一-鿿]{2,6})$/.exec(clause)?.[1]
  if (stopped && ['order', 'hold'].includes(bidding)) return [`${stopped}停了`]
  // Past this point come orders and things to prepare, and of the "hold" clauses only those that
  // stop the infusion.
  if (
    !['order', 'prepare'].includes(bidding) &&
    !(bidding === 'hold' && STOPS.test(clause) && /药|液|输|滴|瓶|管|^停|(?<![别不要])停$/.test(clause))
  )
    return []
  if (bidding === 'prepare' && TAKEN.test(clause)) return ['路上要带的都备好了']
  const other = OTHER.exec(clause)?.[1]
  const drug = named(clause, DRUG) || (other && other + (AMOUNT.exec(clause)?.[0] ?? ''))
  const fluid = named(clause, FLUID)
  const reports: string[] = []
  if (drug && /停(掉|了|用)?$|^(停|关|撤)(?!.{0,4}[药液输滴])/.test(clause)) return [`${drug}停了`]
  // rescue.ts reads the drug back out of the words before "抽好了，等", so that a later "打！" knows what
  // is meant.
  if (drug && bidding === 'prepare') reports.push(`${drug}抽好了，等您一句话`)
  else if (drug) {
    // "推完接10%葡萄糖静滴"
    const way = clause.replace(/^(推|打|滴|输)完(了|以后|之后|后|再|就)*/, '')
    // The leading "推完" has been cut off by now. Otherwise "推完接10%葡萄糖静滴" would meet the row for "推"
    // before the one for "滴" and be reported as pushed.
    const by = BY.find(([words]) => words.test(way))
    reports.push(`${drug}${by?.[1] ?? '打了'}`)
  } else if (fluid && !KEPT.test(clause) && (!/停|关|撤|掐/.test(clause) || /[换接]/.test(clause)))
    reports.push(`${fluid}${/慢|维持/.test(clause) ? '慢慢滴着' : /推/.test(clause) ? '推着' : '快滴着'}`)
  if (OXYGEN.test(clause) && !/带[上好着齐去]|瓶/.test(clause))
    reports.push(
      `${/储氧面罩|无创|高流量/.exec(clause)?.[0] ?? '氧气'}${/\d+ ?(升|L)/i.exec(clause)?.[0].replace(/ ?l/i, '升') ?? ''}上了`,
    )
  const called = /叫|喊|通知|联系|电话|请|招呼|会诊|跟.{1,8}说|来(评估|看|插管|帮忙)/.test(clause)
    ? calledIn(clause)
    : []
  // The last "、" becomes "和", so three names read as "A、B和C".
  if (called.length) reports.push(`${called.join('、').replace(/、(?=[^、]+$)/, '和')}的电话打了`)
  // Beside a drug only the first three rows of DONE are tried: infusion stopped, line changed,
  // needle kept. Moving a row into or out of that group changes what can be reported along with a
  // drug.
  const rest = drug ? DONE.slice(0, 3) : DONE
  for (const [words, done] of rest) if (words.test(clause) && !reports.includes(done)) reports.push(done)
  return reports
}

/**
 * Leaves only the thing itself: "50%葡萄糖40毫升推了" loses the amount, then the "50%", then "推了", and
 * "葡萄糖" remains. The percentage is only cut at the very start.
 */
const about = (report: string) =>
  report
    .replace(AMOUNT, '')
    .replace('去甲肾上腺素', '去甲')
    .replace(/^\d+%/, '')
    .replace(/(雾化上|泵上|挂上|打|推|吃下去|上|抽|插上)了$|[快慢]+滴着$/, '')
/** Whether both are about the same thing, whatever its amount. */
export const isSame = (one: string, other: string) =>
  about(one) === about(other) || about(other).startsWith(about(one))
