import type { CaseFile } from './case'
import { elapsed } from './spans'
import type { Facet, Topic } from './topics'

/** What somebody says of a side of an illness that they never thought about. */
export const FACET_NONE: Record<Facet, string> = {
  onset: '就这阵子的事，具体哪天记不准了。',
  pace: '慢慢来的，不是一下子。',
  trigger: '想不起来有什么特别的，好好的就这样了。',
  site: '具体哪一点我也指不准。',
  character: '说不好，就是难受。',
  severity: '说不准，反正挺难受的。',
  radiation: '没有，就这一块儿。',
  pattern: '说不准，时轻时重吧。',
  worse: '没发现什么时候特别重。',
  relief: '没见好多少。',
  course: '差不多，没见好。',
  treatment: '没有，就直接来了。',
  effect: '吃了也没见怎么好。',
  called: '叫什么我说不上来。',
  quit: '戒过两回，没戒成。',
  colour: '没太留意。',
  amount: '没数过，说不准。',
  eating: '跟吃东西好像没关系。',
  moving: '跟活动关系不大。',
  breathing: '喘气倒没什么影响。',
  posture: '躺着坐着都差不多。',
  night: '夜里跟白天差不多。',
}

/** The same for single facts; what is missing here is told by the fact itself. */
export const FACT_NONE: Partial<Record<Facet, string>> = {
  onset: '具体什么时候记不准了。',
  treatment: '当时怎么治的，我说不上来了。',
  effect: '说不上来管不管用。',
}

/** How fast an illness came that has lasted as long as the complaint says. */
export function pace({ complaint }: CaseFile) {
  const hours = elapsed(complaint) ?? 0
  if (/发作|阵发/.test(complaint)) return '说犯就犯，一下子就来了。'
  if (hours <= 24) return '挺突然的，说来就来了。'
  return hours < 100 ? '头一天还行，很快就重起来了。' : FACET_NONE.pace
}

/** Where a pain can have spread to, by the symptom it would be there. */
export const PLACES: Partial<Record<Topic, RegExp>> = {
  backPain: /背|腰/,
  chestPain: /胸|心口/,
  stomachache: /肚子|小腹/,
  legPain: /腿|脚/,
  headache: /头/,
  neckStiff: /脖子/,
  toothache: /牙|下巴/,
  numb: /麻/,
}
/** Words by which an answer about what helps or harms also tells of this side. */
export const TOLD_BY: Partial<Record<Facet, RegExp>> = {
  eating: /吃|饭|饿/,
  moving: /[一走活]动|走|爬|干活|搬|使劲|用力/,
  breathing: /咳|喷嚏|吸气|喘气|呼吸/,
  posture: /躺|坐|弯|翻身|蜷|站/,
  night: /夜|晚上|睡/,
}

const NUMBER = '[一两二三四五六七八九十几半多\\d]'
/** Words by which any sentence about a thing tells this side of it. */
export const TELLS: Partial<Record<Facet, RegExp>> = {
  onset: new RegExp(
    `${NUMBER}+来?个?多?(年|月|天|个?小时|个?钟头|礼拜|星期|周|岁)(多|来)?(了|前|$|，|。)|前[年天些]|去年|小时候|从小|出头|来岁|昨[天晚]|今早|今天|上(个?礼拜|周|个?月|大学)|年轻`,
  ),
  amount: new RegExp(`${NUMBER}+多?(次|回|趟|口|片|包|根|斤|两|瓶|粒|盅|杯|壶|顿|支|遍)|半斤|大半包|天天`),
  treatment: /自己(就)?好|缓过来|过去了|[吃喷输喂抹贴滴含]了?.{0,4}[药片针液]|手术|支架|打针|住院|没管|没治/,
  site: /左|右|上面|下面|中间|两边|两只|两条/,
  colour: /[黄白黑红绿清]的|发[黄白黑红]|浑|黄得|血/,
  pattern: /一阵|一直|天天|偶尔|每|老是|经常|一到|一年|一个月/,
  course: /变[了得黄白红]|越来越|好点|好多了|轻了|重了|后来/,
}
