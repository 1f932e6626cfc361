import { mender } from './listener/sounds'
import { drugIn, gives } from './reports'

/** What is typed for short; "头孢停了换美罗培南" are two orders. */
const SHORT: readonly (readonly [RegExp, string])[] = [
  [/\bBP\b/gi, '血压'],
  [/\bHR\b/gi, '心率'],
  [/\bSp?O2\b/gi, '血氧'],
  [/\bNS\b/gi, '生理盐水'],
  [/\bGLU\b/gi, '血糖'],
  [/(?<=[一-鿿]) +(?=[一-鿿])/g, ','],
  [/停(了|掉|用)?(?=换|改)/g, '停了，'],
  [/(?<!\d)([,。!?;])(?=\d)/g, '$1 '],
  [/(?<=\d ?(?:mg|毫克|支)?)[几鸡机级]注/g, '肌注'],
  [/^(啊|嗯|哎|诶)[?？,，!！]+/, ''],
  [/药[听挺](?=了|掉|$|[,，。!！])/g, '药停'],
  [/(把|将)要(?=停|关|撤)/g, '$1药'],
  [/分[种中](?!心)/g, '分钟'],
  [/(?<![\d.])(0?\.\d+)(?=肾上腺素)/g, '$1毫克'],
  [/(?<=[,，])(请(?=快速|慢慢|缓慢)|还是(?=肌注|静推|\d))/g, ''],
  [/(?<=肌注|静推) ?(0?\.\d+)(?! ?(mg|毫|支|m|\d))/gi, '$1毫克'],
  [/心律(?=多少|几)/g, '心率'],
  [/(?<=肾上腺素|副肾) ?(0?\.\d+)(?! ?(mg|毫|支|m|\d))/gi, '$1毫克'],
  [/(?<=甲强龙|甲泼尼龙|地米|地塞米松|可的松|异丙嗪|苯海拉明) ?(\d+)(?! ?(mg|毫|支|m|g|克|\d))/gi, '$1毫克'],
  [/^((哦|啊|呃)?[,，]?(不对|错了|[写说打报]错了)[,，。!！ ]*)+(?=.{3})/, ''],
  // "先把药停了，行吗" orders it.
  [
    /((?:麻烦|帮|那就|先|再|接着|换上)[^,，。?？]{2,}?|\d ?(?:ml|mg|g|毫升|毫克|克|单位|支|升))[,，]?(?:可以|行|好|成)(?:吗|不|么|吧|不行|不好|不可以)(?:[?？]|(?=[,，。])|$)/g,
    '$1',
  ],
  [/(^|[,，。!！;；])(呃|嗯|等等|等一下|那个|辛苦了?|劳驾|麻烦(?!你|您)|护士)+[,，。.…!！ ]*/g, '$1'],
  // Said to somebody else.
  [/((我|你).{0,4}(跟|和|给|对).{0,6}(说|讲|解释)(一下|一声)?)[:：].*$/, '$1'],
]
/** What she hears though another word of the same sound was typed. */
const heard = mender(
  '肾上腺素 去甲肾上腺素 生理盐水 盐水 肌注 静推 静滴 吸氧 氧气 吸痰 吸个痰 停药 换药 血压 血糖 血氧 血样多 电解质 异丙嗪 沙丁胺醇 地塞米松 苯海拉明 葡萄糖 快滴 快点滴 咳血 量一下 留观 过敏 坐起来 心电图 监护室 平卧 按压 除颤 胺碘酮'.split(
    ' ',
  ),
  new Set(),
)

export const spelledOut = (line: string) =>
  SHORT.reduce((all, [short, long]) => all.replace(short, long), heard(line.normalize('NFKC')))

/** "那就0.5毫克肌注吧", "是500": of what was spoken about last. */
const DOSE =
  /^(?!就)(?:那|就|再|又|来|是|对|打|推|给|用|先)*((?:\d+(?:\.\d+)?|[半一两](?= ?(?:支|片|毫克|瓶|袋))) ?(?:mg|ml|毫克|毫升|支|片)?(?![\d一-鿿]{0,2}(?:分钟|小时|点|次|个|号|岁|床|公斤|升|度|℃|焦))[^\d]{0,12})$/i
const ANOTHER = /^(那|请|麻烦)*再(来|打|推|给|肌注|用|注射|抽)一?(次|针|支)(放着|备着)?$/
/** Has been got ready, or was asked about. */
const GO = /^(那|还是|就|现在|马上|快)*(打|推|用|给)(上|吧|药|进去)*$/

interface Spoken {
  /** The drug that was got ready last. */
  ready: string
  /** What was spoken about last, drug or fluid. */
  about: string
  /** It has been given. */
  given: boolean
}
/** "打！", "0.5，肌注" with the drug that it is about. */
export function inFull(clause: string, { ready, about, given }: Spoken) {
  const drug = drugIn(about)
  const meant = ready || (given ? '' : drug)
  if (meant && GO.test(clause)) return meant + clause.replace(/^(那|还是|就)+/, '')
  if (drug && ANOTHER.test(clause)) return drug + clause
  const dose = DOSE.exec(clause)?.[1]
  if (!dose || gives(clause) || !about || (drug && Number.parseFloat(dose) >= 50)) return clause
  return about + dose.replace(/^([\d.]+)(?![\d. ]*(mg|ml|毫|支|片))/i, drug ? '$1毫克' : '$1')
}
