/*
 * Builds two talks: a relative is won over to an operation, and a patient, or a child's mother, is
 * sent home with instructions. Each maker returns the points the trainee must cover and a reply
 * function that closes over the case. The reply function goes from particular wordings to the
 * meaning of the line and ends in the shared feelings, where null means that nothing fits. The
 * first missing point supplies the next question, so many answers lead the trainee on to what he
 * left out. Point labels double as keys for looking up what was told, so both places must be
 * changed together.
 */
import type { CaseFile, Patient } from '../case'
import { hash } from '../dice'
import { recall } from '../recall'
import { shares } from '../wording'
import { he, history, ofHim, reading } from './knowledge'
import { asked, type Item, type Maker, type Memory, type Said } from './script'

/** Who waits outside, where the case doesn't say it. */
function kin({ id, age }: Patient, file: CaseFile) {
  if (file.child) return '妈妈'
  // A relative named in the case file goes before any guess by age, but after the rule that a
  // child comes with the mother.
  if (file.care.relative) return file.care.relative.who
  if (age < 26) return '妈妈'
  // Ages 26 to 61 bring 爱人; from 62 on the hash of the id decides, odd for 女儿 and even for 儿子.
  return age < 62 ? '爱人' : hash(id) % 2 ? '女儿' : '儿子'
}

/** Relatives speak of the patient, whoever that is this time. */
function about(text: string, patient: Patient) {
  const man = patient.gender === '男'
  // Pronouns are set first, then the parent: for a man "我妈" turns into "我爸".
  return ofHim(text, patient)
    .replace(/我[爸妈]/g, man ? '我爸' : '我妈')
    .replace(/我(奶奶|姥姥)/g, man ? '我奶奶' : '我姥姥')
}

/**
 * An empty "by" ends up as an empty list, because split(' ') would leave one empty string that the
 * filter drops.
 */
const item = (label: string, by: string, ask: string, rest: Partial<Item> = {}): Item => ({
  label,
  by: by.split(' ').filter(Boolean),
  ask,
  ...rest,
})

/** What everybody says who came for somebody he is worried about. */
function feelings({ text, meaning }: Said, { choose, asked: question }: Memory): string | null {
  switch (meaning) {
    case '?':
      return '这个我也说不好，听您的。'
    // Repeats the question last put to the trainee, if there was one.
    case '?again':
      return question ? `我是说，${question}` : '您说您的，我听着呢。'
    case 'comfort':
      return choose(['谢谢您，医生，我就是心里没底。', '嗯，有您这话我踏实点。'])
    case 'money':
      return '钱的事我们想办法，先治病要紧。'
    case 'odds':
      return '哦，那还好一点。'
    // Danger is tested before relapse, so a line that names both gets the frightened answer.
    case 'recovery':
      if (/严重|危险|穿孔|加重|更重|坏/.test(text)) return '这么严重啊……'
      return /犯|复发/.test(text) ? '还会再犯啊……那以后得小心。' : '那就好，能恢复就行。'
    case 'news':
      return '啊？那要不要紧啊？'
    case 'thanks':
      return '应该的，辛苦您了。'
    case 'greet':
    case 'introduce':
      return '医生您好。'
    case 'unsure':
      return '那您帮我问清楚，行吗？'
    case 'wait':
      return '好，我等您。'
    case 'no':
      return '哦，这样啊。'
    case 'rude':
      return '您这是什么态度？我们是来看病的。'
  }
  return null
}

export const informedConsent: Maker = (file, patient) => {
  const { care } = file
  const { operation } = care
  const who = kin(patient, file)
  const him = he(patient)
  const spoken = (text: string) => about(text, patient)
  const knows = care.relative?.knows ?? []
  // Ties the case file's words for a habit to the topics under which the patient's own history
  // keeps them.
  const HABITS: Record<string, 'smoking' | 'alcohol'> = { 抽烟: 'smoking', 喝酒: 'alcohol' }

  /** First what the case file lets this relative say, then whatever the patient knows of himself. */
  function known(text: string) {
    // "以前" alone names nothing: then the patient's own history knows better.
    const own = knows.find(([, words]) => new RegExp(words).exec(text)?.[0].replace(/以前|身体|既往/, ''))
    const habit = HABITS[own?.[0] ?? '']
    // The relative's line about smoking or drinking is dropped when the patient's history denies
    // the habit, so the two never contradict each other here. The question then goes on to that
    // history.
    if (own && !(habit && recall(file, patient, habit).absent)) return spoken(own[2])
    const fact = history(file, patient, text)
    if (!fact) return null
    // A symptom is passed on as hearsay, "他跟我说，…". A mother speaks of her child's directly, and so
    // does anyone of a symptom that is absent.
    return fact.symptom && !fact.absent && !file.child ? `${him}跟我说，${fact.text}` : fact.text
  }

  const says = (said: Said, memory: Memory): string | null => {
    const { text, meaning } = said
    const { missing } = memory
    // Undefined once nothing is missing, which is why the answers below carry a fallback.
    const next = missing[0]?.ask
    // Stands before the switch because a question about paperwork may come under any question
    // meaning.
    if (meaning.startsWith('?') && /押金|手续|交了|办了/.test(text)) return '手续都办好了，您安排就行。'
    // Both labels must match the items below letter for letter. Until the illness and the reason
    // have been told, the relative neither agrees nor can repeat anything.
    const clear = memory.told('用通俗的话解释病情').length && memory.told('说明为什么要做').length
    switch (meaning) {
      case '?who':
        return `我是${file.child ? '孩子妈妈' : `${him}${who}`}。`
      case '?understood':
        return next ? `大概明白了。就是想问问，${next}` : '明白了，您说得挺清楚。'
      case '?open':
        return next ?? '没有了，您都说明白了。'
      case '?agree':
        return clear ? '行，听您的，我们同意。' : `您先跟我说清楚，${next ?? '到底有没有危险？'}`
      case '?repeat':
        // The repetition is taken from the case file, not from the trainee's own words.
        return clear
          ? `您是说，${care.plain}，所以要做这个${operation.name}，对吧？`
          : `我还说不上来。${next ?? ''}`
      case '?worry':
        return file.child
          ? '孩子这么小，我就怕他受罪，怕留下什么毛病。'
          : /钱/.test(text)
            ? '钱倒是其次，我就怕手术有个好歹。'
            : `我就怕有个好歹，${him}这身体扛不扛得住啊？`
      case '?opinion':
        return '我们也不懂，听您的。要是您自己家里人，您怎么选？'
      case '?family':
        // "您是家属吗" asks who is standing here; "家属通知了吗" asks about the others and is left to the
        // checks below.
        if (/家属/.test(text) && !/到|通知|联系/.test(text))
          return `我就是，我是${file.child ? '孩子妈妈' : `${him}${who}`}。`
        if (/照顾|陪|提醒/.test(text)) return '我陪着，您放心。'
        // "谁来签字" also contains 来, so signing and deciding are kept out and reach the last answer.
        if (/到|来|联系|通知|外面|在/.test(text) && !/签|做主/.test(text))
          return '都通知了，在路上呢，一会儿就到。'
        return (/签|做主|决定|拿主意|商量/.test(text) ? null : known(text)) ?? '我能做主，签字我来签。'
      case '?ready':
        return '住院手续都办好了，您安排就行。'
      case '?when':
      case '?patient':
        return known(text) ?? (memory.written ? null : `这个我说不清楚，平时都是${him}自己管自己的。`)
      case '?sign':
      case '?result': {
        if (/药/.test(text)) return known(text) ?? '药都是他自己收着，我回头看看。'
        const sign = history(file, patient, text)
        const value = reading(file, patient, text)
        // Goes through known again, so that the relative's own line comes first and hearsay is
        // marked as such.
        if (sign?.symptom) return known(text)
        return value
          ? `刚才护士说是${value}，这个要紧吗？`
          : memory.written
            ? null
            : '这我哪懂啊，您给我说说。'
      }
      case '?':
        if (/谁.{0,4}签|签字/.test(text)) return '我来签就行。'
        return known(text) ?? '这个我也说不好，您拿主意。'
      case 'sign':
        return clear || !missing.length ? '行，我签。' : `签字可以，您先告诉我，${next ?? '危险大不大？'}`
    }
    return feelings(said, memory)
  }

  // The default always says 他; spoken turns it into 她 for a woman when the opening is built.
  const wants =
    care.relative?.wants ??
    `医生，我是${file.child ? '孩子妈妈' : `他${who}`}。他这到底是什么病？听说要做${operation.name}？`
  // Questions that the case gives this relative stand just before the signature. They are reworded
  // for the patient, and their "by" is set to recovery.
  return {
    opening: spoken(wants),
    begins: true,
    items: [
      item('用通俗的话解释病情', 'plain diagnosis', `${him}到底得的是什么病？您说简单点。`, {
        words: /发炎|堵|化脓|破了|断了|长了|漏|卡住|出血|压着|压瘪|坏/,
        again: '您说的我没太懂，这个病到底是怎么回事？',
        react: '哦，这么说我就明白了。',
      }),
      item('说明为什么要做', 'why', '非得这么治吗？不弄行不行？', {
        words: /(如果|要是)?不.{1,10}(会|就|都|得|容易|人)|不做|不治|拖|否则|越早|来不及|保不住|好不了/,
        react: '这么严重啊……那是得抓紧。',
      }),
      item('说明怎么做', 'how', `那具体怎么弄？${him}受不受罪？`, {
        words:
          /麻(醉|药)|扎进|[打钻开].{0,4}[孔眼洞口]|管子|切|取出来|拿(出|下)来|抽出来|放(块|个|根)|(分钟|小时|钟头)$/,
        react: '哦，是这么做的。',
      }),
      item('讲明风险', 'risk', '有没有风险？您别光说好的。', {
        words: /风险|并发症|意外|(可能|会|怕).{0,8}(出血|感染|损伤|伤到|过敏|麻|复发|发炎)/,
        react: '唉，听着心里直打鼓……',
      }),
      item('替代方案', 'instead', '除了这个，还有没有别的办法？', {
        words: /也(可以|行|能)|别的办法|另外一|保守|还有一种/,
        react: '嗯，那还是听您的。',
      }),
      ...asked(care.relative?.asks).map((one) => ({ ...one, ask: spoken(one.ask), by: ['recovery'] })),
      item('确认理解和签字', 'sign ?understood ?open ?agree', '那我现在要做什么？要签字吗？', {
        again: '那……是在哪儿签字？',
      }),
    ],
    says,
    nods: ['嗯，您说。', '我听着呢。', '哦……您接着说。'],
    eager: true,
    heard: '哦，是这样。',
    layman: true,
    cleared: '您都说明白了，我们没意见。',
    done: '好，谢谢医生，拜托您了。',
    open: '那……我再跟家里人商量商量。「…」这块我还是没弄明白。',
  }
}

/** Said to the patient, "您" is himself: "您回去吃一片" comes back as "我回去吃一片". */
const mine = (text: string) => text.replace(/您|你/g, '我').replace(/[啊吧呢]$/, '')

/** By which words the trainee asks for one part of what he told. */
const TOPICS: Record<string, RegExp> = {
  出院带药: /药|吃几|打针|演示/,
  用药的量和时间: /药|吃几|几次|打针/,
  饮食和活动: /饮食|注意|忌口|活动|能不能吃/,
  什么情况要马上回来: /回来|急诊|来医院|什么情况|低血糖|怎么办|咋办|难受|又犯/,
  复诊时间: /复查|复诊|拆线|换药|什么时候来|几号|哪天/,
}
/** Asks how somebody lives, not how he is. */
const LIFE =
  /以前|平时|平常|单位|忙|抽|烟|酒|过敏|家里|工作|上班|住|疫苗|吃什么|爱吃|锻炼|运动|多大|孩子几|血型/

export const discharge: Maker = (file, patient) => {
  const { child } = file
  const says = (said: Said, memory: Memory): string | null => {
    const { text, meaning } = said
    const { missing } = memory
    const next = missing[0]?.ask
    // These wordings can come under several question meanings, so they are caught before the
    // switch. A request to repeat is left out, since it may well contain 记得 or 会 and needs the
    // full answer below.
    if (meaning.startsWith('?') && meaning !== '?repeat') {
      if (/为什么|为啥/.test(text)) return '这我不懂，您给我讲讲。'
      // The length keeps a bare "您清楚吗" for the answer that also brings up the next missing point.
      if (/(知道|晓得|清楚)(吗|不|没|了吗)$/.test(text) && text.length > 6) return '知道，单子上都写着呢。'
      if (/(来|去)?接(您|你)/.test(text)) return '来的，家里人一会儿就到。'
      // "会打针了吗" asks about a skill; "还会疼吗" fits the first pattern too, but the second one lets it
      // pass on.
      if (/会.{0,6}(了没|了吗|吗)|学会|教过/.test(text) && !/会不会|会.{0,3}(疼|犯|好)/.test(text))
        return '会了，护士教过我，回去我再练练。'
      if (/家(里)?有.{1,8}(没有|没|吗)/.test(text)) return '家里有，回去就用上。'
      if (/.{2}(知道|晓得).{2}/.test(text)) return '知道，我跟他们都说过了。'
      if (/(送|换|买|扔|收|准备|办|处理)\S{0,4}了(吗|没)/.test(text)) return '嗯，都按您说的办了。'
      if (/记得|叫什么|叫啥/.test(text)) return '记得，单子上也写着，我回去照着来。'
    }
    if (/(可以|能|准备|今天|办)出院|恭喜/.test(text) && !meaning.startsWith('?')) return '太好了，谢谢医生！'
    switch (meaning) {
      case '?repeat': {
        const all = ['出院带药', '用药的量和时间', '饮食和活动', '什么情况要马上回来', '复诊时间']
        // "药怎么吃" picks both 出院带药 and 用药的量和时间; when no topic fits, all five labels are used.
        const wanted = all.filter((label) => TOPICS[label]?.test(text))
        // The set removes a sentence that was counted under two labels.
        const told = [...new Set((wanted.length ? wanted : all).flatMap((label) => memory.told(label)))]
        // What the question names comes first.
        const named = told.filter((one) => shares(one, text))
        // At most three sentences come back, turned round by mine.
        const said = (named.length ? named : told).slice(0, 3).map(mine)
        return said.length
          ? `好，我说说看：${said.join('，')}。对吧？`
          : `您还没跟我说呢，${next ?? '您再说一遍？'}`
      }
      case '?understood':
        return next ? `记住了。还有个事，${next}` : '都记住了，您放心。'
      case '?open':
        return next ?? '没有了，您说得挺明白。'
      case '?agree':
        return '行，听您的。'
      case '?who':
        return child ? '我是孩子妈妈。' : `我就是病人，${patient.name}。`
      case '?worry':
        return child ? '就怕回去又烧起来，我弄不了。' : '就怕回去以后又犯。'
      case '?opinion':
        return '我也不懂，您说怎么办就怎么办。'
      case '?family':
        return recall(file, patient, 'support').answer[0] ?? '家里有人照应，您放心。'
      case '?ready':
        return /会用|会打|会测|学会/.test(text)
          ? '护士教过我了，回去我再练练。'
          : '东西都收拾好了，就等您的单子。'
      case '?':
      case '?sign':
      case '?result':
      case '?when':
      case '?patient': {
        // Whoever goes home has left the illness behind; of his life he tells as before.
        const fact = history(file, patient, text, true)
        // "平时抽烟吗" is answered from the history. A symptom, or a fact asked without such a word,
        // gets the answer that all is better.
        if (fact && !fact.symptom && LIFE.test(text)) return fact.text
        if (fact || meaning === '?sign')
          return child ? '好多了，能吃能玩的。' : '好多了，现在没什么不舒服的。'
        if (memory.written) return null
        // The reading merely shows that something was measured; its value is not spoken.
        return reading(file, patient, text) ? '早上护士量过，说都挺好的。' : '这个我也说不好，听您的。'
      }
    }
    return feelings(said, memory)
  }
  // 用药的量和时间 names no meaning and rests on its pattern, which is a string and so needs the doubled
  // backslash.
  return {
    opening: child
      ? '医生，孩子能出院了？那回家以后要注意点什么？'
      : '医生，听说能出院了？那回家以后要注意点什么？',
    items: [
      item('出院带药', 'drug', '带回去的药怎么吃？我怕弄错了。', { react: '好，我拿笔记一下。' }),
      item('用药的量和时间', '', '一天吃几回？饭前还是饭后？', {
        of: [
          [
            '用法',
            '(超过|发烧|疼了|难受|犯了).{0,10}(吃|用|喷)|(一天|每天|每日|早|晚|饭前|饭后|睡前|一次|每次|一周).{0,10}(次|片|粒|支|单位|吃|打|喷|滴)|[一两二三四半\\d]+(片|粒|次|支)|跟饭|空腹|隔.{0,3}小时|以上(再|才)',
          ],
        ],
      }),
      item(
        '饮食和活动',
        'living',
        child ? '吃东西有没有忌口？什么时候能去幼儿园？' : '吃东西有没有忌口？能干活吗？',
        {
          react: '嗯，我注意。',
        },
      ),
      item('什么情况要马上回来', 'alarm', '万一在家又不舒服，什么样得赶紧来医院？', {
        react: '这个得记牢。',
      }),
      item('复诊时间', 'visit', '什么时候回来复查？', { react: '好，到时候我来。' }),
      item('请对方复述', '?repeat ?understood ?open', '好像有点多……我怕记不住。', {
        again: '我得拿笔记一下，怕回去就忘了。',
      }),
    ],
    says,
    nods: ['哦，好。', '嗯，记下了。', '好嘞。'],
    eager: true,
    heard: '嗯，记下了。',
    layman: true,
    himself: !child,
    cleared: '好，我都记下了。',
    done: '好，谢谢您啊，医生。',
    open: '行吧，我先回去。就是「…」这个我心里还没数，回头再打电话问您。',
  }
}
