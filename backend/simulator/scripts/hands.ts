import { any, colleague, item, type Maker } from './script'

export const procedure: Maker = (file) => {
  const operation = file.care.operation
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
        file.care.operation.steps ?? any('步骤', '步骤|然后|随后|切|缝|放'),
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
