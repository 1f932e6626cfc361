import type { Talk } from '../case'
import { sceneOf } from '../scenarios'
import { any, colleague, item, type Maker } from './script'

/** The nurse reports and waits; only when an order stays out does she name it. */
const NEXT = [
  '医生，现在先做什么？',
  '好了，下一步呢？',
  '还有吗？您说！',
  '生命体征还没稳住，接着做什么？',
  '还需要什么？',
]

/** What the monitor shows when the doctor looks up: it follows the orders. */
function condition(scene: string, line: string, done: number) {
  if (/什么情况|怎么(了|回事)/.test(line)) return scene.replace(/^[^！]{0,6}！/, '')
  if (!/血压|心率|心律|脉|血氧|生命体征|呼吸|意识|怎么样|醒/.test(line)) return null
  if (done < 0.3)
    return /脉搏|没反应/.test(scene) ? '还是摸不到脉搏！您快下医嘱！' : '还在往下掉！您快下医嘱！'
  return done < 0.7
    ? '比刚才好一点，血压 86/52，心率 118，还没稳住。'
    : '上来了，血压 102/64，心率 98，血氧 96%。'
}

export const emergency: Maker = (file, patient) => {
  const rescue = file.care?.rescue
  const general: readonly Talk[] = [
    ['监护', '监护|心电监测|接上', '监护接上了。'],
    ['吸氧', '吸氧|氧气|鼻导管|面罩', '氧气上了，五升。'],
    ['静脉通路', '静脉|通路|开放|留置|扎|输液', '两路静脉都开好了。'],
    ['抽血化验', '抽血|血气|血常规|化验|配血', '血抽了，已经送急诊检验。'],
    ['用药', '毫克|mg|ml|毫升|推|泵|滴|肌注|药|素', '好，已经用上了。'],
    ['呼叫支援', '叫|通知|联系|上级|会诊|二线|呼叫|麻醉科', '已经打电话了，五分钟到。'],
  ]
  return {
    ...colleague,
    opening: sceneOf(file, patient),
    items: (rescue?.orders ?? general).map(([label, words, line], index) =>
      item(label, any(label, words), 1, NEXT[index % NEXT.length] ?? '', {
        hint: `${label}，要不要？您下医嘱！`,
        react: line,
      }),
    ),
    nods: ['好！', '收到！'],
    goOn: ['您说！', '我听着，您说！'],
    urgent: true,
    after: '好，我记上了，接着盯着。',
    later: '现在稳住了，血压 108/68，心率 92。',
    state: (line, done) => condition(sceneOf(file, patient), line, done),
    open: '二线到了，先交给他们！「…」刚才一直没下医嘱，抢救记录里您得写清楚。',
    unknown: '我刚量的都报给您了，您先下医嘱，我马上执行！',
    again: '医生，',
    done: '医嘱都执行了，生命体征在往回走。抢救记录我先记时间，六小时内您补一下口头医嘱。',
  }
}

export const procedure: Maker = (file) => {
  const operation = file.care?.operation ?? file.procedure
  return {
    ...colleague,
    opening: '好，下台了。趁还记得清楚，你把手术记录口述一遍，我听听漏了什么。',
    items: [
      item(
        '术前和术后诊断',
        any('诊断', `诊断|${file.disease}|${file.also.join('|')}`),
        1,
        '先说术前、术后诊断。',
      ),
      item(
        '手术名称',
        any('手术名称', operation ? operation.name.replace(/术$/, '').slice(-2) : '术|操作'),
        1,
        '做的是什么手术？全称。',
      ),
      item(
        '麻醉和体位',
        any('麻醉和体位', '麻醉|全麻|局麻|腰麻|体位|平卧|仰卧|侧卧'),
        1,
        '麻醉方式、体位呢？',
      ),
      item(
        '术中所见',
        operation?.seen ?? any('术中所见', '见|探查|发现'),
        2,
        '进去以后看见了什么？这是记录的核心。',
        { more: '所见没说全，再想想。' },
      ),
      item(
        '主要步骤',
        file.care?.operation.steps ?? any('步骤', '步骤|然后|随后|切|缝|放'),
        2,
        '怎么做的？按顺序说主要步骤。',
        { more: '这一步之后呢？' },
      ),
      item('出血量', any('出血量', '出血|失血|ml|毫升'), 1, '出血多少？'),
      item(
        '标本和清点',
        any('标本和清点', '标本|病理|清点|纱布|器械|引流'),
        1,
        '标本送了吗？器械纱布清点呢？',
      ),
    ],
    nods: ['嗯。', '对。', '好，接着说。'],
    done: '可以，要点都全了。二十四小时内写完，写好让我签字。',
  }
}
