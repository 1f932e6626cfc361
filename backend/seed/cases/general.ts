/*
 * Supplies a playable case for an illness nobody wrote one for, and adapts a finished case to a
 * user's wishes. generalCase picks a template by words found in the department's name, adds a
 * common course, plan and set of questions, and lets brief build the case. Separately, wishesIn
 * turns free text into wishes, and wished narrows a case's people and adds answers to match. The
 * tables are shared by all calls, so results are built by spreading and never by changing a row.
 */
import type { CaseFile, Gender, Matter, Matters, Persona } from '../../simulator/case'
import { SYMPTOMS, type SymptomId } from '../../simulator/symptoms'
import { brief } from './brief'
import type { Plan } from './plans'

type Told = Parameters<typeof brief>[0]

interface General extends Pick<Told, 'complaint' | 'chief' | 'physical' | 'lab'> {
  /** What such a person answers: file of "sheets". */
  sheet: string
  /** Words in a department's name that lead here. */
  fits: string
  main: SymptomId
  /**
   * The main symptom may have no entry, as in general-mind, where the patient then keeps the say
   * of COURSE. If there is one it must be an object, because generalCase spreads it and a plain
   * string would fall apart into single characters.
   */
  tells: Matters
  who?: Told['who']
  key: string
}

const INFLAMED = { WBC: 12.4, NEUT: 82, CRP: 46 }

/** How an illness shows itself for which no case was written, by department; the last one fits everywhere. */
const GENERAL: readonly General[] = [
  {
    sheet: 'general-child',
    fits: '儿 新生儿',
    who: ['男', 9, 13, '上小学呢。'],
    main: 'fever',
    complaint: '发热 2 天',
    chief: ['发烧，浑身没劲。'],
    tells: { fever: { say: '最高烧到三十八度八。', pattern: '下午和晚上烧得高。' }, appetite: '不想吃饭。' },
    physical: { 体温: '38.6℃', 咽喉部: '咽部充血，扁桃体 I 度肿大' },
    lab: INFLAMED,
    key: '体温 咽喉部 血常规 C反应蛋白',
  },
  {
    sheet: 'general-mind',
    fits: '精神 心理 睡眠',
    main: 'tired',
    complaint: '乏力、睡眠差 1 个月',
    chief: ['老是没劲，睡也睡不好。'],
    tells: {
      sleep: ['躺下一两个钟头睡不着。', '天不亮就醒。'],
      mood: '心里烦，高兴不起来。',
      appetite: '吃得少了。',
    },
    physical: { 精神检查: '接触尚可，情绪低落，焦虑，未引出幻觉妄想' },
    key: '精神检查 甲状腺功能',
  },
  {
    sheet: 'general-brain',
    fits: '神经 脑 卒中',
    main: 'headache',
    complaint: '头痛 3 天',
    chief: ['头疼，疼了好几天。'],
    tells: { headache: { say: '一阵一阵地胀着疼。', site: '整个脑袋都疼，后脑勺重。' }, dizzy: '有点头晕。' },
    physical: { 血压: '148/92 mmHg', 共济运动: '指鼻试验欠稳准' },
    key: '血压 共济运动 血常规',
  },
  {
    sheet: 'general-heart',
    fits: '心 胸痛 血管',
    main: 'chestTight',
    complaint: '活动后胸闷 2 周',
    chief: ['胸口闷，一活动就明显。'],
    tells: { chestTight: { say: '像压了块东西。', site: '胸口正中间。' }, breathless: '上楼有点喘。' },
    physical: { 血压: '150/94 mmHg', 心脏听诊: '心尖部可闻及 2/6 级收缩期杂音' },
    lab: { BNP: 420 },
    key: '血压 心脏听诊 B型钠尿肽',
  },
  {
    sheet: 'general-lung',
    fits: '呼吸 肺 结核',
    main: 'cough',
    complaint: '咳嗽、咳痰 5 天',
    chief: ['咳嗽，还有痰。'],
    tells: {
      cough: { say: '一阵一阵地咳。', night: '夜里咳得多。' },
      sputum: '黄白色的痰。',
      fever: '有点低烧。',
    },
    physical: { 体温: '37.8℃', 肺部听诊: '右下肺可闻及少许湿啰音' },
    lab: INFLAMED,
    key: '体温 肺部听诊 血常规 C反应蛋白',
  },
  {
    sheet: 'general-kidney',
    fits: '肾 泌尿 男科',
    main: 'dysuria',
    complaint: '排尿不适 3 天',
    chief: ['小便不舒服，老想去。'],
    tells: { dysuria: { say: '尿的时候有点疼。', pattern: '一个钟头得去两三趟。' }, backPain: '腰有点酸。' },
    physical: { 肾区叩击痛: '右侧阳性' },
    lab: INFLAMED,
    key: '肾区叩击痛 血常规 尿常规',
  },
  {
    sheet: 'general-women',
    fits: '妇 产 生殖',
    who: ['女', 22, 48, '在公司上班。'],
    main: 'stomachache',
    complaint: '下腹痛 2 天',
    chief: ['小肚子疼。'],
    tells: {
      stomachache: { say: '一阵一阵地坠着疼。', site: '小肚子，右边重一点。' },
      discharge: '白带多了点。',
    },
    physical: { 妇科检查: '右附件区压痛，未触及包块' },
    lab: INFLAMED,
    key: '妇科检查 血常规 尿妊娠试验',
  },
  {
    sheet: 'general-joints',
    fits: '骨 风湿 关节 康复 疼痛 运动',
    main: 'jointPain',
    complaint: '关节疼痛 2 周',
    chief: ['膝盖疼，走路不得劲。'],
    tells: { jointPain: { say: '又酸又疼。', site: '右边膝盖。' }, ankleSwell: '膝盖有点肿。' },
    physical: { 关节: '右膝关节肿胀，压痛，活动受限' },
    lab: { ESR: 42, CRP: 28 },
    key: '关节 血沉 C反应蛋白',
  },
  {
    sheet: 'general-skin',
    fits: '皮肤 过敏 烧伤',
    main: 'rash',
    complaint: '皮疹伴瘙痒 4 天',
    chief: ['身上起疹子，痒。'],
    tells: {
      rash: { say: '一片一片的红疹子。', site: '胳膊和身上都有。' },
      itch: { say: '痒。', night: '夜里更痒。' },
    },
    physical: { 皮损检查: '躯干及双上肢散在红色丘疹，可见抓痕' },
    lab: { EOS: 8.4 },
    key: '皮损检查 血常规',
  },
  {
    sheet: 'general-eye',
    fits: '眼',
    main: 'eyePain',
    complaint: '眼痛、眼红 2 天',
    chief: ['眼睛又红又疼。'],
    tells: { eyePain: { say: '胀着疼，还磨得慌。', site: '右眼。' }, sight: '看东西有点糊。' },
    physical: { 裂隙灯检查: '右眼结膜充血，角膜轻度水肿' },
    key: '裂隙灯检查 眼压',
  },
  {
    sheet: 'general-throat',
    fits: '耳 鼻 喉 咽',
    main: 'throat',
    complaint: '咽痛 3 天',
    chief: ['嗓子疼，咽东西费劲。'],
    tells: {
      throat: { say: '咽口水都疼。', site: '嗓子两边。' },
      swallow: '咽东西疼。',
      fever: '有点低烧。',
    },
    physical: { 咽喉部: '咽部充血，双侧扁桃体肿大' },
    lab: INFLAMED,
    key: '咽喉部 血常规',
  },
  {
    sheet: 'general-teeth',
    fits: '口腔 牙',
    main: 'toothache',
    complaint: '牙痛 3 天',
    chief: ['牙疼，疼得睡不好。'],
    tells: { toothache: { say: '一跳一跳地疼。', site: '右下边靠里。', eating: '一咬东西就疼。' } },
    physical: { 口腔: '右下磨牙叩痛，周围牙龈红肿' },
    key: '口腔 血常规',
  },
  {
    sheet: 'general-belly',
    fits: '外 消化 胃 肠 肝 胆 胰 肛 急',
    main: 'stomachache',
    complaint: '腹痛 1 天',
    chief: ['肚子疼，从昨天疼到现在。'],
    tells: {
      stomachache: { say: '一阵一阵地疼，越来越重。', site: '上边靠中间。' },
      nausea: '恶心。',
      appetite: '吃不下东西。',
    },
    physical: { 体温: '37.9℃', 腹部压痛: '上腹部压痛' },
    lab: INFLAMED,
    key: '腹部压痛 体温 血常规 C反应蛋白',
  },
  {
    sheet: 'general-any',
    fits: '',
    main: 'tired',
    complaint: '乏力 2 周',
    chief: ['浑身没劲，干什么都累。'],
    tells: { tired: { say: '没力气，歇着也不见好。' }, appetite: '吃饭不香。', weight: '瘦了三四斤。' },
    physical: { 巩膜与结膜: '睑结膜稍苍白，巩膜无黄染' },
    lab: { HGB: 98, ESR: 38 },
    key: '巩膜与结膜 血常规 血沉',
  },
]

/**
 * Used for every general case whatever the department, so the wording has to hold for a toothache
 * as well as for chest tightness.
 */
const PLAN: Plan = {
  plain: '身体里有个地方出了毛病，查清楚了，大多能控制住',
  against: '感染性疾病|感染|炎症；肿瘤性疾病|肿瘤|占位|癌；其他部位牵涉的不适|其他|牵涉|鉴别',
  treatment: '针对病因治疗|病因|抗感染|手术|用药；缓解症状|对症|缓解|止痛|支持|休息',
  watch: '生命体征和症状变化|体温|血压|心率|症状|加重|生命体征',
  risks: '出血|出血；感染|感染；药物或麻醉反应|过敏|麻醉|反应',
  instead: '先用药观察，看效果再定|用药|保守|观察',
  drugs: '药按时按量吃，不能自己停|按时|不能停|药|剂量',
  living: '清淡饮食，多休息，戒烟酒|饮食|休息|烟|酒|清淡',
  alarm: '症状加重、发高烧、没精神，马上来|加重|发烧|高烧|没精神',
  visit: '一到两周后门诊复查|一周|两周|门诊|复查',
  purpose: '诊断和治疗方案请协助明确|诊断|方案|明确|协助',
  advice: '先把关键检查补齐，按目前方案治疗，三天后再评估。',
}

/**
 * Fallback answers for the main symptom, which must suit a rash as well as a fever. There is no
 * onset here because it is worked out from the complaint.
 */
const COURSE: Matter = {
  say: '就是不舒服。',
  trigger: '说不上来，前几天有点累。',
  severity: '还能忍，就是影响干活。',
  worse: '累了就重。',
  relief: '歇一歇能好点。',
  course: '比刚开始重了些。',
  treatment: '自己没吃什么药。',
}

/** "咳嗽 5 天" is told as "有五天了。" */
const sinceWhen = (complaint: string) =>
  `有${complaint
    .replace(/^\S+ /, '')
    .replace(/\d/, (digit) => '零一两三四五'[Number(digit)] ?? digit)
    .replaceAll(' ', '')}了。`

/** An illness for which no case was written: it shows itself as most illnesses of that department do. */
export function generalCase(id: string, department: string, disease: string): CaseFile {
  // The first matching row wins, so the order of GENERAL is part of the logic: 心理科 contains both
  // 心理 and 心, and gets general-mind because that row stands before general-heart. The disease
  // plays no part in the choice. The cast relies on the last row fitting everywhere, so that row
  // must stay, and stay last.
  const {
    fits: _,
    sheet,
    main,
    tells,
    who,
    ...rest
  } = GENERAL.find(({ fits }) => fits.split(' ').some((word) => department.includes(word))) as General
  const own = tells[main]
  // In the main symptom later spreads win: common course, then onset, then the template's own
  // words. For 发热 2 天 the onset drops the first word, turns 2 into 两 and closes the gap, giving
  // 有两天了。 A complaint therefore needs the form words, space, one digit, space, unit.
  const file = brief({
    ...rest,
    of: [id, department, disease],
    who: who ?? ['男', 24, 78, '在厂里上班。'],
    main,
    tells: { ...tells, [main]: { ...COURSE, onset: sinceWhen(rest.complaint), ...(own as Matter) } },
    mustAsk: [
      ['起病时间', '什么时候开始的？', '.onset'],
      ['诱因', '发病前有什么诱因吗？', '.trigger'],
      ['程度', `${SYMPTOMS[main].name}厉害吗？`, `${main}.severity`],
      ['加重和缓解的因素', '什么时候会加重？怎么能缓解？', '.worse .relief'],
      ['诊治经过', '来之前看过医生、用过药吗？', '.treatment medication'],
      ['既往史', '以前得过什么病吗？', 'past hypertension diabetes'],
      ['过敏史', '对什么药物过敏吗？', 'allergy'],
    ],
    plan: PLAN,
  })
  const [person] = file.people
  // Without a who, the first person is doubled as a woman of the same age range. Templates that
  // name a who get no copy, which keeps general-women free of men and children of 9 to 13 as
  // described.
  const people = who ? file.people : [...file.people, { ...(person as Persona), gender: '女' as const }]
  return { ...file, sheet, people }
}

export interface Wishes {
  gender?: Gender
  age?: readonly [from: number, to: number]
  comm_style?: string
  emotion?: string
  matters?: Matters
}

/** What can be wished for in a line of text, by the words that ask for it. */
const WISHES: ReadonlyArray<readonly [words: string, wish: Wishes]> = [
  ['老年 高龄 老人', { age: [66, 80] }],
  ['中年', { age: [42, 58] }],
  ['青年 年轻', { age: [20, 34] }],
  ['女性 女患 孕 产妇', { gender: '女' }],
  ['男性 男患', { gender: '男' }],
  ['含糊 说不清 记不清', { comm_style: 'elderly_vague' }],
  ['寡言 话少 沉默', { comm_style: 'reluctant' }],
  ['话多 啰嗦 话痨', { comm_style: 'verbose' }],
  ['焦虑 紧张', { emotion: 'anxious' }],
  ['易怒 烦躁 暴躁', { emotion: 'irritable' }],
  ['害怕 恐惧', { emotion: 'fearful' }],
  ['糖尿病', { matters: { diabetes: { say: '有糖尿病，七八年了。', treatment: '一直吃二甲双胍。' } } }],
  ['高血压', { matters: { hypertension: { say: '血压高，十来年了。', treatment: '每天吃一片氨氯地平。' } } }],
  ['冠心病 心脏病', { matters: { heart: '有冠心病，前年查出来的。' } }],
  ['脑梗 中风 卒中', { matters: { stroke: '三年前得过一次脑梗，没留下什么。' } }],
  ['慢阻肺 哮喘', { matters: { lung: '肺不好，一到冬天就咳、就喘。' } }],
  ['青霉素过敏 药物过敏 过敏史', { matters: { allergy: '青霉素过敏，打了起疹子。' } }],
  ['吸烟 抽烟', { matters: { smoking: { say: '抽烟。', amount: '一天一包。', onset: '抽了二十来年。' } } }],
  ['饮酒 喝酒 酗酒', { matters: { alcohol: { say: '喝酒。', amount: '一天二三两白酒。' } } }],
  ['手术史 做过手术', { matters: { surgery: '十年前割过阑尾。' } }],
]

/** What a line of text asks for; what stands behind a "无" or "不" doesn't count up to the next comma. */
export function wishesIn(text: string): Wishes {
  // Both phrases contain 不 and would be cut as negations, so they are replaced first. Each piece
  // then keeps what stands before its first negation: 糖尿病，无高血压 leaves 糖尿病. The mark 、 doesn't
  // split, so 无糖尿病、高血压 drops both.
  const asked = text
    .replaceAll('说不清', '含糊')
    .replaceAll('记不清', '含糊')
    .split(/[，。；,;\s]/)
    .map((part) => part.split(/无|没|不|否认/)[0] ?? '')
    .join(' ')
  // Matches keep the order of the table, not of the text, and are merged in that order. On the
  // same field the later row wins: 老年 together with 青年 gives 20 to 34.
  const found = WISHES.filter(([words]) => words.split(' ').some((word) => asked.includes(word)))
  const years = Number(/(\d{1,2})\s*岁/.exec(text)?.[1])
  // An age in figures beats the table's ranges: 老年，70 岁 gives 70 to 70, not 66 to 80. The matters
  // are merged on their own because the plain merge keeps only the last row's object, which would
  // lose 糖尿病 when 高血压 is asked for too.
  return {
    ...Object.assign({}, ...found.map(([, wish]) => wish)),
    ...(years ? { age: [years, years] } : {}),
    matters: Object.assign({}, ...found.map(([, { matters }]) => matters)),
  }
}

/** The case with what was wished for, as far as the illness allows it. */
export function wished(file: CaseFile, { gender, age, matters }: Wishes): CaseFile {
  const fitting = file.people.filter((one) => !gender || one.gender === gender)
  // If nobody has the wished gender, everyone stays, so a wish can't leave the case without
  // people.
  const people = (fitting.length ? fitting : file.people).map((one) => {
    const [from, to] = one.age
    const within = (years: number) => Math.min(Math.max(years, from), to)
    // Both ends are pulled into the person's own range. For someone of 22 to 48, a wish for 20 to
    // 34 becomes 22 to 34, and 66 to 80 becomes 48 to 48.
    return age ? { ...one, age: [within(age[0]), within(age[1])] as const } : one
  })
  // The case's own matters come last, so a wish can add an answer but not replace one the case
  // already gives. besides holds all the wished ones, including those that lost here.
  return { ...file, people, matters: { ...matters, ...file.matters }, besides: matters ?? {} }
}
