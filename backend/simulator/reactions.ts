import type { Act } from './acts'
import type { CommStyle, Emotion, Patient } from './case'
import type { Heard } from './listen'

type Lines = readonly string[]
interface Reaction {
  to: Act | 'verdict'
  says: Lines
  /** A later line of the same kind gets the next reaction that fits. */
  once?: boolean
  only?: Emotion | CommStyle
}

/** What a person says to lines that ask nothing about the illness. The first that fits counts. */
const REACTIONS: readonly Reaction[] = [
  { to: 'spared', says: ['那就好，我还真怕这个。', '哎，那我就放心了。'] },
  { to: 'operate', once: true, says: ['啊，还得开刀？风险大不大？', '要动手术啊……没有别的办法了吗？'] },
  {
    to: 'admit',
    once: true,
    says: ['要住院啊？那我得跟家里说一声。大概住几天？', '得住院？行吧，听您的。'],
  },
  { to: 'verdict', once: true, only: 'denial', says: ['不会吧，我身体一向好得很。您没弄错吧？'] },
  { to: 'verdict', once: true, only: 'fearful', says: ['啊……那我会不会有危险？', '真的啊？您别吓我。'] },
  { to: 'verdict', once: true, only: 'depressed', says: ['哦……那还治得好吗？'] },
  { to: 'verdict', once: true, only: 'irritable', says: ['那还等什么，赶紧给我治啊。'] },
  { to: 'verdict', once: true, says: ['啊？这个严重吗？能治好吧？', '哦……那得怎么治？'] },
  { to: 'order', once: true, only: 'denial', says: ['非得查吗？我觉得没那么严重。'] },
  { to: 'order', once: true, only: 'fearful', says: ['好……这个检查疼不疼啊？'] },
  { to: 'order', once: true, only: 'irritable', says: ['行行行，查就查，能快点出结果吗？'] },
  { to: 'order', once: true, only: 'low_literacy', says: ['中。在哪儿做啊？我不认得路。'] },
  { to: 'order', says: ['行，我这就去查。', '好，您开单子吧。', '查一查也放心。'] },
  { to: 'treat', says: ['好，您看着办，能舒服点就行。', '嗯，听您的安排。'] },
  { to: 'examine', says: ['好，您查吧。', '行，要躺下吗？'] },
  { to: 'advise', says: ['好，我记住了。', '嗯，我回去照您说的做。'] },
  { to: 'comfort', only: 'anxious', says: ['听您这么说我踏实多了。', '哎，好，谢谢您。'] },
  { to: 'comfort', only: 'depressed', says: ['谢谢您，还有人愿意听我说。', '嗯……谢谢大夫。'] },
  { to: 'comfort', only: 'fearful', says: ['嗯，有您在我就没那么怕了。', '好，我听您的。'] },
  { to: 'comfort', once: true, only: 'irritable', says: ['行吧，您也辛苦，刚才我态度不好。'] },
  { to: 'comfort', only: 'irritable', says: ['没事，您接着问吧。'] },
  { to: 'comfort', only: 'denial', says: ['我本来也不担心。', '嗯，那您看看吧。'] },
  { to: 'comfort', says: ['好，谢谢大夫。', '嗯，有您这话就行。'] },
  { to: 'privacy', says: ['那……行，您问吧，我照实说。'] },
  { to: 'results', says: ['之前没查过，单子都得您开。'] },
  { to: 'follows', only: 'low_literacy', says: ['大概明白了，您说得挺清楚。'] },
  { to: 'follows', says: ['嗯，明白了。', '嗯，记住了。'] },
  { to: 'discuss', says: ['好，我跟家里说一声。', '行，我这就给家里打电话。'] },
  { to: 'news', only: 'fearful', says: ['啊……是不是很不好？', '您直说吧，我受得住。'] },
  { to: 'news', says: ['怎么样？是什么问题啊？', '严重吗？您跟我说说。'] },
  { to: 'wait', says: ['好，不着急。', '没事，您忙。'] },
  { to: 'urge', says: ['我尽量吧，戒过两回都没成。', '行，为了身体，我试试。'] },
  { to: 'doubt', only: 'elderly_vague', says: ['应该是吧，岁数大了，记不太准。'] },
  { to: 'doubt', only: 'irritable', says: ['我自己的身子我还能不知道？'] },
  { to: 'doubt', says: ['真的，我骗您干什么。', '嗯，是这样的。'] },
  { to: 'chat', only: 'irritable', says: ['您能不能问点正经的？我这儿难受着呢。'] },
  {
    to: 'chat',
    says: ['呵呵，大夫，我现在可没心思想这个。', '还行吧。大夫，咱们还是说说我这病吧。'],
  },
  { to: 'farewell', says: ['好，谢谢大夫。', '麻烦您了，大夫。'] },
  { to: 'thanks', says: ['应该的，是我麻烦您了。', '没事，大夫。'] },
  { to: 'greet', says: ['您好，大夫。'] },
  { to: 'introduce', says: ['您好，大夫。'] },
]

/** The reaction to a line, if it calls for one. `reacted` remembers what was said once. */
export function reactTo(heard: Heard, { emotion, comm_style }: Patient, reacted: Set<Lines>): Lines | null {
  const fits = ({ to, only, says }: Reaction) =>
    (to === 'verdict' ? heard.verdict : heard.acts.includes(to)) &&
    (!only || only === emotion || only === comm_style) &&
    !reacted.has(says)
  const found = REACTIONS.find(fits)
  if (!found) return null
  // Whoever has heard the news once isn't surprised by it again, whatever the words.
  if (found.once) for (const { to, once, says } of REACTIONS) if (once && to === found.to) reacted.add(says)
  return found.says
}

/**
 * A question that wasn't understood is never denied: the trainee would learn a false history.
 * The second time the patient asks for other words.
 */
export const puzzled = (times: number) => (times ? '我没太听明白，您换个说法？' : '您是问哪方面？')
