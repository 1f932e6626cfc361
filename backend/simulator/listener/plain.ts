import { table } from './lines'

const SAME = new Map(table('same.txt', '=').flatMap(([word, others]) => others.map((other) => [other, word])))
const OTHERS = new RegExp([...SAME.keys()].sort((one, other) => other.length - one.length).join('|'), 'g')
/** Said before a question without changing it. */
const LEAD =
  /^(请问|问一下|想问下|想问一下|我问你|我再问一下|那个|那么|那你|那(?![次时天年会回边里种药些])|嗯+|哦+|啊|好的|好吧|好(?=[你我那先请])|对了|另外|还有就是|就是说|就是|你(?![妈爸家哥姐弟妹父母爱])|大爷|大妈|大娘|老哥|老弟|老兄|小兄弟|大兄弟|小哥|小妹|妹子|大姨|大伯|婆婆|阿婆|婶子|阿姨|叔叔|大叔|大哥|大姐|师傅|老师|先生|女士|姑娘|小伙子|老人家|宝宝|小朋友|老爷子|老太太|(奶奶|爷爷)(?=你))+(?=.{2})/
const FRAMES = /^(有|是|会|能|要|可以|需要|愿意|该|想)$/

/** The same words whoever says them: "咋个疼法？" and "怎么个痛法". */
export const plain = (text: string) =>
  text
    .normalize('NFKC')
    .toLowerCase()
    .replace(/(?<=[一-鿿])(?<![憋闷噎])得慌/g, '')
    .replace(OTHERS, (word) => SAME.get(word) ?? word)

/** A clause as a table can compare it: one form for each way of asking yes or no. */
export function formed(clause: string) {
  let asks = false
  const question = () => ((asks = true), '')
  let text = clause
    .replace(LEAD, '')
    .replace(/[啊呀哦呗哈啦噢喔诶欸哇]+$/, '')
    .replace(/有无|是否有|有没有/g, () => question() + '有')
    .replace(/是否|是不是/g, () => question() + '是')
    .replace(/(?<=([一-鿿])[一-鿿]{1,2})[不没]\1$/, question)
    .replace(/([一-鿿]{1,2})(?:还是)?[不没]\1/g, (_, verb: string) => question() + verb)
    .replace(/(?<=.)(吗|(?<![怎什这那多])么|嘛|没有|没|不|否|不成|不行)$/, question)
  if (FRAMES.test(text)) asks = false
  return asks ? `${text}吗` : text
}
