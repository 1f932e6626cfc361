/*
 * Answers remarks that aren't questions about the illness, by looking up their meaning in an
 * ordered table. Both lookups scan from the top and take the first row that fits, so the order of
 * the rows is part of the logic: rows for a mood stand above the general one, and dotted headings
 * above their bare parent. The caller owns the reacted set and has to pass the same one through a
 * whole conversation, since it is the only record of which one-time rows are spent.
 */
import type { CommStyle, Emotion, Patient } from './case'

/**
 * The set of spent rows holds these very arrays and compares them by identity. Copying a row's
 * array, or sharing one between two rows, would break the bookkeeping.
 */
type Lines = readonly string[]
/**
 * A heading also matches everything below its point: advise takes any advise.something that no
 * earlier row has claimed. A new dotted row therefore has to stand above its parent.
 */
interface Reaction {
  /** Heading of talk/acts.txt, or its part up to the point. */
  to: string
  /**
   * Alternative wordings of one reaction. The lookups return the whole list and leave the choice
   * to the caller.
   */
  says: Lines
  /** A later line of the same kind gets the next reaction that fits. */
  once?: boolean
  /**
   * Compared with both the emotion and the manner of speaking. A patient may fit two rows this
   * way, and the upper one wins: someone fearful with low literacy always gets the fearful row for
   * order, and never reaches the one below it.
   */
  only?: Emotion | CommStyle
}

/** What a person says to whatever isn't a question about the illness. The first that fits counts. */
const REACTIONS: readonly Reaction[] = [
  { to: 'spared', only: 'depressed', says: ['哦……那就好。'] },
  { to: 'spared', says: ['那就好，我还真怕这个。', '哎，那我就放心了。'] },
  { to: 'operate', once: true, only: 'irritable', says: ['开刀？没别的法子了？'] },
  { to: 'operate', once: true, says: ['啊，还得开刀？风险大不大？', '要动手术啊……没有别的办法了吗？'] },
  { to: 'operate', says: ['那……您给我安排吧。', '行，该做就做，听您的。'] },
  {
    to: 'admit',
    once: true,
    says: ['要住院啊？那我得跟家里说一声。大概住几天？', '得住院？行吧，听您的。'],
  },
  { to: 'admit', says: ['好，我这就去办。', '行，住就住吧。'] },
  { to: 'verdict', once: true, only: 'denial', says: ['不会吧，我身体一向好得很。您没弄错吧？'] },
  { to: 'verdict', once: true, only: 'fearful', says: ['啊……那我会不会有危险？', '真的啊？您别吓我。'] },
  { to: 'verdict', once: true, only: 'depressed', says: ['哦……那还治得好吗？'] },
  { to: 'verdict', once: true, only: 'irritable', says: ['那还等什么，赶紧给我治啊。'] },
  { to: 'verdict', once: true, says: ['啊？这个严重吗？能治好吧？', '哦……那得怎么治？'] },
  { to: 'verdict', says: ['嗯，我明白了，那接下来怎么办？', '哦，是这样啊。'] },
  { to: 'order', only: 'denial', once: true, says: ['非得查吗？我觉得没那么严重。'] },
  {
    to: 'order',
    only: 'fearful',
    says: ['好……这个检查疼不疼啊？', '还要查这个啊，是不是怀疑什么不好的？', '嗯……您能陪着我吗？'],
  },
  { to: 'order', only: 'irritable', says: ['行行行，查就查，能快点出结果吗？', '又要查？行吧。'] },
  { to: 'order', only: 'depressed', says: ['嗯……好。', '……行，查吧。'] },
  { to: 'order', once: true, only: 'low_literacy', says: ['中。在哪儿做啊？我不认得路。'] },
  { to: 'order', says: ['行，我这就去查。', '好，您开单子吧。', '查一查也放心。'] },
  { to: 'treat', only: 'irritable', says: ['那就快点吧。'] },
  { to: 'treat', only: 'fearful', says: ['好……会不会疼啊？'] },
  { to: 'treat', says: ['好，您看着办，能舒服点就行。', '嗯，听您的安排。'] },
  { to: 'examine', only: 'fearful', says: ['好……您轻点。', '嗯……疼的话我跟您说。'] },
  { to: 'examine', says: ['好，您查吧。', '行，您看。'] },
  { to: 'advise.fast', says: ['好，我不吃也不喝，等您通知。', '行，那我先饿着。'] },
  { to: 'advise.food', says: ['好，以后吃东西我注意。', '行，该忌口的我忌口。'] },
  { to: 'advise.drink', says: ['好，我多喝点水。', '嗯，水我多喝。'] },
  { to: 'advise.rest', only: 'irritable', says: ['我也想歇，活儿谁干啊？行吧。'] },
  { to: 'advise.rest', says: ['好，我这几天好好歇着。', '行，我不乱动，多休息。'] },
  { to: 'advise.quit', once: true, says: ['行，为了身体，我试试。', '唉，我尽量吧，不好戒。'] },
  { to: 'advise.quit', says: ['嗯，我记着呢，少碰。'] },
  { to: 'advise.drug', says: ['好，我按您说的吃药。', '行，药我不乱吃，听您的。'] },
  { to: 'advise.return', says: ['好，不对劲我马上来。', '行，到时候我过来。'] },
  { to: 'advise', says: ['好，我记住了，照您说的做。', '嗯，我注意着点。'] },
  { to: 'offer.water', says: ['不用了，谢谢您。', '不麻烦了，您忙您的。'] },
  { to: 'offer.rest', says: ['没事，我还撑得住，您接着问吧。', '谢谢您，我这样就行。'] },
  { to: 'offer', says: ['不用不用，谢谢您。', '谢谢，先不用。'] },
  { to: 'comfort.feel', only: 'irritable', says: ['可不是嘛。'] },
  { to: 'comfort.feel', only: 'depressed', says: ['……嗯。谢谢您，还有人愿意听我说。', '……是挺难的。'] },
  { to: 'comfort.feel', only: 'denial', says: ['还行吧，也没那么难受。'] },
  { to: 'comfort.feel', says: ['是啊，真是受罪。谢谢您。', '可不是嘛，折腾得够呛。'] },
  { to: 'comfort', only: 'anxious', says: ['听您这么说我踏实多了。', '哎，好，谢谢您。'] },
  { to: 'comfort', only: 'depressed', says: ['嗯……谢谢大夫。', '……好。'] },
  { to: 'comfort', only: 'fearful', says: ['嗯，有您在我就没那么怕了。', '好，我听您的。'] },
  { to: 'comfort', once: true, only: 'irritable', says: ['行吧，您也辛苦，刚才我态度不好。'] },
  { to: 'comfort', only: 'irritable', says: ['没事，您接着问吧。'] },
  { to: 'comfort', only: 'denial', says: ['我本来也不担心。', '嗯，那您看看吧。'] },
  { to: 'comfort', says: ['好，谢谢大夫。', '嗯，有您这话就行。'] },
  { to: 'privacy', says: ['那……行，您问吧，我照实说。', '好，那我就放心说了。'] },
  { to: 'follows', only: 'low_literacy', says: ['大概明白了，您说得挺清楚。'] },
  { to: 'follows', says: ['嗯，明白了。', '嗯，记住了。'] },
  { to: 'discuss', says: ['好，我跟家里说一声。', '行，我这就给家里打电话。'] },
  { to: 'news.good', only: 'anxious', says: ['真的啊？那太好了，我这心总算放下了。'] },
  { to: 'news.good', says: ['那就好，我放心多了。', '哎，那太好了，谢谢大夫。'] },
  { to: 'news.bad', only: 'fearful', says: ['啊……是不是很不好？', '您直说吧，我受得住。'] },
  { to: 'news.bad', only: 'irritable', says: ['那到底是什么毛病？您直说。'] },
  { to: 'news.bad', only: 'depressed', says: ['哦……我就知道。'] },
  { to: 'news.bad', only: 'denial', says: ['会不会弄错了？我没觉得有多重。'] },
  { to: 'news.bad', says: ['啊，那要紧吗？该怎么办？', '严重吗？您跟我说说。'] },
  { to: 'news', only: 'fearful', says: ['怎么样……您别吓我。'] },
  { to: 'news', says: ['怎么样？是什么问题啊？', '出来了？您给我说说。'] },
  { to: 'wait', only: 'irritable', says: ['还要等啊……您快点。'] },
  { to: 'wait', says: ['好，不着急。', '没事，您忙。'] },
  { to: 'doubt', only: 'elderly_vague', says: ['应该是吧，岁数大了，记不太准。'] },
  { to: 'doubt', only: 'irritable', says: ['我自己的身子我还能不知道？'] },
  { to: 'doubt', says: ['真的，我骗您干什么。', '嗯，是这样的。'] },
  { to: 'chat', only: 'irritable', says: ['您能不能问点正经的？我这儿难受着呢。'] },
  {
    to: 'chat',
    says: ['呵呵，大夫，我现在可没心思想这个。', '还行吧。大夫，咱们还是说说我这病吧。'],
  },
  { to: 'consent', only: 'fearful', says: ['行……您慢着点。'] },
  { to: 'consent', only: 'irritable', says: ['行，快点就行。'] },
  { to: 'consent', says: ['行，听您的。', '好，我配合。'] },
  { to: 'farewell', says: ['好，谢谢大夫。', '麻烦您了，大夫。'] },
  { to: 'thanks', says: ['应该的，是我麻烦您了。', '没事，大夫。'] },
  { to: 'focus', says: ['哦，好好，我说重点。'] },
  { to: 'greet', says: ['您好，大夫。'] },
  { to: 'introduce', says: ['您好，大夫。'] },
  { to: 'rude', only: 'depressed', says: ['……对不起，给您添麻烦了。'] },
  { to: 'rude', says: ['您这是什么态度啊？我是来看病的。', '……您别这么说话行吗？'] },
  { to: 'machine', says: ['大夫您可别逗我了，我正难受着呢。', '啊？您说的这些我听不懂，我就是来看病的。'] },
  { to: 'askIllness', says: ['这我哪知道啊，就是来找您看的。', '我要是知道就不来了，得您说。'] },
  { to: 'tell', says: ['嗯，我知道了。', '好，听您的。', '哦，好。'] },
]

/** What only somebody in this mood, or of this kind, says to it. */
export function moody(meaning: string, { emotion, comm_style }: Patient, reacted: Set<Lines>): Lines | null {
  // There is no exemption here for rows without a mood, as there is in reactTo, so general rows
  // are passed over as long as the patient has both traits set.
  const found = REACTIONS.find(
    ({ to, only, says }) =>
      (meaning === to || meaning.startsWith(`${to}.`)) &&
      (only === emotion || only === comm_style) &&
      !reacted.has(says),
  )
  // Spends this row alone. A fearful patient gets the frightened line for the first verdict and
  // null for the second, as no other verdict row is meant for that mood. General one-time rows
  // under the same heading remain open to reactTo.
  if (found?.once) reacted.add(found.says)
  // Null tells the caller that the mood adds nothing, so it can fall back on something else.
  return found?.says ?? null
}

/** The reaction to a clause. `reacted` remembers what was said once. */
export function reactTo(meaning: string, { emotion, comm_style }: Patient, reacted: Set<Lines>): Lines {
  // A row without a mood suits everybody. The check against reacted covers all rows, but only
  // those marked once are ever put into the set here, so the others can be repeated without limit.
  const fits = ({ to, only, says }: Reaction) =>
    (meaning === to || meaning.startsWith(`${to}.`)) &&
    (!only || only === emotion || only === comm_style) &&
    !reacted.has(says)
  // For operate, an irritable patient first gets the row asking for another way. The next time
  // both one-time rows are spent, and the search falls through to the third row, which agrees.
  const found = REACTIONS.find(fits)
  // An empty list means that the table has no row for this meaning. Callers must allow for it
  // before picking a line.
  if (!found) return []
  // Whoever has heard the news once isn't surprised by it again, whatever the words.
  if (found.once) for (const { to, once, says } of REACTIONS) if (once && to === found.to) reacted.add(says)
  // The heading is compared exactly when rows are spent, so using up advise.quit leaves every
  // other kind of advice alone. Rows for other moods under the same heading are spent too.
  return found.says
}

/**
 * A question that wasn't understood is never denied: the trainee would learn a false history.
 * The second time the patient asks for other words.
 */
export const puzzled = (times: number) => (times ? '我没太听明白，您换个说法？' : '您是问哪方面？')
