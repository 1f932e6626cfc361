/*
 * Serves news articles as a list, by tag, and singly, together with covers, likes and comments.
 * Articles live in one table; likes are toggled on its rows, while comments are kept by the shared
 * `comments` routes under the article's path. `shown` joins the two for a given reader, and the
 * same path must be used for counting and for registering, or the counts would miss.
 */
import type { Context, Hono } from 'hono'
import type { ListPage } from '@/api/call'
import type { LikeReply, NewsArticle as ToldArticle, NewsReply } from '@/api/community'
import {
  commentCount,
  comments,
  likesOf,
  nextId,
  pageExamples,
  paged,
  refuse,
  reply,
  seedComments,
  signedIn,
  table,
  toggleLike,
  whoIsCalling,
} from '../core'
import { newsIds } from '../seed/ids'
import { seedNews, type NewsArticle } from '../seed/news'
import { drawCover } from '../seed/news/cover'
import { newsTalk } from '../seed/news/talk'

const BASE = '/community/news'

const news = table<NewsArticle>('news', seedNews)
seedComments((seed) => newsTalk(seed, seedNews(seed), () => nextId('cm')))

pageExamples({ NewsDetail: { id: newsIds[0]! } })

const find = (c: Context) => news.get(c.req.param('id')) ?? refuse(404, '资讯不存在或已下架')

/**
 * Takes out what only the server needs: the cover's drawing data and the raw likes. `brief` also
 * lacks the content blocks, which keeps lists small.
 */
function shown(article: NewsArticle, reader: string | undefined) {
  const { cover: _cover, early_likes: _early, likers: _likers, content_blocks, ...fields } = article
  const brief = {
    ...fields,
    created_at: article.published_at,
    cover_image: `/api${BASE}/${article.id}/cover`,
    ...likesOf(article, reader),
    comment_count: commentCount(`${BASE}/${article.id}`),
  }
  return { brief, whole: { ...brief, content_blocks } }
}

/** News articles with their pictures, likes and comments. */
export default function area(api: Hono) {
  api.get(`${BASE}/list`, (c) => {
    const reader = whoIsCalling(c).user?.id
    // Filtering precedes paging, so the page counts refer to the chosen tag; no tag means all
    // articles.
    const { tag } = c.req.query()
    const { items, ...page } = paged(
      c,
      news.all().filter((one) => !tag || one.tags.includes(tag)),
    )
    return reply<ListPage<ToldArticle>>(c, { ...page, items: items.map((one) => shown(one, reader).brief) })
  })
  api.get(`${BASE}/tags`, (c) => {
    const counts = new Map<string, number>()
    // An article counts once for each of its tags, so the sum may exceed the number of articles.
    for (const tag of news.all().flatMap((one) => one.tags)) counts.set(tag, (counts.get(tag) ?? 0) + 1)
    const items = [...counts].map(([name, count]) => ({ name, count }))
    return c.json({ success: true, items: items.sort((one, other) => other.count - one.count) })
  })
  // Has to stay below /list and /tags: Hono tries routes in the order of registration, and `:id`
  // would match those words too.
  api.get(`${BASE}/:id`, (c) => {
    // Each opening counts as a view, and the reply already includes it. `find` comes first to
    // answer 404 for an unknown id.
    const article = news.change(find(c).id, (one) => one.view_count++)
    return reply<NewsReply>(c, { success: true, article: shown(article, whoIsCalling(c).user?.id).whole })
  })
  // A picture is fetched without the reader's identity.
  api.get(`${BASE}/:id/cover`, (c) =>
    c.body(drawCover(find(c).cover), 200, {
      'Content-Type': 'image/svg+xml',
      'Cache-Control': 'max-age=86400',
    }),
  )
  api.post(`${BASE}/:id/like`, (c) => {
    const { id } = signedIn(c)
    return reply<LikeReply>(c, toggleLike(news, find(c).id, id))
  })
  comments(api, BASE, {
    exists: (id) => Boolean(news.get(id)),
    place: (id, comment) => ({ parent_type: 'news', tool_path: `${BASE}/${id}?commentId=${comment}` }),
  })
}
