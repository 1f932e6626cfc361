/*
 * Supplies the rows a learner's shelf starts with: wrong answers, favourites, notes, progress, own
 * papers and the comments under questions. Small builders fill in a complete row and let the given
 * fields override it, while the functions that take a Seed add ids and times relative to it. Wrong
 * answers and notes about a question look that question up and fail on an unknown id; favourites,
 * papers and comments take their ids as written.
 */
import { FRESH, LIN, PHONELESS, STUDENT, type Comment, type Seed } from '../core'
import type { OwnPaper } from '../model/ownPapers'
import { questionById, type BankQuestion } from '../model/questions'
import { sampleAnswer } from '../model/questions/sample'
import type { FavoriteRow, NoteRow, ProgressRow } from '../model/studyShelf'
import type { WrongRow } from '../model/wrongQuestions'
import { examIds, questionIds } from './ids'

/**
 * Turns a missing question into an error that names the id, so that a typing mistake stops the
 * seed instead of leaving a row that points nowhere. Ids of parts, such as "q108:sq3", come
 * through here as well.
 */
const question = (id: string): BankQuestion => {
  const found = questionById(id)
  if (!found) throw new Error(`The seed names a question ${id} that isn't there`)
  return found
}

/**
 * Stands in for an exam where a question was met in the bank itself; favorite spreads both fields
 * into its row, so the names must stay those of FavoriteRow.
 */
const BANK = { exam_id: '__question_bank__', exam_title: '题库' }

/**
 * The given fields are spread last and win over the defaults. Leave a field out rather than
 * passing undefined, which would overwrite its default. The question must exist even when an
 * answer is given, because the sample answer is worked out first.
 */
export const wrongQuestion = (fields: Partial<WrongRow> & Pick<WrongRow, 'question_id'>): WrongRow => {
  const { doctor_id = LIN, question_id } = fields
  // The id joins user and question, so one user has one row for a question, while q131 can stand
  // in the lists of two users.
  return {
    id: `${doctor_id}:${question_id}`,
    doctor_id,
    count: 1,
    answer: sampleAnswer(question(question_id), false),
    source: BANK.exam_title,
    mastered: false,
    last_wrong_at: new Date().toISOString(),
    ...fields,
  }
}

/** How often each was answered wrong; "✓" for those that have been learnt since. */
const WRONG =
  'q103:3 q105:2 q108:sq3:1 q110:2 q113:2 q116:1 q118:1 q119:4 q120:3 q122:2 q124:sq2:1 q126:1 q136:1 q145:2 q153:2 q163:sq1:1 q170:1 q182:1 q104:2✓ q107:1✓ q125:1✓ q131:1✓ q166:1✓'

/**
 * The place in the list sets the time: the first entry is from yesterday at 20:10, the sixth from
 * six days ago at 20:15. The minute is 10 + place, so the list can hold 50 entries before it
 * passes 59. Places 0, 3, 6 and so on name a paper as their source, the others the bank.
 */
export const firstWrongQuestions = (seed: Seed): WrongRow[] => [
  ...WRONG.split(' ').map((entry, place) => {
    // The first group is greedy and takes everything up to the last colon before the count:
    // "q108:sq3:1" gives "q108:sq3" and 1, and "q104:2✓" gives "q104", 2 and the tick.
    const [, question_id = '', count = '1', learnt = ''] = /^(.+):(\d+)(✓?)$/.exec(entry) ?? []
    return wrongQuestion({
      question_id,
      count: Number(count),
      mastered: learnt !== '',
      source: place % 3 ? BANK.exam_title : '临床综合练习卷（一）',
      last_wrong_at: seed.at(-1 - place, `20:${10 + place}`),
    })
  }),
  ...['q131', 'q139', 'q140'].map((question_id, place) =>
    wrongQuestion({ question_id, doctor_id: STUDENT, last_wrong_at: seed.at(-1 - place, '19:30') }),
  ),
]

/**
 * Whoever passes an exam_id should pass its exam_title too, or the row keeps the title of the
 * bank. The exam is part of the id, so the same question can be a favourite both in the bank and
 * in an exam.
 */
export const favorite = (fields: Partial<FavoriteRow> & Pick<FavoriteRow, 'question_id'>): FavoriteRow => {
  const { doctor_id = LIN, exam_id = BANK.exam_id, question_id } = fields
  return {
    id: `${doctor_id}:${exam_id}::${question_id}`,
    doctor_id,
    ...BANK,
    created_at: new Date().toISOString(),
    ...fields,
  }
}

/**
 * The bank's favourites lie two days apart, from yesterday back to day -19. The two from an exam
 * are appended with day -12, so the result as a whole isn't in order of time.
 */
export const firstFavorites = (seed: Seed): FavoriteRow[] => [
  ...'q101 q108 q110 q116 q119 q122 q124 q150 q176 q181'
    .split(' ')
    .map((question_id, place) => favorite({ question_id, created_at: seed.at(-1 - place * 2, '21:15') })),
  ...['q118', 'q188'].map((question_id) =>
    favorite({
      question_id,
      exam_id: examIds[3]!,
      exam_title: '病例分析与简答练习',
      created_at: seed.at(-12, '20:20'),
    }),
  ),
]

/**
 * These are whole exams rather than questions, and they carry no time, which is why no Seed is
 * needed.
 */
export const firstExamFavorites = () =>
  [examIds[2]!, 'timed-10', 'paid-5'].map((exam_id) => ({ id: `${LIN}:${exam_id}`, doctor_id: LIN, exam_id }))

/** About a question where an id stands first. */
const NOTES: ReadonlyArray<readonly [questionId: string, title: string, content: string]> = [
  ['q101', '胸痛十分钟', '先做心电图，再抽肌钙蛋白。一份正常不算排除：15–30 分钟后复查。'],
  [
    'q119',
    '血气三步法',
    '1. 看 pH 定酸碱。\n2. 看 HCO₃⁻ 和 PaCO₂ 哪个能解释 pH，定原发。\n3. 算代偿：代酸 PaCO₂ = 1.5 × HCO₃⁻ + 8 ± 2。\n4. 再算阴离子间隙，升高的话看有没有合并其他代谢性失衡。\n\n总是忘第四步！',
  ],
  ['q122', 'AKI 分期', '1.5、2、3 倍，对应 1、2、3 期。尿量和肌酐不一致时取重的。'],
  ['', '夜班交班清单', '危重患者先交；谁在等结果、几点出、异常了怎么办，这三句必须说。'],
  ['q105', '预激合并房颤', '宽、快、不齐 → 不碰维拉帕米和地高辛。血压不稳直接电复律。'],
  ['q124', '高钾三件事', '稳膜（钙）、转移（胰岛素 + 糖）、排出（透析）。钙不降钾。'],
  ['', '查体顺序', '腹部：视、听、叩、触。先听后触，免得把肠鸣音按没了。'],
  ['q176', '气管往哪边跑', '液体和气体把它推开，肺不张把它拉过来。'],
  ['q130', '', '甲状腺危象：PTU 在前，碘在后，至少隔一小时。'],
  ['q153', '硫酸镁', '膝反射、呼吸、尿量，三样都在才能继续滴。床头放一支葡萄糖酸钙。'],
  ['', '本月要补的内容', '自身抗体谱、心脏杂音的动作试验、儿科补液的张力计算。'],
]

/**
 * Callable without fields for a complete note. A second note needs an id of its own, since the
 * default is fixed.
 */
export const note = (fields: Partial<NoteRow> = {}): NoteRow => {
  // Read once, so that both times of a new note are equal. When the fields bring a created_at,
  // updated_at follows it, and a note seeded in the past doesn't look edited today.
  const created_at = new Date().toISOString()
  return {
    id: 'note1',
    user_id: LIN,
    title: '',
    content: '先做心电图。',
    images: [],
    ref_type: '',
    ref_id: '',
    ref_label: '',
    created_at,
    updated_at: fields.created_at ?? created_at,
    ...fields,
  }
}

/** The oldest first. */
export const firstNotes = (seed: Seed): NoteRow[] =>
  NOTES.map(([ref_id, title, content], place) =>
    note({
      id: `note${101 + place}`,
      title,
      content,
      created_at: seed.at(-2 - place * 3, '22:05'),
      ...(ref_id && { ref_type: 'question', ref_id, ref_label: question(ref_id).content.slice(0, 40) }),
    }),
  ).toReversed()

/**
 * Days are counted backwards: 6 becomes seed.at(-6). The id holds the category, so each category
 * can have one row for this user.
 */
const stopped = (
  seed: Seed,
  category_id: string,
  position: number,
  total: number,
  days: number,
): ProgressRow => ({
  id: `${LIN}:${category_id}`,
  doctor_id: LIN,
  category_id,
  position,
  total,
  saved_at: seed.at(-days, '21:40'),
})

/**
 * The position must not exceed the total, and nothing here checks either number against the
 * questions in the category.
 */
export const firstProgress = (seed: Seed): ProgressRow[] => [
  stopped(seed, 'A02', 4, 5, 6),
  stopped(seed, 'B01', 2, 8, 3),
  stopped(seed, 'A01', 3, 8, 1),
]

/** The oldest first. */
export const firstOwnPapers = (seed: Seed): OwnPaper[] => [
  {
    id: 'own101',
    doctor_id: LIN,
    kind: 'ai',
    title: '个性化试卷：电解质与血气',
    question_ids: ['q119', 'q120', 'q121', 'q122', 'q123', 'q124', 'q127', 'q183'],
    created_at: seed.at(-8, '19:50'),
  },
  {
    id: 'own102',
    doctor_id: LIN,
    kind: 'practice',
    title: '错题练习 · 心血管',
    question_ids: ['q103', 'q105', 'q104', 'q107', 'q108:sq3'],
    build_mode: 'random',
    created_at: seed.at(-6, '20:10'),
  },
  {
    id: 'own103',
    doctor_id: LIN,
    kind: 'practice',
    title: '智能推荐 · 高频错题',
    question_ids: ['q119', 'q120', 'q103', 'q110', 'q113', 'q122', 'q145', 'q153'],
    build_mode: 'recommend',
    time_limit_seconds: 600,
    created_at: seed.at(-3, '20:10'),
  },
  {
    id: 'own104',
    doctor_id: LIN,
    kind: 'ai',
    title: '个性化试卷：胸痛与呼吸困难',
    question_ids: ['q101', 'q102', 'q103', 'q108', 'q171', 'q179', 'q182'],
    created_at: seed.at(-2, '20:30'),
  },
]

/**
 * What is left out has a meaning: without "by" the words are LIN's, and without likers nobody has
 * liked them. The type nests freely, but questionTalk reads the answers of a root only, so an
 * answer to an answer would be dropped.
 */
interface Said {
  by?: string
  text: string
  likers?: string[]
  answers?: Said[]
}

/** What is said under questions. 林知远 has written under each of them. */
const TALK: Record<string, Said[]> = {
  [questionIds[0]!]: [
    {
      text: '急诊实习时带教老师说过：胸痛先把电极贴上，再慢慢问。等肌钙蛋白回来，心肌已经死了一片。',
      likers: [STUDENT, FRESH],
      answers: [{ by: STUDENT, text: '谢谢老师，这下明白为什么要先做心电图了。', likers: [LIN] }],
    },
    {
      by: FRESH,
      text: '第一份正常的话，多久复查？',
      answers: [{ text: '15–30 分钟，胸痛再发随时做。', likers: [FRESH] }],
    },
  ],
  [questionIds[1]!]: [{ text: '弓背向上还是向下，画一张笑脸和一张哭脸就记住了。', likers: [STUDENT] }],
  [questionIds[2]!]: [
    {
      by: STUDENT,
      text: '右心梗死为什么不能用硝酸甘油？',
      likers: [LIN],
      answers: [{ text: '右心泵不动了，全靠静脉回流推着走，再扩静脉就没有前负荷了。', likers: [STUDENT] }],
    },
  ],
  [questionIds[3]!]: [{ text: '记住 Ⅰb 只管心室就够了。' }],
  q108: [{ text: '端坐、吸氧、利尿、扩血管，四步同时做，不要排队。', likers: [FRESH, PHONELESS] }],
  q110: [
    { by: FRESH, text: '用英文首字母记比背中文快。', likers: [LIN, STUDENT] },
    { text: '分数低也要看血氧，别让年轻人吃亏。' },
  ],
  q119: [
    {
      text: '做血气题一定要动笔算代偿，凭感觉十有八九漏掉混合性失衡。',
      likers: [STUDENT],
      answers: [{ by: STUDENT, text: '算了三遍终于对上了！' }],
    },
  ],
  q122: [{ text: '没有基线肌酐时，可以用近三个月内的最低值。', likers: [STUDENT, FRESH] }],
  q124: [
    { by: PHONELESS, text: '一直以为钙能降钾……', likers: [LIN, STUDENT] },
    { text: '这是最常见的误解，它只保护心脏。' },
  ],
  q145: [{ text: '见过一例，脉搏一直很好，疼得打杜冷丁都没用。切开后保住了腿。', likers: [STUDENT, FRESH] }],
  q171: [{ text: '气管左移是被右边推过去的，先想明白方向再下针。' }],
  q188: [{ text: '沉默那几秒最难，也最有用。', likers: [STUDENT, PHONELESS] }],
}

/** The oldest first; a root is named after its question: "qt-q101-0". */
export function questionTalk(seed: Seed): Comment[] {
  // Makes a root when root is null and otherwise an answer that points to it. The parent argument
  // is the bare question id; the path is put together here.
  const comment = (
    parent: string,
    id: string,
    root: Comment | null,
    said: Said,
    created_at: string,
  ): Comment => ({
    id,
    parent: `/community/questions/${parent}`,
    root_id: root?.id ?? null,
    reply_to_user: null,
    author_id: said.by ?? LIN,
    author_type: 'user',
    content: said.text,
    images: [],
    created_at,
    likers: said.likers ?? [],
  })
  // The order of the keys in TALK decides the times, each question lying 30 hours further back
  // than the one before. The sort at the end compares the times as text, and comments of the same
  // time keep the order they were built in.
  return Object.entries(TALK)
    .flatMap(([id, roots], place) =>
      roots.flatMap((said, at) => {
        // For the second question hours is 30: its first root is put 33 hours back and an answer
        // 30 hours and 38 minutes. A second root gets 32 and a third 31; a fourth would land on
        // 30, later than its own answers.
        const hours = place * 30
        const root = comment(id, `qt-${id}-${at}`, null, said, seed.ago({ hours: hours + 3 - at }))
        const answers = (said.answers ?? []).map((one, reply) =>
          comment(id, `${root.id}-${reply}`, root, one, seed.ago({ hours, minutes: 38 - reply })),
        )
        // The root stands before its answers, and flatMap takes both levels of lists apart into
        // one.
        return [root, ...answers]
      }),
    )
    .toSorted((one, other) => one.created_at.localeCompare(other.created_at))
}
