/** News that nobody just writes down: a value beyond what can wait, and what a colleague does about it. */
const VALUES: ReadonlyArray<
  readonly [name: string, words: RegExp, bad: (value: number) => boolean, does: string]
> = [
  ['血钾', /钾[^\d]{0,8}(\d+(?:\.\d+)?)/, (value) => value < 3, '马上补钾，接上心电监护，补完就复查。'],
  ['血钾', /钾[^\d]{0,8}(\d+(?:\.\d+)?)/, (value) => value > 6, '马上做心电图，先推葡萄糖酸钙。'],
  ['血糖', /(?:血糖|糖)[^\d]{0,8}(\d+(?:\.\d+)?)/, (value) => value < 3.9, '先推糖，十五分钟后复测。'],
  [
    '血糖',
    /(?:血糖|糖)[^\d]{0,8}(\d+(?:\.\d+)?)/,
    (value) => value > 20,
    '马上查酮体和血气，胰岛素准备泵上。',
  ],
  ['血红蛋白', /血(?:红蛋白|色素)[^\d]{0,8}(\d+)/, (value) => value < 70, '马上配血，先找哪儿在出血。'],
  ['血小板', /血小板[^\d]{0,8}(\d+)/, (value) => value < 20, '绝对卧床，我联系输血科约血小板。'],
  ['血压', /血压[^\d]{0,8}(\d{2,3})/, (value) => value < 90, '先开快补液，我现在就去床边。'],
  ['血压', /血压[^\d]{0,8}(\d{2,3})/, (value) => value > 185, '先看人有没有不舒服，我去复测一遍。'],
  ['血氧', /(?:血氧|氧饱)[^\d]{0,8}(\d{2,3})/, (value) => value < 92, '先把氧气开大，我现在就过去看。'],
  ['体温', /(?:体温|烧到|发烧)[^\d]{0,8}(\d{2}(?:\.\d)?)/, (value) => value >= 39, '退热，抽两套血培养。'],
  [
    '心率',
    /(?:心率|心跳|脉搏)[^\d]{0,8}(\d{2,3})/,
    (value) => value > 130 || value < 45,
    '马上做张心电图，我去床边。',
  ],
  ['呼吸', /呼吸[^\d]{0,8}(\d{2})/, (value) => value > 28, '我去床边看看，先查个血气。'],
  ['尿量', /尿(?:量)?[^\d]{0,4}(\d+)/, (value) => value < 400, '我去看看容量够不够，先查个肾功能。'],
  ['乳酸', /乳酸[^\d]{0,8}(\d+(?:\.\d+)?)/, (value) => value >= 4, '这是休克的信号，先补液，我去看人。'],
]

/**
 * Rows are tried in order and the first match gives the answer: "发烧了，还抽搐" gets the reply about
 * consciousness, not the one about fever. The patterns see the text after numerals(), so "孕十二周"
 * arrives as "孕12周" and meets "孕\d".
 */
const EVENTS: ReadonlyArray<readonly [words: RegExp, does: string]> = [
  [/过敏|皮试.{0,3}阳性/, '床头、腕带和医嘱单我都标上。'],
  [/吐.{0,3}血|呕血|咯血|咳.{0,3}血/, '吐血了？量多不多？我现在就去床边，先配血。'],
  [/黑便|便血|拉.{0,3}血/, '有便血？我去看看，先查个血常规配上血。'],
  [
    /抽搐|(他|她|病人|人|又)抽了(?!.{0,3}(血|烟|管|培养))|昏迷|嗜睡|昏睡|犯困|叫不醒|叫不应|没反应|说胡话|颠三倒四|烦躁|犯迷糊|意识.{0,4}(不清|模糊|差)/,
    '意识有变化？我现在就去床边看，先测个血糖。',
  ],
  [/胸(口)?(又|还|开始)?.{0,3}(疼|痛)|喘不上|憋气|呼吸困难/, '我现在就过去，先做心电图、吸上氧。'],
  [/怀孕|妊娠|孕\d|孕.{1,2}周/, '怀着孕？那用药和拍片都得避开，我记下了。'],
  [/华法林|抗凝|利伐沙班|阿司匹林|氯吡格雷/, '吃着这个药？那出血要盯紧，有创操作先停一停。'],
  [/起搏器/, '有起搏器？那核磁先别做，我记下了。'],
  [/乙肝|艾滋|梅毒|结核|传染/, '好，我提醒护士做好防护。'],
  [/培养.{0,6}阳性|阳性.{0,4}培养/, '培养有结果了？我看药敏，把抗生素换对。'],
  [/(腿|脚|下肢).{0,6}肿/, '单侧肿要防血栓，我约个下肢血管超声。'],
  [/又.{0,4}(烧|发热)|发烧了|高热/, '又烧了？先抽血培养，再退热。'],
]

/**
 * The place of each character is its value. "两" isn't among them, so it has to become "二" before
 * any lookup.
 */
const DIGITS = '零一二三四五六七八九'
/** "二点四" and "八十" as numbers. */
export const numerals = (text: string) =>
  text.replace(
    /[零一二两三四五六七八九十百点]{2,}|(?<=只有|掉到|是|到)[一二两三四五六七八九](?!个|点|十)/g,
    (word) => {
      // Without a digit on both sides "点" is no decimal point: "八点" would turn into a bare "8" and
      // "一点" into "1".
      if (/^点|点$/.test(word)) return word
      const [whole = '', part] = word.replace(/两/g, '二').split('点')
      // A run that isn't built like a number, such as "三五" in "三五天", doesn't match; the empty
      // array then leaves every part at ''.
      const [, hundreds = '', tens = '', ten = '', ones = ''] =
        /^(?:([一二三四五六七八九])百)?零?(?:([一二三四五六七八九])?(十))?([一二三四五六七八九零])?$/.exec(
          whole,
        ) ?? []
      // Missing hundreds count as 零, but a missing digit before 十 counts as 一: "十二" is 10 + 2,
      // "八十" is 8 * 10 + 0.
      const value =
        DIGITS.indexOf(hundreds || '零') * 100 +
        (ten ? DIGITS.indexOf(tens || '一') * 10 : 0) +
        // "一百二" is a hundred and twenty.
        DIGITS.indexOf(ones || '零') * (hundreds && !ten && ones ? 10 : 1)
      // Nothing was recognised, so the word stays as it was said instead of becoming 0.
      if (!hundreds && !ten && !ones) return word
      // Digits after the point are read one by one: "三十八点五" gives "38" and then ".5".
      return `${value}${part ? `.${[...part].map((digit) => DIGITS.indexOf(digit)).join('')}` : ''}`
    },
  )

/** A value that can't wait, and what a colleague does about it. */
export function beyond(text: string) {
  // The patterns in VALUES capture only Arabic digits, so "血钾二点四" has to become "血钾2.4" first; 2.4
  // is below 3 and the reply quotes it. A value that passes one row goes on to the next, which is
  // how 6.5 reaches the upper limit of 血钾.
  const said = numerals(text)
  for (const [name, words, bad, does] of VALUES) {
    const value = words.exec(said)?.[1]
    if (value && bad(Number(value))) return `${name} ${value}？这个不能等，${does}`
  }
  // Either no value was named or each one found is within its limits. Most limits are strict: a 血钾
  // of exactly 3 passes, while a 体温 of exactly 39 doesn't.
  return null
}

/** What a colleague does on hearing this; null when it can wait. */
export function alarmed(text: string) {
  // A value goes first, because its reply repeats the number, and the words of denial or worry
  // checked below don't hold it back: "血钾2.4，没有不舒服" still raises the alarm.
  const value = beyond(text)
  if (value) return value
  const said = numerals(text)
  const event = EVENTS.find(([words]) => words.test(said))
  return event && !/没|不|否认|无|阴性|担心|怕|警惕|防|要是|如果|万一/.test(said) ? event[1] : null
}

/** How a colleague takes something down. */
export const NOTED = '，我记下了。'

/** "对了，他青霉素过敏" is taken down as "青霉素过敏". */
export const echoed = (text: string) =>
  text
    .replace(
      /^(对了|还有|另外|补充一下|忘了说|差点忘了?|刚才|刚刚|哦|啊|那个|就是|说是|(刚)?(护士|化验室|检验科)(刚)?(说|报|打电话)(说)?|刚接到.{0,4}电话)+/,
      '',
    )
    .replace(/^(他|她|病人|患者|老人|孩子)(?=.{2})/, '')
    .replace(/[啊呀呢吧了的]+$/, '')
