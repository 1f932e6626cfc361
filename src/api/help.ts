/*
 * Calls for the help pages. Articles are found through the list or the hot ones, and are opened
 * and rated by their key.
 */
import { at, get, post } from './call'

export const helpAPI = {
  categories: () => get('/help/categories'),
  listArticles: (query: object = {}) => get('/help/articles', query),
  hot: (limit = 6) => get('/help/hot', { limit }),
  getArticle: (key: string) => get(at`/help/articles/${key}`),
  feedback: (key: string, helpful: boolean) => post(at`/help/articles/${key}/feedback`, { helpful }),
}
