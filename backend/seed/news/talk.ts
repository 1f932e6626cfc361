/*
 * Puts the first comments under the news articles. Each key of TALK is a piece of a title;
 * newsTalk looks up the article that has it and lets talk build the comments, with the article's
 * path as parent and its publishing time as their start.
 */
import type { NewsArticle } from '.'
import type { Comment, Seed } from '../../core'
import { talk, type Said } from '../community/authors'
import { pearls } from '../community/pearls'

/** Comments under the articles with these words in their titles. */
const TALK: Record<string, Said[]> = {
  脓毒症: [
    {
      by: '周小禾',
      text: '血培养抽不出来的时候，可以先用药吗？',
      likers: ['陈一初'],
      answers: [
        {
          by: '林知远',
          text: '可以。换个部位再试一次，还不行就先用药，别让它拖住第一剂。',
          likers: ['周小禾', '陈一初'],
        },
      ],
    },
    { by: '陈一初', text: '交班说三个时间，今晚就用上。', likers: ['林知远'] },
  ],
  低血糖: [
    {
      by: '陈一初',
      text: '我们科抽屉里常备葡萄糖片，比找饮料快多了。',
      likers: ['林知远', '周小禾', '吴铭'],
    },
    { by: '周小禾', text: '原来巧克力升糖这么慢，记住了。' },
  ],
  肌钙蛋白: [
    {
      by: '周小禾',
      text: '落在中间那一档的病人，一般留观多久？',
      answers: [{ by: '林知远', text: '至少到三小时那次结果出来，胸痛再发就随时复查心电图。' }],
    },
  ],
  问诊考站: [
    { by: '周小禾', text: '录音听自己问诊，真的很尴尬，也真的很有用。', likers: ['林知远', '陈一初'] },
    { by: '吴铭', text: '末次月经我连着忘了两次……' },
  ],
  坏消息: [
    { by: '林知远', text: '第五步最难。忍住不说话，比说什么都重要。', likers: ['周小禾', '陈一初', '吴铭'] },
  ],
  明天第一次值班: pearls,
}

export const newsTalk = (seed: Seed, articles: NewsArticle[], newId: () => string): Comment[] =>
  Object.entries(TALK).flatMap(([words, said]) => {
    // The first title that contains the words wins, so a key must be distinctive enough to fit one
    // article.
    const article = articles.find(({ title }) => title.includes(words))
    // Stops the seeding when a title was reworded and its key was not, instead of dropping the
    // comments silently.
    if (!article) throw new Error(`no article about ${words}`)
    return talk(seed, { parent: `/community/news/${article.id}`, since: article.published_at, said, newId })
  })
