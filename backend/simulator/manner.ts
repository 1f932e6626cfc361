import type { CommStyle, Difficulty, Emotion, Patient } from './case'
import type { Facet } from './topics'

/** How much a person tells at once. */
export function talkativeness({ difficulty, comm_style }: Patient, comforted: boolean) {
  const questions: Record<Difficulty, number> = { easy: 5, normal: 4, hard: 2 }
  const short = comm_style === 'reluctant' && !comforted
  return {
    /** Questions answered in one go; the rest is forgotten. */
    questions: comm_style === 'elderly_vague' ? 2 : questions[difficulty],
    /** Sentences about one question. */
    sentences: short
      ? 1
      : comm_style === 'verbose' || difficulty === 'easy'
        ? 3
        : difficulty === 'hard'
          ? 1
          : 2,
    /** Further complaints named when asked for them. */
    complaints: difficulty === 'easy' || comm_style === 'verbose' ? 2 : 1,
  }
}

/** What slips out between the answers, each once in a talk. */
export const MOODS: Record<Emotion, readonly string[]> = {
  calm: [],
  anxious: [
    '大夫，我这个不要紧吧？',
    '我昨晚上网查了半天，越查越害怕。',
    '您跟我说实话，是不是挺严重的？',
    '我这心里一直七上八下的。',
  ],
  depressed: ['唉……', '唉，这阵子干什么都提不起劲。', '有时候觉得治不治也就那样了。', '给家里人添麻烦了。'],
  fearful: [
    '大夫，我有点怕。',
    '不会是什么不好的病吧？',
    '我最怕进医院了，手心都出汗。',
    '要是真有什么，您先别吓我。',
  ],
  irritable: [
    '能不能快一点？我这儿难受着呢。',
    '怎么问这么多啊。',
    '前面护士不是都问过了吗？',
    '您就直接说怎么治行不行？',
  ],
  denial: [
    '其实也没多大事，是家里人非让我来。',
    '估计歇两天就好了。',
    '我身体一向好得很。',
    '没必要查那么多吧？',
  ],
}

/** What a fearful person asks right after an answer, by what it was about. */
export const FEARS: Partial<Record<Facet, string>> = {
  onset: '是不是拖太久了？',
  severity: '是不是很严重啊？',
  colour: '这颜色是不是不好？',
  course: '会不会越来越重？',
  radiation: '这是不是扩散了？',
  trigger: '是不是因为这个闹的？',
  night: '夜里我都不敢睡。',
}

/** What somebody who likes to talk adds; it has nothing to do with the illness. */
const GOSSIP = [
  '哎，说起来我邻居上个月也住院来着，住了十来天呢，花了不少钱。',
  '今天来的时候那个车堵的呀，六点多就出门了，还是排到这个号。',
  '您这医院变化真大，我上回来还是旧楼呢，差点没找着地方。',
]
export const ASIDES: Record<'young' | 'old', readonly string[]> = {
  young: [...GOSSIP, '我这还是请假出来的，单位群里一直在找我呢。', '我朋友非让我来您这儿，说您看得细。'],
  old: [
    ...GOSSIP,
    '家里人老说我，让我少操心，可这家里里外外哪样不得我管。',
    '我这个人就是闲不住，让我坐着我难受。',
    '年轻的时候哪有这些毛病，一觉睡到大天亮。',
  ],
}

/** How somebody begins who isn't sure of dates any more. */
export const UNSURE: readonly string[] = ['哎呀，记不太准了，好像是', '大概是', '我想想啊……', '好像是']

export const REPEATED: Record<CommStyle, readonly string[]> = {
  cooperative: ['刚才说过了，', '还是刚才说的，', '就像我刚说的，'],
  verbose: ['哎，这个我刚才说了呀，', '刚才是不是说过了？'],
  reluctant: ['说过了，', '刚不是说了吗，'],
  elderly_vague: ['我刚才没说吗？', '是不是说过一遍了？'],
  low_literacy: ['刚才说了嘛，', '就是刚才说的那样，'],
}

/** The same thing asked again and again. */
export const FED_UP: Record<Emotion, readonly string[]> = {
  calm: ['大夫，这个您问了好几遍了，'],
  anxious: ['您老问这个，是不是有什么问题啊？'],
  depressed: ['唉，又问这个，'],
  fearful: ['您老问这个，我更害怕了，'],
  irritable: ['这都问第三遍了！您到底有没有在听？'],
  denial: ['说了好几遍了，真没事，'],
}

export const PUZZLED: readonly string[] = [
  '大夫，您说什么？我没听明白。',
  '啊？您再说一遍？',
  '不好意思，没听懂您的意思。',
]
