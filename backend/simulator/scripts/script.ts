import type { Care, CaseFile, Patient, Talk, Told } from '../case'
import { SYMPTOMS } from '../symptoms'

/** One thing that the other side needs to hear. */
export interface Item {
  label: string
  /** Ways in which it can come; `need` of them make it complete. */
  of: readonly Told[]
  need: number
  ask: string
  /** Words without which a mention doesn't count: a temperature reported isn't yet one to watch. */
  only?: RegExp
  /** Asked when the question itself was passed over. */
  hint?: string
  /** Asked when only a part of it came. */
  more?: string
  /** Said when it has come. */
  react?: string
}

export interface Script {
  opening: string
  items: Item[]
  /** What they can say themselves when asked. */
  knows: readonly Talk[]
  /** When everything has been said. */
  done: string
  /** When something stayed open; "…" stands for what. */
  open: string
  /** When asked something that they can't know. */
  unknown: string
  nods: readonly string[]
  /** While the trainee is still telling. */
  goOn: readonly string[]
  /** Once everything is over: to a further line, and to a further question. */
  after: string
  later: string
  /** How things stand when asked for it, by the share of what has been done. */
  state?: (line: string, done: number) => string | null
  /** Before a question that was passed over. */
  again: string
  /** Doesn't know words of the trade. */
  layman: boolean
  /** Has no time to listen: an order is needed now. */
  urgent?: boolean
  /** Several people speak, each on a line of their own. */
  voices?: boolean
}

export const any = (label: string, words: string): readonly Told[] => [[label, words]]
export const item = (
  label: string,
  of: readonly Told[],
  need: number,
  ask: string,
  rest: Partial<Item> = {},
): Item => ({
  label,
  of,
  need: Math.max(1, Math.min(need, of.length)),
  ask,
  ...rest,
})
export const asked = (talks: readonly Talk[] = []) =>
  talks.map(([label, words, ask]) => item(label, any(label, words), 1, ask))

const SIGNS =
  '查体|体征|[压触叩]痛|反跳痛|啰音|哮鸣音|呼吸音|肠鸣音|杂音|浊音|鼓音|水肿|黄染|苍白|肿大|肿胀|包块|皮疹|疱疹|水疱|风团|瘀|出血点|畸形|充血|突眼|肌力|巴宾斯基|瞳孔|眼压|张口|血氧|血压|心率|体温|\\d+ ?度|(试验|征)阳性'
const TESTS =
  '化验|检查结果|血常规|血象|尿常规|CT|MR|核磁|X线|胸片|片子|超声|B超|彩超|心电图|[胃肠喉]镜|肺功能|血气|培养|抗体|白细胞|血红蛋白|血小板|蛋白|肌酐|血糖|淀粉酶|转氨酶|胆红素|甲功|嗜酸|升高|降低|[↑↓]'
const TREATMENT =
  '治疗|用药|手术|输液|补液|抗|给予|给了|用了|打了|吸氧|利尿|激素|雾化|肝素|禁食|止痛|抑酸|补钾|降压|降糖|引流|复位|固定|换药|口服|联|毫克|mg'

/** What a short case file leaves unsaid is recognised by general words. */
export const careOf = (file: CaseFile): Pick<Care, 'signs' | 'tests' | 'against' | 'treatment' | 'watch'> =>
  file.care ?? {
    signs: any('阳性体征', SIGNS),
    tests: any('检查结果', TESTS),
    against: any('鉴别诊断', '鉴别|排除|除外|不是|不像|不支持|不考虑'),
    treatment: any('治疗方案', TREATMENT),
    watch: any('观察重点', '观察|监测|注意|警惕|复查'),
  }

export const story = (file: CaseFile): Told => [
  '主诉和病程',
  `${SYMPTOMS[file.main].words.source}|主诉|主因|因`,
]
export const span: Told = [
  '起病时间',
  '\\d+ ?(天|小时|周|个?月|年)|[一二两三四五六七八九十半几]+个?(多)?(天|小时|钟头|周|月|年)|昨|今早|前天',
]
export const AHEAD = /观察|监测|警惕|注意|盯|防|评估|如果|要是|万一|一旦|复查|随访/
export const numbers = '\\d{2,3}'

export type Maker = (file: CaseFile, patient: Patient) => Script

export const colleague = {
  open: '先到这儿吧。不过「…」你还没讲清楚，回去补上再来找我。',
  unknown: '这个你管床，你先说说你的想法。',
  goOn: ['好，你说。', '嗯，接着说。', '好，继续。'],
  after: '行，去忙吧。',
  later: '这个你先去查一查，回头我们再说。',
  again: '我刚才问的是：',
  layman: false,
  knows: [],
}
export const STAFF_NODS = ['嗯。', '好，这条清楚。', '可以。']
