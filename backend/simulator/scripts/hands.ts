/*
 * Builds the talk in which a trainee dictates the operation note and a senior listens for gaps.
 * The maker reads the operation out of the case file and returns the points to be dictated
 * together with a reply function. Questions are first matched against the operation itself; what
 * finds no answer there, and every plain statement, goes on to the replies made by staff.
 */
import { staff } from './colleagues'
import type { Item, Maker } from './script'

/** What an operation usually costs in blood, where nobody saw more. */
const lost = (seen: string) => /(\d+) ?(毫升|ml)/.exec(seen)?.[1] ?? '20'

/** Any two letters of an operation's name tell which one it was. */
const nameOf = (name: string) =>
  new RegExp(
    [...name.replace(/手术|检查|治疗|及/g, ' ')]
      .flatMap((_, at, all) => {
        // The last letter has no partner and a removed word leaves a space, so neither yields a
        // pair. "胆囊切除手术" gives 胆囊, 囊切 and 切除, and one of them in a sentence is enough.
        const pair = all.slice(at, at + 2).join('')
        return /^[一-鿿]{2}$/.test(pair) ? [pair] : []
      })
      .join('|'),
  )

export const procedure: Maker = (file, patient) => {
  const { operation } = file.care
  const seen = operation.seen.map(([label]) => label).join('，')
  // The meanings in "by" are split at spaces; rest is spread last, so it can replace what was set
  // before it.
  const item = (label: string, by: string, ask: string, rest: Partial<Item> = {}): Item => ({
    label,
    by: by.split(' ').filter(Boolean),
    ask,
    ...rest,
  })
  const says = staff(file, patient, {
    first: '你在台上看着的，先自己说，我来补。',
    opinion: () => '照规范写：看见什么写什么，没看见的不写。',
    fact: '病历上写的是：…。',
    hello: '好，口述吧，我听着。',
    unknown: '拿不准的先空着，问清楚了再写。',
    why: '你先说说你的理解，写完我给你讲。',
    after: {
      diagnosis: ['嗯，诊断就这么写。'],
      treatment: ['嗯，接着说步骤。'],
      ahead: ['对，术后这个要盯。'],
      story: ['术前情况简单带一句就行。'],
    },
  })
  return {
    opening: '好，下台了。趁还记得清楚，你把手术记录口述一遍，我听听漏了什么。',
    begins: true,
    items: [
      item('术前和术后诊断', 'op.diagnosis diagnosis', '先说术前、术后诊断。', {
        words: /诊断|术前|术后(?!眼压|恢复)/,
      }),
      item('手术名称', 'op.name', '做的是什么手术？全称。', {
        words: nameOf(operation.name),
      }),
      item('麻醉和体位', 'op.anaesthesia', '麻醉方式、体位呢？', {
        words: /麻|体位|[平侧俯仰]卧|[平侧]?躺|坐着|截石/,
      }),
      item('术中所见', 'op.seen', '进去以后看见了什么？这是记录的核心。', {
        words: /见|看到|探查|发现|流出|抽出|冒|颜色|积液|积血|肿得|粗得|全堵|没破|破口/,
        of: operation.seen,
        need: 2,
        more: '所见没说全，再想想。',
        react: '对，所见就这么写。',
      }),
      item('主要步骤', 'op.steps how', '怎么做的？按顺序说主要步骤。', {
        words:
          /切(开|断|下|掉)|缝|结扎|扎|夹|剪|剥|分离|冲洗|置入|放(了|置|根)|打(通|碎|孔)|扩|穿刺|止血|引流|复位|固定/,
        of: operation.steps,
        need: 2,
        more: '这一步之后呢？',
      }),
      item('出血量', 'op.blood', '出血多少？', { words: /出血|失血|出了.{0,6}血|血.{0,4}(没怎么|几乎没)出/ }),
      item('标本和清点', 'op.count', '标本送了吗？器械纱布清点呢？', {
        words: /标本|病理|送检|清点|纱布|器械|数过/,
      }),
    ],
    says: (said, memory) => {
      // What the trainee could look up himself, the teacher still remembers.
      if (said.meaning.startsWith('?')) {
        // While points are missing, the first one's question is the answer; leave to write comes
        // once the list is empty.
        if (/^(这样)?(行|可以|好)(了)?(吗|不|没|吧)/.test(said.text))
          return memory.missing[0]?.ask ?? '可以，写好找我签字。'
        // Has to stand before the subjects below: "引流要写吗" would otherwise get the answer about the
        // drain.
        if (/(要|用|该|需).{0,3}(写|记)(不|吗|上)|[写记]不[写记]/.test(said.text))
          return '要写，放了什么、做了什么都写清楚，没做的不写。'
        // Findings that mention "50ml" give 50 here, findings without such a figure give 20.
        if (/出血|失血/.test(said.text)) return `麻醉单上记的是 ${lost(seen)} 毫升。`
        if (/引流/.test(said.text)) return '手术单上有，放了就写上，没放就写未置引流。'
        if (/标本|病理/.test(said.text)) return '送了，单子是巡回护士填的，你核对一下。'
        if (/清点|纱布|器械/.test(said.text)) return '清点两遍，都对得上。'
        if (/麻醉|体位/.test(said.text)) return `${operation.anaesthesia}。`
        if (/看见|所见|见到|发现/.test(said.text)) return `${seen}。`
        if (/手术名称|全称|叫什么手术|什么手术/.test(said.text)) return `${operation.name}。`
        // A single step has no order to recite, so the list is told from two steps on.
        if (/步骤|先.*(还是|再)|怎么做|缝|线|层/.test(said.text))
          return operation.steps.length > 1
            ? `顺序是：${operation.steps.map(([label]) => label).join('，')}。`
            : '台上怎么做的就怎么写，记不清的问巡回护士，别编。'
        if (/多久|几点|时间/.test(said.text)) return '手术时间看麻醉单，开始和结束都要写上。'
      }
      return says(said, memory)
    },
    nods: ['对，接着说。', '嗯。', '好，接着说。'],
    cleared: '要点都全了。还有要补充的吗？',
    done: '可以，二十四小时内写完，写好让我签字。',
    open: '先到这儿吧。「…」你还没说，写的时候补上，写好让我签字。',
  }
}
