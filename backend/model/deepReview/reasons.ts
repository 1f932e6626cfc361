/*
 * Supplies the fixed sentences that tell a trainee why something matters. reasonFor explains a
 * question by its topic, reasonToTell explains a piece of information by the meaning it carries,
 * and reasonToOrder explains an emergency order by words in its text. The first two look up exact
 * keys, while the last tries patterns from top to bottom. All three end in a general sentence, so
 * a missing entry makes the text vaguer but never leaves it empty. No state is kept between calls.
 */
import { isSymptom, SYMPTOMS, type SymptomId } from '../../simulator/symptoms'
import type { Facet, FactId } from '../../simulator/topics'

/** Why a doctor asks for a side of the complaint. */
const SIDES: Partial<Record<Facet, string>> = {
  onset: '起病时间分出急性和慢性，后面的判断都以它为起点',
  pace: '突然起病和慢慢加重，背后的原因很不一样',
  trigger: '诱因常常直接指向病因，也告诉病人以后避开什么',
  site: '部位定下来，要考虑的脏器就少了一大半',
  character: '同一个部位，不同的性质来自不同的病',
  severity: '程度决定处理的快慢，也是以后判断疗效的基线',
  radiation: '往哪里放射，能说明是哪个脏器、哪根神经',
  pattern: '持续还是一阵一阵，能把表现相近的病分开',
  worse: '加重的因素能说明病在哪里',
  relief: '怎样能缓解，常常就是鉴别的线索',
  course: '越来越重、反复还是好转，决定这件事急不急',
  treatment: '用过的药可能有效，也可能掩盖了表现',
  colour: '颜色和性状能提示出血、感染还是梗阻',
  amount: '量的多少说明丢失或进展到了什么程度',
  eating: '和进食的关系能区分消化道里的不同来源',
  moving: '一动就重还是不受影响，能区分脏器和筋骨',
  breathing: '随呼吸变化，要想到胸膜和膈肌附近的病',
  posture: '换个姿势就不一样，是很有用的鉴别点',
  night: '夜里会不会发作，能分出功能性还是器质性',
}

/** Why a doctor asks for another symptom. */
const ACCOMPANYING: Partial<Record<SymptomId, string>> = {
  fever: '发热提示感染或炎症，也决定要不要马上处理',
  chills: '寒战常说明细菌进了血，比单纯发热更急',
  hemoptysis: '痰里带血要想到结核、肿瘤和肺栓塞',
  chestPain: '胸痛要先排除心脏、大血管和肺栓塞这些会要命的原因',
  breathless: '气促说明心肺可能已经受累，是分轻重的依据',
  palpitation: '心慌能提示心律、甲状腺和贫血的问题',
  faint: '晕厥是危险信号，说明脑供血曾经中断过',
  sweat: '出冷汗往往是循环不稳的早期表现',
  nightSweat: '夜里出汗要想到结核和血液病',
  stomachache: '腹痛有没有、在哪里，决定要不要请外科看',
  vomit: '呕吐能提示梗阻和颅内压升高，也关系到要不要补液',
  nausea: '恶心呕吐能把表现相近的病分开',
  bloodVomit: '呕血说明出血在上消化道，而且可能还在出',
  blackStool: '黑便说明消化道在出血，病人自己往往不会提',
  diarrhea: '大便的变化能把肠道和其他来源分开',
  constipation: '排便停了要想到梗阻',
  gas: '还排不排气，是判断梗阻的关键一问',
  jaundice: '发黄说明胆道或肝脏受累',
  dysuria: '排尿的情况能把泌尿系的病分出来',
  bloodUrine: '血尿指向泌尿系统，是重要的鉴别点',
  swelling: '水肿要把心、肝、肾三个来源分开',
  headache: '头痛加上呕吐，要想到颅内的问题',
  dizzy: '头晕能提示贫血、低血压和脑供血不足',
  sight: '视力变化往往要当天处理，晚了不能恢复',
  limbWeak: '肢体无力要想到脑血管病，时间很要紧',
  numb: '麻木能说明哪根神经受了压',
  speech: '说话不清是脑卒中的信号',
  confused: '意识的变化说明病情已经重了',
  seizure: '抽搐是重症的信号，不能漏',
  tired: '精神状态最能说明病情的轻重',
  weight: '体重下降要想到肿瘤、结核和代谢病',
  rash: '皮疹能提示过敏、感染和免疫病',
  throat: '喉头一旦水肿会堵住气道，必须先问',
  bleeding: '有出血倾向，抗栓和手术的方案都要改',
  vaginalBleeding: '阴道出血要和月经、怀孕一起考虑',
}

/** Why a doctor asks for somebody's life and earlier illnesses. */
const BACKGROUND: Partial<Record<FactId, string>> = {
  allergy: '开任何药之前都要知道，漏了可能出大事',
  medication: '正在吃的药可能就是病因，也会和新开的药冲突',
  past: '以前的病会改变这次的判断和用药',
  before: '以前有没有过，能分出初发还是复发',
  surgery: '手术留下的粘连和改变，会影响这次的判断',
  family: '家里有同样的病，患病的可能性就大得多',
  hypertension: '高血压是心脑血管病的底子，也影响用药',
  diabetes: '糖尿病会掩盖症状、加重感染，也影响用药',
  heart: '有心脏病的人，同样的症状要看得更重',
  stones: '有过结石的人，先要想到它又发作了',
  stomach: '以前的胃病能解释这次的表现，也影响止痛药的选择',
  infection: '传染病史既关系到诊断，也关系到防护',
  thyroid: '甲状腺的病常常复发，也有家族倾向',
  injury: '受过伤，要先排除骨折和内出血',
  smoking: '吸烟是心、肺和血管疾病共同的危险因素',
  alcohol: '饮酒会伤肝、伤胰腺，也影响用药',
  diet: '吃喝的习惯可能就是诱因，也是以后要改的地方',
  meal: '末次进食时间关系到麻醉和手术的安全',
  contact: '身边有没有同样的人，能提示传染病',
  travel: '去过哪里，能提示当地流行的病',
  pets: '接触过动物，要想到过敏和人畜共患病',
  job: '职业里的接触和劳累可能就是病因',
  menses: '月经能提示怀孕和妇科急症，也影响检查和用药',
  pregnancy: '怀孕会改变诊断、检查和用药，育龄女性一定要问',
  births: '生育史能解释盆底和内分泌的变化',
  urine: '尿量是循环和肾脏好不好的直接证据',
  stool: '大便的变化能提示出血、梗阻和黄疸',
  appetite: '吃不吃得下，说明病情影响了全身多少',
  sleep: '睡眠能看出病情的影响，也能提示情绪问题',
  mood: '情绪不好的人常常先说身体不舒服',
  interest: '兴趣减退是判断抑郁的核心一问',
  selfHarm: '关系到安全，必须当面问清楚，问了不会诱发',
  tests: '做过的检查能省时间，也能看出变化',
  vaccine: '打过哪些疫苗，能排除一部分传染病',
  exercise: '平时的活动量能看出心肺的底子',
}

/** What a question is good for, by the first topic that its point counts. */
export function reasonFor([topic = '']: readonly string[]) {
  // Only the first topic decides, so the order of a point's topics matters. "fever.onset" splits
  // into "fever" and "onset", "travel" has no side, and an empty list becomes an empty name that
  // still runs through to a general sentence.
  const [name = '', side] = topic.split('.')
  // The side wins over the name: "fever.onset" gets the sentence about onset, plain "fever" the
  // one about fever. A side without an entry falls back to the name, first as a symptom and then
  // as background.
  const known =
    (side && SIDES[side as Facet]) || ACCOMPANYING[name as SymptomId] || BACKGROUND[name as FactId]
  // The tables are partial, so nothing may have been found up to here.
  if (known) return known
  // isSymptom has to come first, as SYMPTOMS is read by that name without a further check. A
  // symptom with no sentence of its own still gets its name into the text; other topics get the
  // general one.
  return isSymptom(name) ? `${SYMPTOMS[name].name}的情况能把表现相近的病分开` : '它会影响诊断，也会影响用药'
}

/** Why the other side needs to hear something, by what it listens for. */
const NEEDED: Record<string, string> = {
  story: '没有病程，后面的体征和检查就没有着落',
  signs: '阳性体征是诊断的第一手依据',
  tests: '有了结果，别人才能判断你的结论站不站得住',
  diagnosis: '不说诊断，接手的人不知道该防什么',
  against: '说得出为什么不是别的病，诊断才可靠',
  treatment: '不知道已经用了什么，就可能重复或者冲突',
  ahead: '提前说清要盯什么，出了变化才来得及',
  vitals: '接手的人要靠它判断病情有没有变',
  todo: '没交代的结果最容易没人看',
  talked: '不知道家属了解多少，下一个人很难开口',
  purpose: '对方不清楚你要解决什么，就给不出有用的意见',
  plain: '听不懂是什么病，后面的每一句都听不进去',
  why: '不明白不做会怎样，就下不了决心',
  how: '知道要做什么、疼不疼，心里才有底',
  risk: '风险要在签字之前讲，这是对方的权利',
  instead: '没有别的选择可比，就谈不上同意',
  recovery: '这是家里人最关心的事，不说他会一直惦记',
  sign: '没有确认听懂就签字，等于没有谈',
  drug: '药名说不清，回家就容易停药或者吃重',
  living: '生活习惯不改，病很容易再来',
  alarm: '不知道什么情况要回来，就会在家里拖',
  visit: '没有复诊时间，后面的调整就断了',
  '?repeat': '请对方说一遍，才知道他听懂了多少',
  'op.diagnosis': '术前术后诊断是否一致，是手术记录的依据',
  'op.name': '手术名称要和实际做的一致',
  'op.anaesthesia': '麻醉和体位关系到术后的观察',
  'op.seen': '术中所见决定后面的诊断和治疗',
  'op.steps': '以后再处理的人要靠这些步骤',
  'op.blood': '出血量决定术后要不要输血和复查',
  'op.count': '清点没有记录，安全就没有保证',
}
/**
 * The first meaning that has an entry wins and unknown ones are skipped. Keys are taken whole,
 * unlike in reasonFor: "op.blood" is not split at the dot, and "?repeat" needs its question mark.
 * An empty list gets the general sentence.
 */
export const reasonToTell = (meanings: readonly string[]) =>
  meanings.map((meaning) => NEEDED[meaning]).find(Boolean) ?? '这是对方一定会问到的，先说就不用等他追问'

/**
 * The first matching row wins, so the order is part of the meaning: "静脉注射肾上腺素" is explained as
 * adrenaline only because that row stands above the one with 静脉. Put a narrow pattern above a
 * broader one. The patterns carry no g flag, which would make test remember its position from one
 * call to the next.
 */
const ORDERS: ReadonlyArray<readonly [RegExp, string]> = [
  [/按压/, '每停几秒，脑和心脏就多缺一会儿血'],
  [/除颤/, '能电击的心律，越早除颤越可能救回来'],
  [/气道|吸氧/, '氧供不上，别的处置都来不及起作用'],
  [/停药|停胰岛素/, '病因还在进入身体，不停就压不住'],
  [/肾上腺素/, '它是首选药，晚一分钟就多一分危险'],
  [/激素/, '起效慢，要早给，防止再次发作'],
  [/补液|静脉/, '没有通路和容量，药物送不进去，血压也上不来'],
  [/高糖/, '低血糖拖久了，脑损伤不能恢复'],
  [/输血|配血/, '血要时间准备，等血压掉了再配就晚了'],
  [/血培养|抽血/, '用抗生素之前留标本，后面才知道该用什么药'],
  [/抗生素/, '感染性休克每晚一小时用药，死亡率都会上升'],
  [/抗心律失常/, '不稳住心律，随时可能再次停跳'],
  [/抑酸/, '降低胃酸，出血才容易止住'],
  [/复测/, '一次纠正不等于稳住了，还可能再掉下去'],
  [/手术|胃镜|引流|导管/, '药物只能争取时间，病因要靠它去除'],
  [/支援|上级|二线/, '一个人顾不过来，早叫人早有帮手'],
]
/**
 * "复测血糖" passes the rows above and stops at 复测, so the reason is that one correction does not mean
 * stable. An order that matches no row gets the general sentence.
 */
export const reasonToOrder = (order: string) =>
  ORDERS.find(([words]) => words.test(order))?.[1] ?? '少了它，抢救就不完整'
