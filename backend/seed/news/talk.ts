import { FRESH, LIN, PHONELESS, STUDENT, type Comment, type Seed } from '../../core'
import type { NewsArticle } from '.'

interface Said {
  by: string
  text: string
  likers?: string[]
  answers?: Said[]
}

/** Comments under the articles with these words in their titles. */
const TALK: Record<string, Said[]> = {
  脓毒症: [
    {
      by: STUDENT,
      text: '血培养抽不出来的时候，可以先用药吗？',
      likers: [FRESH],
      answers: [
        {
          by: LIN,
          text: '可以。换个部位再试一次，还不行就先用药，别让它拖住第一剂。',
          likers: [STUDENT, FRESH],
        },
      ],
    },
    { by: FRESH, text: '交班说三个时间，今晚就用上。', likers: [LIN] },
  ],
  低血糖: [
    { by: FRESH, text: '我们科抽屉里常备葡萄糖片，比找饮料快多了。', likers: [LIN, STUDENT, PHONELESS] },
    { by: STUDENT, text: '原来巧克力升糖这么慢，记住了。' },
  ],
  肌钙蛋白: [
    {
      by: STUDENT,
      text: '落在中间那一档的病人，一般留观多久？',
      answers: [{ by: LIN, text: '至少到三小时那次结果出来，胸痛再发就随时复查心电图。' }],
    },
  ],
  问诊考站: [
    { by: STUDENT, text: '录音听自己问诊，真的很尴尬，也真的很有用。', likers: [LIN, FRESH] },
    { by: PHONELESS, text: '末次月经我连着忘了两次……' },
  ],
  坏消息: [
    { by: LIN, text: '第五步最难。忍住不说话，比说什么都重要。', likers: [STUDENT, FRESH, PHONELESS] },
  ],
}

/** People write hours after an article came out, one after the other, and never in the future. */
export function newsTalk(seed: Seed, articles: NewsArticle[], newId: () => string): Comment[] {
  const now = seed.ago({})
  const rows: Comment[] = []
  for (const [words, said] of Object.entries(TALK)) {
    const article = articles.find(({ title }) => title.includes(words))
    if (!article) throw new Error(`no article about ${words}`)
    let clock = Date.parse(article.published_at)
    const say = ({ by, text, likers = [], answers = [] }: Said, root?: Comment) => {
      clock += 25 * 60_000
      const written = new Date(clock).toISOString()
      const comment: Comment = {
        id: newId(),
        parent: `/community/news/${article.id}`,
        root_id: root?.id ?? null,
        reply_to_user: null,
        author_id: by,
        author_type: 'user',
        content: text,
        images: [],
        created_at: written < now ? written : now,
        likers,
      }
      rows.push(comment)
      for (const answer of answers) say(answer, comment)
    }
    for (const one of said) say(one)
  }
  return rows
}
