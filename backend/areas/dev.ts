/*
 * Offers the development pages an echo, refusals on demand, file transfer and streams. Nothing is
 * registered unless `controlled` is set.
 */
import type { Hono } from 'hono'
import { controlled, pause, refuse, speak, sse, whoIsCalling } from '../core'

const refusals: Record<string, () => never> = {
  quota: () => refuse.quota('今天的三次练习已经用完，开通会员可以继续', 'consultation'),
  vip: () => refuse.vip('深度复盘', 'deep_review'),
  ended: () => refuse(401, '登录已过期，请重新登录'),
  elsewhere: refuse.forceLogout,
}

/** What the development pages call; there only together with the control road. */
export default function dev(api: Hono) {
  if (!controlled) return

  api.post('/dev/echo', async (c) => {
    const { user } = whoIsCalling(c)
    return c.json({ caller: user?.name ?? '访客', body: (await c.req.json()) as unknown })
  })
  // The looked-up function is called at once and ends the request with its refusal; an unknown
  // reason falls back to 404.
  api.get('/dev/refuse/:reason', (c) => (refusals[c.req.param('reason')] ?? (() => refuse(404, '没有')))())

  api.post('/dev/file', async (c) => {
    const { file } = await c.req.parseBody()
    // A missing field or a plain text field is no `File` and is reported as size 0.
    return c.json({ size: file instanceof File ? file.size : 0 })
  })
  api.get('/dev/file', (c) =>
    c.body('主诉：胸痛三小时', 200, { 'Content-Type': 'text/plain; charset=utf-8' }),
  )

  api.post('/dev/stream', (c) =>
    sse(c, async (send) => void (await speak(send, '医生，我胸口闷了三天，一爬楼就喘。'))),
  )
  /** Many small pieces within two seconds, far faster than anyone speaks. */
  api.post('/dev/pieces/:count', (c) =>
    sse(c, async (send) => {
      const count = Number(c.req.param('count'))
      // Spreads the pieces over about 200 pauses of 10 ms, hence the two seconds. For 1000 pieces
      // it is 5, with a pause after every fifth, beginning with the very first.
      const atOnce = Math.ceil(count / 200)
      for (let sent = 0; sent < count; sent++) {
        await send({ type: 'delta', text: '字' })
        if (sent % atOnce === 0) await pause(10)
      }
      await send({ type: 'done' })
    }),
  )
}
