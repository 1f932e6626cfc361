/*
 * Builds the scripts for talks with medical colleagues: ward round, case discussion, referral and
 * handover. Each maker lists the points to be covered, with the question that asks for each, and
 * adds opening and closing lines. Replies come from staff, which all four share; a Manner supplies
 * the wording and the opinions that set the roles apart. A reply of null means that staff has
 * nothing of its own to say to that line.
 */
import type { CaseFile, Patient, Talk } from '../case'
import { judged } from '../verdict'
import { retold, shares } from '../wording'
import { fact } from './knowledge'
import { asked, span, type Item, type Maker, type Memory, type Said, type Script } from './script'
import { alarmed, echoed, NOTED } from './urgent'

/**
 * Finds the treatment that amounts to a procedure; whether the case has one decides if opinion
 * advises for or against operating.
 */
const OPERATES = /手术|切除|切开|介入|支架|引流|置管|镜|修补|碎石|钻孔|消融|剔除|激光|电切|拔牙|取栓/

/** What an experienced colleague says to "您看怎么办", once the other has thought for himself. */
function opinion({ disease, care }: CaseFile, question: string) {
  // The patterns below are tried from top to bottom and the first match answers, so narrow ones
  // must stay above broad ones. 什么时候能停药 is answered as a question about changing a drug; further
  // down, 什么时候能 would have taken it for one about discharge.
  const treatment = care.treatment.map(([label]) => label)
  const test = care.tests[0]?.[0]
  const surgery = care.treatment.find(([label]) => OPERATES.test(label))
  const watch = care.watch[0]?.[0] ?? '病情'
  if (/诊断|什么病|考虑什么|像什么/.test(question))
    return `我也考虑${disease}${test ? `，${test}就是依据` : ''}。`
  if (/鉴别|排除|像不像|会不会是|是不是/.test(question))
    return `要鉴别的主要是${care.against.map(([label]) => label).join('、')}，一条一条拿依据排。`
  if (/洗澡/.test(question)) return '今天先别洗，擦擦身子就行。'
  if (/下床|活动/.test(question)) return '稳住了再下床，头一回得有人扶着。'
  // The answer depends on the case: a treatment label with 禁食 forbids even water.
  if (/喝水|进食|吃东西|吃饭|能吃|喝点/.test(question))
    return care.treatment.some(([label]) => /禁食/.test(label))
      ? '先禁着，肚子没稳住之前水也别喝。'
      : '能吃，清淡点，少量多次。'
  if (/什么时候.{0,4}(加|用|停|换|减|开始|上)/.test(question)) return `先看${watch}，稳住了再动，从小剂量起。`
  if (/注意(什么|啥|哪)|盯(什么|啥|哪)/.test(question)) return `主要盯住${watch}。`
  if (/怎么防|预防/.test(question)) return `盯住${watch}，有苗头马上处理。`
  if (/病因|原因|引起/.test(question)) return '有可能，你把支持的依据一条一条列出来。'
  if (/复查/.test(question)) return '有变化马上查，没变化明早查一次。'
  if (/出院|几天|多久|什么时候能/.test(question)) return `先看${watch}，稳住了再说。`
  if (/护士长|护理/.test(question)) return `重点防${watch}，这个我们每班都交。`
  // The lookahead keeps 收缩, as in 收缩压, from being read as taking the patient over.
  if (/转|收(?!缩)|接手/.test(question)) return '先在你们这儿治，我每天过来看，重了再转。'
  if (/准备/.test(question)) return '同意书签好，先禁食，凝血和血型结果备着。'
  if (/手术|开刀|保守|介入|做镜|胃镜|穿|引流|指征|管子|探查/.test(question))
    return surgery
      ? `我看要做，${care.operation.name}，先把准备做好。`
      : `先不急着做，${treatment[0]}先用上。`
  // Treatment words are alternatives separated by bars, and are compared here as plain text. The
  // first one found in the question is approved by name, unless the question is about switching or
  // stepping up.
  const drug = care.treatment.flatMap(([, words]) => words.split('|')).find((word) => question.includes(word))
  if (drug && !/换|升级/.test(question)) return `可以用，${drug}本来就在方案里，注意${watch}。`
  if (/查|CT|核磁|超声|化验|培养|骨穿/.test(question)) return '可以查，先想好结果出来了打算怎么办。'
  // Something that this illness doesn't settle.
  const other = /(怎么处理|怎么办|怎么弄|怎么治)/.exec(question)?.index ?? 0
  // More than three characters must stand before the asking phrase, which means that the question
  // names a problem. 血钾偏低怎么办 has four and is sent to the guideline if no treatment word matches; a
  // bare 怎么办 gets the whole plan below.
  if (other > 3 && !care.treatment.some(([, words]) => new RegExp(words).test(question)))
    return '这一项先对症，你查一下指南再开医嘱，拿不准来找我。'
  return `治疗抓住这几条：${treatment.join('，')}。`
}

/** How a role differs from the others; "…" in `fact` stands for what is known. */
interface Manner {
  /** Asked for his opinion before the trainee has one. */
  first: string
  /**
   * Gets the memory too, so that a role can hold back its opinion while points are still open.
   */
  opinion: (question: string, memory: Memory) => string
  /**
   * Has to contain "…", since that character is replaced by the fact; without it the fact would be
   * lost.
   */
  fact: string
  hello: string
  /** Asked when he will come. */
  comes?: string
  /** To a question that nobody here can answer, and to one that the trainee should think about himself. */
  unknown: string
  why: string
  /**
   * Replaces the shared replies for a meaning; whatever isn't given here falls back to them.
   */
  after: Partial<Record<string, readonly string[]>>
}

/**
 * Replies shared by all roles, by the meaning of a statement. A meaning without an entry, such as
 * treatment, normally gets null from staff.
 */
const after: Manner['after'] = {
  story: ['嗯，接着说。', '好，病史清楚。'],
  signs: ['嗯，体征我知道了。', '好，查体清楚。'],
  tests: ['嗯，结果我知道了。', '好，接着说。'],
  diagnosis: ['嗯，诊断我清楚了。'],
  vitals: ['好，数我记下了。'],
  thanks: ['不客气。', '应该的。'],
  ok: ['嗯，那接着说。', '好。'],
  wait: ['不急，你看。', '行，我等你。'],
  comfort: ['好，我知道了。'],
  no: ['嗯，那就好。', '好，没有就行。'],
  unsure: ['不清楚就先记下来，回头查明白。', '没关系，会后核实一下。'],
  rude: ['有话好好说，先把病人的事处理完。'],
  recovery: ['嗯，知道了。'],
}

/** "考虑胃炎" of a heart attack doesn't pass without a word. */
const NAMED =
  /(?:诊断|考虑|认为|应该是|得的是|就是)(?:为|是|：)?([一-鿿\dA-Z]{2,12}(?:炎|梗死|心梗|脑梗|癌|瘤|结石|溃疡|骨折|梗阻|哮喘|肺结核|气胸))/
/**
 * Questions a diagnosis that the trainee states although it doesn't fit the case. Returns null
 * when no disease is named or the name is acceptable.
 */
function doubted(file: CaseFile, text: string) {
  // In a sentence about ruling out or about earlier illnesses, a disease name isn't the trainee's
  // diagnosis.
  const name = /鉴别|排除|除外|不考虑|不像|既往|以前/.test(text) ? null : NAMED.exec(text)?.[1]
  // Two neighbouring characters in common are enough to count as related, which lets short forms
  // and close relatives pass. 心肌炎 shares 心肌 with 急性心肌梗死 and so isn't questioned.
  const related = [file.disease, ...file.also].some((known) =>
    [...known].some((_, at) => at > 0 && name?.includes(known.slice(at - 1, at + 1))),
  )
  // The verdict has to be wrong as well, so a disease from the differential isn't challenged.
  if (!name || related || judged(file, name) !== 'wrong') return null
  return `${name}？你再看看${file.care.tests[0]?.[0] ?? file.complaint}，对得上吗？`
}

/** "您什么时候能过来" */
const COMES = /(什么时候|啥时候|几点|多久|大概|能不能|可以).{0,6}(过来|来看|来一趟|能来|能到|下来)|能过来.*吗/
/**
 * Asks what the report still lacks. The lookahead leaves out questions such as 还要什么药, which are
 * about the patient.
 */
const LACKS = /还(要|需要|得|缺|差|漏)(说|写|讲|汇报|交代)?(了)?(点)?(什么|啥|哪)(?!检查|药|治|病)|漏了/

/** What somebody has to remember for the night. */
const CHARGES = /叫|盯|注意|留意|观察|复查|测|别|不要|记得|超过|低于/

/**
 * Returns the function that answers one line. Checks on the wording come first, since they hold
 * whatever meaning the line was given; then questions are answered by meaning, and what is left is
 * treated as a statement.
 */
export function staff(file: CaseFile, patient: Patient, manner: Manner) {
  // The final full stop is cut off because the templates bring their own punctuation.
  const tell = (text: string) => manner.fact.replace('…', text.replace(/。$/, ''))
  return ({ text, meaning }: Said, memory: Memory): string | null => {
    const { missing, choose } = memory
    // The question for the first open point, undefined once all are covered. Several answers below
    // add it to lead the trainee on.
    const next = missing[0]?.ask
    // Questions of the family that the trainee passes on.
    if (/^(他|她|家属|病人|老人|孩子|家里人|妈妈|爸爸|爱人).{0,6}问/.test(text))
      return '这个你先跟家属解释清楚，拿不准的记下来。'
    // Stands ahead of the replies by meaning, so that a wrong diagnosis isn't met with a friendly
    // nod.
    const doubt = doubted(file, text)
    if (doubt) return doubt
    if (meaning.startsWith('?') && /你(那边|这边|今晚|晚上|一个人|忙)/.test(text))
      return '我这边忙得过来，你放心。'
    // Has to come before the switch, where a question about time would be looked up in the case or
    // answered as an opinion.
    if (COMES.test(text)) return manner.comes ?? '一会儿就过去。'
    if (meaning.startsWith('?') && LACKS.test(text)) return next ?? '该说的都说了。'
    switch (meaning) {
      case '?understood':
        return next ? `大概清楚了。${next}` : '清楚了。'
      case '?open':
        return next ?? '没有了，都清楚。'
      case '?agree':
        return next ? `行。${next}` : '行，你放心。'
      case '?again':
        return memory.asked ? `我是问，${memory.asked}` : '你接着说就行。'
      case '?repeat': {
        // What the question names comes first.
        const named = memory.heard.filter((one) => shares(one, text))
        // If nothing heard matches the question, instructions for the night are repeated before
        // other remarks.
        const charged = memory.heard.filter((one) => CHARGES.test(one))
        const said = [named, charged, memory.heard].find(({ length }) => length)
        // Repeats the last four at most, to keep the answer short enough to be spoken.
        return said ? `我说一遍：${said.slice(-4).map(retold).join('，')}。对吧？` : '你还没跟我说呢，你说。'
      }
      case '?who':
        return manner.hello
      case '?opinion':
        // The opinion is held back until memory.view is set; before that the trainee is asked for
        // his own.
        return memory.view ? manner.opinion(text, memory) : manner.first
      case '?worry':
        return `我最担心的是${file.care.watch[0]?.[0] ?? '病情变化'}。`
      case '?family':
        return '家属这边你最熟，谈到哪一步了，你说。'
      case '?ready':
        return '这个你跟护士再核对一遍。'
      case '?patient':
      case '?sign':
      case '?result':
      case '?when':
      case '?': {
        // Questions about reasons are turned back before the facts are searched, since a bare
        // value wouldn't answer them.
        if (/为什么|为啥|怎么区分|有什么区别/.test(text)) return manner.why
        // A question about repeating a test isn't answered with the result already known, so the
        // search is skipped.
        const known = /复查/.test(text) ? '' : fact(file, patient, text)
        if (known) return tell(known)
        if (memory.written) return null
        // Questions of time that the case doesn't settle still get an opinion, and only the others
        // the role's admission that it can't say.
        return /复查|几天|几点|多久|什么时候/.test(text) ? manner.opinion(text, memory) : manner.unknown
      }
      case 'greet':
      case 'introduce':
        return manner.hello
      case 'news':
        // An alarming event is answered at once. Other news is acknowledged only when at most
        // three points are open; before that, null is returned.
        return alarmed(text) ?? (missing.length > 3 ? null : taken(text))
    }
    // What has just happened isn't part of the report.
    if (memory.news || !missing.length || /今天|今早|昨天|昨晚|昨夜/.test(text)) {
      // A treatment that isn't news raises no alarm, because it tells what was done and not what
      // went wrong.
      const alarm = meaning === 'treatment' && !memory.news ? null : alarmed(text)
      if (alarm) return alarm
      if (memory.news && !meaning && text.length > 3) return taken(text)
    }
    // While points are open, a line without a recognised meaning gets no reply from here; later it
    // is acknowledged if it has at least five characters.
    if (!meaning) return missing.length || text.length < 5 ? null : taken(text)
    // With memory.again set, a brief acknowledgement replaces the shared reply, unless the role
    // has lines of its own for that meaning.
    if (memory.again && !manner.after[meaning]) return choose(['好，这个也记下了。', '嗯，清楚。'])
    const lines = manner.after[meaning] ?? after[meaning]
    return lines ? choose(lines) : null
  }
}
/** Only a short fact sounds right when it is said back. */
const FACT =
  /^(?!.*(我|你|您|老师|主任|补充|差点|不好意思|刚|还是|那|就)).{0,8}(\d|过敏|阳性|起搏器|血型|青霉素).{0,6}$/
/**
 * Repeats a short fact word for word and otherwise uses a neutral phrase. 青霉素过敏 is short enough; a
 * sentence with 我 or 你 isn't repeated, as the pronoun would be wrong in the other mouth.
 */
const taken = (text: string) => {
  const words = echoed(text)
  return FACT.test(words) ? words + NOTED : '好，这个我记下了。'
}

const SIGNS =
  /查体|体征|[压触叩]痛|[按敲叩压]着?疼|反跳痛|啰音|罗音|哮鸣|呼吸音|肠鸣|杂音|浊音|水肿|黄染|苍白|肿大|包块|皮疹|疱|风团|瘀|出血点|畸形|充血|肌力|巴宾斯基|瞳孔|眼压|(试验|征)阳性|听诊|摸到/
const TESTS =
  /化验|结果|血常规|血象|尿常规|CT|MR|核磁|X线|胸片|片子|超声|B超|彩超|心电图|[胃肠喉]镜|肺功能|血气|培养|抗体|白细胞|血红蛋白|血小板|蛋白|肌酐|血糖|淀粉酶|转氨酶|胆红素|甲功|TSH|糖化|指标|BNP|HCG/i
const AGAINST = /鉴别|排除|除外|不像|不支持|不考虑|不符合|(也|都)不是|不是.{2,10}(炎|病|癌|瘤|梗|症)/
/**
 * A verb such as 用 or 给 counts only with a particle after it, as in 用了, so that merely mentioning
 * it isn't taken for a treatment.
 */
const TREATMENT =
  /(用|给|上|打|推|泵|输|吃|换|加|停|做|插|放|挂|切)(了|着|上|过)|抗感染|补液|禁食|手术|吸氧|保守|治疗|激素|利尿|抗凝|口服|毫克|mg|[一两三四二]次$/i
const AHEAD = /观察|监测|警惕|注意|当心|小心|盯|防|担心|最怕|如果|要是|万一|一旦|叫(我|二线|外科|主任)|别让/

/** Nobody asks after the period of a man. */
const fitting = (talks: readonly Talk[], { gender }: Patient) =>
  talks.filter(([, words]) => gender === '女' || !/月经|孕|HCG/.test(words))

/**
 * The meanings come as one string separated by spaces: 'story signs' becomes two entries. The
 * remaining fields are spread last and so win over the first three.
 */
const item = (label: string, by: string, ask: string, rest: Partial<Item> = {}): Item => ({
  label,
  by: by.split(' ').filter(Boolean),
  ask,
  ...rest,
})

const course = (ask: string) =>
  item('主诉和病程', 'story signs', ask, { of: [span], sure: 'needed', more: '多长时间了？' })

/**
 * The order of the items also matters for the marks: scoreReport counts a step back against the
 * order of the script's items.
 */
export const wardRound: Maker = (file, patient) => {
  const { care } = file
  return {
    opening: `好，轮到${patient.age}岁这位了。你管的床，先把病史报一下。`,
    begins: true,
    teaches: true,
    items: [
      course('先说病史：什么症状来的，多长时间？'),
      item('阳性体征', 'signs', '查体有什么阳性发现？', { words: SIGNS, of: care.signs }),
      item('检查结果', 'tests', '化验和影像怎么说？', { words: TESTS, of: care.tests, need: 2 }),
      item('鉴别诊断', 'against', '还要跟什么病鉴别？怎么排除的？', {
        words: AGAINST,
        of: care.against,
        react: '嗯，鉴别想到了。',
      }),
      item('治疗方案', 'treatment', '治疗上你怎么安排？', {
        words: TREATMENT,
        of: care.treatment,
        react: '治疗方向对。',
      }),
      item('观察重点', 'ahead', '接下来几天，最要盯住什么？', { words: AHEAD, react: '对，这个要盯住。' }),
    ],
    says: staff(file, patient, {
      first: '你管床，先说说你的想法。',
      opinion: (question) => opinion(file, question),
      fact: '你管的床，该你告诉我。病历上写的是：…。记牢。',
      hello: '好，你说。',
      unknown: '这个你先去查清楚，查完告诉我。',
      why: '问得好，你先说说你的理解。',
      after: {},
    }),
    nods: ['嗯，接着说。', '好，继续。', '嗯，还有呢？'],
    cleared: '行，汇报得比较完整。还有要补充的吗？',
    done: '好，回去把今天的查房记录写好，下午我来看。',
    open: '先到这儿吧。不过「…」你还没讲清楚，回去补上再来找我。',
  }
}

const VOICES: ReadonlyArray<readonly [RegExp, string]> = [
  [/护士长|护理/, '护士长'],
  [/检验|陈老师/, '检验科陈老师'],
  [/李医生|李老师/, '李医生'],
  [/主持/, '主持人'],
]
/**
 * Recognises lines that already name their speaker, so they don't get a second one. A new voice
 * has to be added here and in VOICES.
 */
const SPEAKS = /^(主持人|王主任|李医生|护士长|检验科陈老师)：/
/** Everybody says his part on a line of his own; whoever is spoken to answers. */
const spoken =
  (says: Script['says']): Script['says'] =>
  (said, memory) => {
    // An empty reply or null is passed on as it is, without a speaker in front.
    const text = says(said, memory)
    // The speaker is chosen by what the trainee said, not by the answer: a line with 护理 is
    // answered by 护士长, and one that names nobody by 王主任.
    const who = VOICES.find(([words]) => words.test(said.text))?.[1] ?? '王主任'
    return text && (SPEAKS.test(text) ? text : `${who}：${text}`)
  }

/**
 * Only the replies pass through spoken, so the opening, questions, nods and closing lines have to
 * carry their speaker in the text.
 */
export const caseDiscussion: Maker = (file, patient) => {
  const { care } = file
  return {
    opening: '主持人：人齐了，我们开始。请汇报医师先介绍病例特点。',
    begins: true,
    teaches: true,
    items: [
      item('病例特点', 'story signs', '王主任：病例特点再概括一下，症状、时间、体征。', {
        of: [span],
        sure: 'needed',
        more: '王主任：多长时间了？',
      }),
      item('支持证据', 'tests', '检验科陈老师：支持这个诊断的检查证据有哪些？', {
        words: TESTS,
        of: care.tests,
        need: 2,
      }),
      item('鉴别诊断', 'against', '李医生：我有个疑问，为什么不是别的病？至少说两个鉴别。', {
        words: AGAINST,
        of: care.against,
        react: '李医生：嗯，这个鉴别有道理。',
      }),
      item('治疗方案', 'treatment', '王主任：那治疗怎么定？', {
        words: TREATMENT,
        of: care.treatment,
        react: '王主任：方向可以。',
      }),
      item('难点和风险', 'ahead', '护士长：护理上要特别防什么？', {
        words: AHEAD,
        react: '护士长：好，护理这边记下了。',
      }),
    ],
    says: spoken(
      staff(file, patient, {
        first: '这个问题抛回给你，你自己怎么看？',
        opinion: (question) => opinion(file, question),
        fact: '我翻了一下病历，…。',
        hello: '主持人：好，请讲。',
        unknown: '这个会后查一下，下次补充。',
        why: '这个问题问得好，汇报医师先说说自己的理解。',
        after: {},
      }),
    ),
    nods: ['主持人：好，请继续。', '王主任：嗯，接着说。'],
    cleared: '主持人：意见比较一致了。各位还有补充吗？',
    done: '主持人：好，按这个方案走，病程里把今天的讨论记清楚。散会。',
    open: '主持人：时间到了。「…」会后请补充材料，下次接着讨论。',
    voices: true,
  }
}

export const referral: Maker = (file, patient) => {
  const { care } = file
  const { purpose, asks } = care.colleague
  // A gynaecologist isn't called to a man.
  const foreign = patient.gender === '男' && /附件|妇科|宫|孕/.test(care.colleague.advice)
  // The word 手术 leads opinion to its branch on operating, so the replacement advice is either the
  // operation of this case or its first treatment.
  const advice = foreign ? opinion(file, '手术') : care.colleague.advice
  return {
    opening: '你好，我是来会诊的。病人什么情况？主要想让我们解决什么问题？',
    begins: true,
    items: [
      item('会诊目的', 'purpose ?opinion', '先说目的：叫我来，是想定诊断，还是定治疗？', {
        react: '明白了，目的清楚。',
      }),
      course('什么症状来的，多长时间了？'),
      item('阳性体征', 'signs', '查体有什么阳性的？', { words: SIGNS, of: care.signs }),
      item('检查结果', 'tests', '做过哪些检查？结果是什么？', { words: TESTS, of: care.tests, need: 2 }),
      item('已做的治疗', 'treatment', '现在用着什么？效果怎么样？', { words: TREATMENT, of: care.treatment }),
      ...asked(fitting(asks, patient)),
    ],
    says: staff(file, patient, {
      first: `${advice}`,
      // Practical questions are answered at any time. Otherwise, with more than three points open,
      // the next question is asked in place of the advice.
      opinion: (question, { missing }) =>
        /准备|几天|多久|转|收(?!缩)|查|抗生素|注意|用上|停|加量/.test(question)
          ? opinion(file, question)
          : missing.length > 3
            ? `先把情况说全，我才好给意见。${missing[0]?.ask ?? ''}`
            : advice,
      fact: '我来之前翻了病历，…。',
      hello: `你好。${purpose ? '什么情况，你说。' : ''}`,
      comes: '手上的事一完就过去，十来分钟。急的话你先电话说。',
      unknown: '这个得看了病人才好说，一会儿我写在会诊单上。',
      why: '这个我看完病人跟你细说。',
      after: {},
    }),
    nods: ['嗯。', '好，这个我记下。', '嗯，接着说。'],
    cleared: `好，情况我清楚了。${advice}还有别的要我看的吗？`,
    done: '好，我去看一下病人，会诊意见写在单子上。',
    open: '好，大概清楚了。「…」你补在会诊单上，我先去看病人。',
  }
}

/**
 * The one who takes over mostly listens. Expected changes, results still to come and the talk with
 * the family are points of their own here, because the night depends on them.
 */
export const handover: Maker = (file, patient) => {
  const { care } = file
  return {
    opening: `辛苦了，我来接班。听说姓${patient.name.slice(0, 1)}的这位是重点病人，你交代一下。`,
    begins: true,
    heeds: true,
    items: [
      item('诊断和入院原因', 'diagnosis story', '什么病收进来的？', {
        of: [[file.disease, [file.disease, ...file.also].join('|')]],
        sure: 'certain',
      }),
      item('目前生命体征', 'vitals', '现在生命体征怎么样？报个数。', {
        words: /(体温|血压|心率|脉搏|血氧|呼吸|生命体征).{0,8}(\d|平稳|正常|稳|没问题)/,
        react: '好，数我记下了。',
      }),
      item('今天的处理', 'treatment', '今天都做了什么处理？', {
        words: TREATMENT,
        of: care.treatment,
        react: '嗯，处理我知道了。',
      }),
      item('待办和待回报的结果', 'todo', '有没有还没回来的结果、今晚要做的事？', {
        words: /明早|明天|今晚.{0,6}(查|做|抽|测)|复查|还没(出|回)|没回报|待会儿|等.{0,8}(结果|报告)|再测/,
        react: '好，这个我来跟。',
      }),
      item('可能的变化和应对', 'ahead', '夜里最可能出什么状况？出了我先怎么办？', {
        words: AHEAD,
        react: '明白，我盯着。',
      }),
      item('家属沟通', 'talked', '跟家属谈到哪一步了？', {
        words: /家属|家里人|儿子|女儿|闺女|爱人|老伴|男朋友|他妈|她妈|爸妈|父母|签/,
        react: '好，家属这边我有数了。',
      }),
      ...asked(fitting(care.colleague.asks, patient).slice(0, 1)),
    ],
    says: staff(file, patient, {
      first: '先按你定的方案走，夜里有变化我再调，拿不准我叫二线。',
      // Only everyday matters such as eating or getting up get an answer from the case; on
      // treatment the plan of the one who hands over stands.
      opinion: (question) =>
        /喝|吃|洗澡|下床|活动/.test(question)
          ? opinion(file, question)
          : '先按你定的方案走，夜里有变化我再调，拿不准我叫二线。',
      fact: '我刚翻了病历，…。',
      hello: '好，你说，我记着。',
      unknown: '这我刚来还不清楚，一会儿我查一下。',
      why: '这个我也说不准，明早查房一起问问。',
      after: {},
    }),
    nods: ['嗯，记下了。', '好。', '明白。'],
    cleared: '我这边清楚了，您还有要交代的吗？',
    done: '好，我都记下了，一会儿先去床边看一眼。你回去休息吧。',
    open: '行，那「…」我自己再翻翻病历。你回去休息吧。',
  }
}
