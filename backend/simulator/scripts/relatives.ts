import type { CaseFile, Patient, Talk } from '../case'
import { recall } from '../recall'
import { any, asked, item, type Maker, type Script } from './script'

/** Relatives speak of the patient, whoever that is this time. */
function about<T extends string | undefined>(text: T, { gender }: Patient): T {
  const man = gender === '男'
  return text
    ?.replace(/(?<!其)[他她](?!们)/g, man ? '他' : '她')
    .replace(/我[爸妈]/g, man ? '我爸' : '我妈')
    .replace(/我(奶奶|姥姥)/g, man ? '我奶奶' : '我姥姥') as T
}

function spoken(script: Script, patient: Patient): Script {
  const told = <T extends string | undefined>(text: T) => about(text, patient)
  return {
    ...script,
    opening: told(script.opening),
    unknown: told(script.unknown),
    knows: script.knows.map(([label, words, line]): Talk => [label, words, told(line)]),
    items: script.items.map((one) => ({
      ...one,
      ask: told(one.ask),
      ...(one.more ? { more: told(one.more) } : {}),
      ...(one.react ? { react: told(one.react) } : {}),
    })),
  }
}

const HABITS = { 抽烟: 'smoking', 喝酒: 'alcohol' } as const

/** What relatives can tell; nobody smokes or drinks here who doesn't say so himself. */
function knowledge(file: CaseFile, patient: Patient): Talk[] {
  const { who = '家里人', knows = [] } = file.care?.relative ?? {}
  return [
    [
      '身份',
      '什么人|什么关系|(您|你)是(他|她|病人|患者|孩子)',
      `我是${file.child ? '孩子妈妈' : `他${who}`}。`,
    ],
    ...knows.map(([label, words, line]): Talk => {
      const habit = label in HABITS ? HABITS[label as keyof typeof HABITS] : null
      const never = habit && recall(file, patient, habit).absent
      return [label, words, never ? `他不${label}。` : line]
    }),
  ]
}

const layman = {
  goOn: ['嗯，您说。', '我听着呢。', '哦……您接着说。'],
  after: '好，谢谢医生。',
  later: '没有了，您都说得挺明白的。谢谢医生。',
  layman: true,
}

export const informedConsent: Maker = (file, patient) => {
  const care = file.care
  const operation = care?.operation
  const name = patient.name
  return spoken(
    {
      ...layman,
      opening:
        care.relative?.wants ??
        `医生，我是${file.child ? '孩子妈妈' : `${name}的家属`}。他这到底是什么病？听说要做${care.operation.name}？`,
      items: [
        item(
          '用通俗的话解释病情',
          [
            ['病名', `${file.disease}|${file.also.join('|')}`],
            ['通俗的解释', '就是(?!可能|会|有|怕)|相当于|好比|也就是说|简单说|里(面|头)|堵|发炎|化脓|长了'],
          ],
          2,
          `${name}到底得的是什么病？我听不懂那些词，您说简单点。`,
          { more: '这个名字听着挺吓人的，到底是怎么回事？您说简单点。', react: '哦，这么说我就明白了。' },
        ),
        item(
          '说明为什么要做',
          any(
            '必要性',
            '如果不|不(做|治|切|取|溶|通|处理).{0,10}(会|就|可能|容易)|不做|不治|拖|否则|因为|反复发作|搞不好|弄不好|会(加重|恶化|穿孔|危险|坏死|瘫)|必须|需要',
          ),
          1,
          '非得这么治吗？不弄行不行？',
          { react: '这么严重啊……那是得抓紧。' },
        ),
        item(
          '说明怎么做',
          any(
            '操作过程',
            `${operation ? operation.steps.map(([, words]) => words).join('|') : '步骤'}|麻(醉|药)|针|打.{0,3}孔|切|取|抽|插|进去|多长时间|(半|[一二两三]|\\d).{0,3}小时`,
          ),
          1,
          '那具体怎么弄？他受不受罪？',
        ),
        item(
          '讲明风险',
          operation?.risks ?? any('风险', '风险|并发症|出血|感染|意外'),
          2,
          '有没有风险？您别光说好的。',
          {
            only: /风险|并发症|意外|万一|少数|个别|不过|虽然|也(有)?(可能|会)|出血/,
            more: '除了这个，还有别的风险吗？',
            react: '唉，听着心里直打鼓……概率大吗？',
          },
        ),
        item(
          '替代方案',
          operation
            ? [operation.instead, ['别的办法', '另外|别的(办法|方案)|替代|也可以|保守']]
            : any('替代方案', '另外|别的(办法|方案)|替代|也可以|保守'),
          1,
          '除了这个，还有没有别的办法？',
        ),
        ...asked(care.relative?.asks),
        item(
          '确认理解和签字',
          any(
            '确认理解',
            '(明白|清楚|理解|听懂)(了)?(吗|没有)|有.{0,6}(问题|疑问|不明白|不清楚)|签.{0,2}(字|名)|同意书|考虑(一下|清楚)|商量',
          ),
          1,
          '那我现在要做什么？要签字吗？',
          { hint: '那……是在哪儿签字？' },
        ),
      ],
      knows: knowledge(file, patient),
      nods: ['嗯……', '哦。', '好，我听着呢。'],
      unknown: '这个我说不清楚，平时都是他自己管自己的。',
      open: '那……我再跟家里人商量商量。「…」这块我还是没弄明白。',
      again: '医生，我还是想问，',
      done: '行，您都说明白了。我签，拜托您了，医生。',
    },
    patient,
  )
}

export const discharge: Maker = (file, patient) => {
  const home = file.care?.home
  return spoken(
    {
      ...layman,
      opening: '医生，听说能出院了？那回家以后要注意点什么？',
      items: [
        item(
          '出院带药',
          home ? [home.drugs] : any('出院带药', '药|片|粒|一天|洛芬|西林|霉素|胶囊|颗粒|吸入|喷|滴'),
          1,
          '带回去的药怎么吃？我怕弄错了。',
          { react: '好，我拿笔记一下。' },
        ),
        item(
          '用药的量和时间',
          any(
            '用法',
            '(超过|发烧|疼了|难受|犯了).{0,10}(吃|用|喷)|(一天|每天|每日|早|晚|饭前|饭后|睡前|一次|每次).{0,8}(次|片|粒|支|单位|吃|打)|[一两二三半\\d]+(片|粒|次|支)',
          ),
          1,
          '一天吃几回？饭前还是饭后？',
        ),
        item(
          '饮食和活动',
          [
            ...(home ? [home.living] : []),
            [
              '饮食和活动',
              '饮食|活动|休息|运动|忌|清淡|喝水|隔离|多(吃|喝)|吃(点|些)|(少|别|不要|不能|避免).{0,6}(吃|喝|抽|养|接触|提|累|熬夜)',
            ],
          ],
          1,
          file.child ? '吃东西有没有忌口？什么时候能去幼儿园？' : '吃东西有没有忌口？能干活吗？',
        ),
        item(
          '什么情况要马上回来',
          home ? [home.alarm] : any('警示症状', '如果.{0,20}(来|医院|急诊)|马上|立即|及时'),
          1,
          '万一在家又不舒服，什么样得赶紧来医院？',
          { react: '这个得记牢。' },
        ),
        item(
          '复诊时间',
          [...(home ? [home.visit] : []), ['复诊', '复查|复诊|门诊|(一|两|三|\\d).{0,2}(周|月|星期)后']],
          1,
          '什么时候回来复查？',
        ),
        item(
          '请对方复述',
          any(
            '复述',
            '(重复|复述|说)一遍|记住(了)?(吗|没)|(明白|清楚|听懂)(了)?(吗|没有)|有.{0,4}(问题|不明白|不清楚)',
          ),
          1,
          '好像有点多……我怕记不住。',
          { hint: '我得拿笔记一下，怕回去就忘了。' },
        ),
      ],
      knows: knowledge(file, patient),
      nods: ['哦，好。', '嗯，记下了。', '好嘞。'],
      unknown: '这个我也说不好，得问问家里人。',
      open: '行吧，我先回去。就是「…」这个我心里还没数，回头再打电话问您。',
      again: '医生，还有个事，',
      done: '好，我都记下了：药按时吃，不舒服马上来，到日子来复查。谢谢您啊，医生。',
    },
    patient,
  )
}
