/*
 * Assembles the HTTP backend from two Hono apps. The outer one checks where a request comes from
 * and its size, then passes /api on to the inner one, whose middleware runs before the area
 * routes; errors become JSON with a detail text.
 */
import { Hono } from 'hono'
import * as areas from '../areas'
import { commentRoutes } from './comments'
import { control, controlled, watchCalls } from './control'
import { evaluationRoutes } from './evaluations'
import { fileRoutes } from './files'
import { notTooBig, objectsOnly, ownPagesOnly } from './guard'
import { Refusal } from './refuse'
import { secureTransport } from './secure'
import { saved } from './world'

const api = new Hono()
api.use(secureTransport())
api.use(watchCalls)
api.use(objectsOnly)
// Holds the reply back until saved() has settled, after the handler made its changes.
api.use(async (_, next) => {
  await next()
  await saved()
})
for (const area of [fileRoutes, evaluationRoutes, commentRoutes, ...Object.values(areas)]) area(api)
// Must stay behind the areas: Hono tries handlers in order of registration, so earlier it would
// answer their requests.
api.all('*', (c) => {
  console.warn(`[backend] no route: ${c.req.method} ${c.req.path}`)
  return c.json({ detail: '本地后端还没有这个接口' }, 501)
})
api.onError((error, c) => {
  if (error instanceof Refusal) return c.json({ detail: error.detail }, error.status)
  console.error(`[backend] ${c.req.method} ${c.req.path}:`, error)
  return c.json({ detail: '服务器开小差了，请稍后重试' }, 500)
})

export const app = new Hono()
app.use(ownPagesOnly)
app.use('/api/*', notTooBig)
app.route('/api', api)
if (controlled) app.route('/__control', control)
app.onError((error, c) =>
  error instanceof Refusal
    ? c.json({ detail: error.detail }, error.status)
    : c.json({ detail: error.message }, 500),
)
