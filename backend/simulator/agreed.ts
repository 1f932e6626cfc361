import { clausesOf } from './orders'
import { asks } from './scripts/meaning'
import { retold } from './wording'

/** "…，行吗？" at the end of a request. */
const POLITELY =
  /[，,]?(你看|您看)?(这样)?((?<!就|也|都)(行|好|成|可以)(不(行|好|成|可以)?|吗|么|吧|没)?|要得不?|中不中?|得不得)[?？。]?$|(?<=(能|可以|帮).{3,})吗[?？]?$|(?<=[你您].*(一下|一次|一声|问问|看看))[?？]$/
/** "你帮我问一声", "晚上你去看看": what the other one is to do. */
const TASK =
  /(你|您)(能|可以|方便的话|有空|聊天的时候|接班(以?后)?|接着|过.{1,5}(小时|分钟)|也|再|先|就|晚上|夜里|等会儿?|一会儿|待会儿?|今晚|接班后?|过去|去|来|帮(我|忙)?|替我|给他|给她|跟他|跟她|跟家属|叫护士|让护士|电脑上|多|随时|主要|重点){0,5}(盯|看|瞅|瞧|听|抽|收|接|约|留意|注意|记|问|催|追|跟|打(?!算)|量|测|查|帮|叫|喊|提醒|安排|劝|说一|说说|讲|拿|送|翻|点开|核|安慰|解释|拦|陪|补)|[你您].*记得|(?<!有)的话(就|先)?(别|不要|马上|直接|赶紧|立刻)|^直接(推|送)|得盯着$|^(那|就|还有|对了|麻烦|记得|千万|今晚|夜里|晚上)*(别(?!的|人|处|说|怕|急|担心)|盯|拦|留意|小心|当心|提醒|重点(看|盯)|主要(看|盯))/
/** "低于92叫二线", "越来越疼就喊人" */
const LIMIT =
  /(低于|高于|超过|不到|掉到|过了?|大于|小于|越来越|一旦|要是|如果|万一|或者|有)[^，]*(叫|喊|找|报|通知|打电话|联系|处理|推过去|当心|小心)/
/** What it hangs on stands before it. */
const STARTS =
  /^(如果|要是|万一|一旦|每[\d一二两半]?.{0,2}(小时|分钟)|他要是|她要是|夜里.{0,2}要是|今晚(主要|重点))/
const OPENS = /^(那么?|就|哦|啊|对了|还有|另外|然后|嗯|行|好的?|麻烦|辛苦你?|劳烦|请|记得|记住|千万)+(?=.{2})/

/** "拖久了怕穿孔" */
const WHY = /怕|可能|容易|^(他|她).*(着急|担心)/
/** More than that nobody says back word for word. */
const LONGEST = 34

/** What somebody is told to do, in his own words: "你夜里看血氧，低于92叫我" → "好，我夜里看血氧，低于92叫你。" */
export function agreed(line: string) {
  const polite = POLITELY.exec(line)?.index ?? line.length
  const clauses = clausesOf(line.slice(0, polite))
  const isTask = (clause: string) => !asks(clause) && (TASK.test(clause) || LIMIT.test(clause))
  const task = clauses.findIndex(isTask)
  if (task < 0) return null
  const starts = clauses.findIndex((clause) => STARTS.test(clause))
  const told = clauses.slice(starts < 0 ? task : Math.min(task, starts))
  while (told.length > 1 && WHY.test(told.at(-1)!) && !isTask(told.at(-1)!)) told.pop()
  if (told.some((clause) => asks(clause))) return null
  // "别戴外科口罩就进去了" nobody says back.
  const plain = told.filter((clause) => !/别.+就.+了.?$/.test(clause))
  if (!plain.some(isTask)) return null
  const said = plain
    .map((clause) =>
      retold(
        clause
          .replace(OPENS, '')
          .replace(/^(需要|你看|您看)(?=.{2})|千万|我们(?=主任|二线|科)|方便的话|(?<=[你您])(能|可以)/g, '')
          .replace(/别(?=光|只|就)/, '不能')
          .replace(/(?<![特个分])别(?!的|人)/, '不')
          .replace(/(啊|哈|吧|呗|哦|呀|嘛|喽)$/, ''),
      )
        .replace(/(也|都)?得盯着$/, '我盯着')
        .replace(/要处理/, '我马上处理'),
    )
    .join('，')
  if (said.length > LONGEST) return null
  const whose = !said.includes('我') && /^(盯|拦|留意|小心|当心|提醒)/.test(said) ? '我' : ''
  return `${polite < line.length ? '行' : '好'}，${whose}${said}。`
}
