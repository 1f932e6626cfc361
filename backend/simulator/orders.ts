/** What a clause does with the thing that it names. */
export type Bidding = 'order' | 'hold' | 'prepare' | 'plan' | 'ask' | 'tell'

const HOLD = /别|不要|不用|不能|不给|不打|不可|不准|先不|暂不|暂时不|禁止|禁用|避免|停|暂缓/
const PREPARE =
  /准备|备好|备着|抽好|配好|备用|备.{0,2}支|预备|待命|放.{0,2}(旁边|手边|床头)|放着|(?<!腕)带(上|好|着|齐)(?!.{0,2}面罩)|我说.{0,3}再?用/
const PLAN =
  /^(一旦|等|必要时|(还是?)?(没|不)(有)?(好转|缓解|起来|上来|改善|效果?|见好)|不行(就|再))|^.{0,8}(如果|要是|万一)|(的话|以后再|之后再|再说)|(上不来|起不来|没(起来|好转|缓解|上来)|不(见好|缓解)|低|再(掉|降)|[不躺]住|不(了|下))就|(低于|高于|超过|不到|没到|没过|掉到|降到).{1,12}(就|再|的话)/
const ASK =
  /[?？]|吗$|呢$|多少|([一-鿿]{1,2})[不没]\1|怎么样|怎样|如何|多久|多长时间|怎么回事|什么(?!都)|哪|几(?!分钟(?!了))|有没有|要不要|该不该|是不是|需不需要|(推|打|用|上|给|做|查|抽|接|开|通知|联系|叫|来|到)了(没有?|吗)$|[了过好完]没(有)?$/
/** "能给他吸上氧吗" is an order all the same. */
const POLITE = /^(请(?!问)|麻烦|帮|能不能|能|可以|赶紧|快).{0,24}(吗|好吗|行吗|一下)?[?？]?$/
const TELL =
  /^我(来|捏|按|推)|^就说|会(升|降|加重|影响|引起)|还没(用|打|给|上)|我.{0,3}(重新|再|来)(调|定|开|算)|谁|方案|[得要该]改|考虑|怀疑|可能是|应该是|是因为|因为|引起|导致|由于|属于|过量|(打|用|吃|推)(多|过)了|(打|用|吃|推|喝|输)过(?!来|去)|早上|昨天|昨晚|刚才|之前|以前|平时|入院(时|前)|病史|过敏史(?!.*[记写标])|^(交班|(主任|老师|二线)[，,]?(您|你)?好)|已经(停|打|用|上|给|做|叫)了|(二线|主任|麻醉科?|上级|ICU|家属|他们).{0,4}[来到]了$|(肌注|静推|打)了?([两二三四]|\d+) ?(次|针)(?!.*[每再])/

/** The clauses of a line, each with its closing mark. */
export const clausesOf = (line: string): string[] =>
  line
    .normalize('NFKC')
    .split(/(?<=[,，。!！?？;；\n])(?!\d)|(?<=(?<!\d)\.)/)
    .map((clause) => clause.replace(/[,，。!！;；.\s]+$/, '').trim())
    .filter((clause) => /[^?？]/.test(clause))

/** What a clause says about the words found in it: carry it out, leave it, have it ready, or just a question. */
export function biddingOf(clause: string, at: number, length = 0): Bidding {
  const before = clause.slice(0, at)
  const after = clause.slice(at + length)
  if (
    HOLD.test(before.replace(/停(止|掉|用)?(药|液|输液|输注|掉|了)/g, '')) ||
    /^.{0,4}(别|先不|先停|停|暂停|不要|不用)|^[和跟、]?[一-鿿]{0,6}(都|也|全)(先)?(停|暂停|别打|不打|不用)(了|掉|用)?吧?$/.test(
      after,
    )
  )
    return 'hold'
  if (ASK.test(clause) && !(POLITE.test(clause) && !/多少|什么|哪|几/.test(clause))) return 'ask'
  if (PLAN.test(clause)) return 'plan'
  if (PREPARE.test(clause)) return 'prepare'
  return TELL.test(clause) ? 'tell' : 'order'
}
