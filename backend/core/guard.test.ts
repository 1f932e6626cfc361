/*
 * Tests what stands before the areas: pages of other sites, malformed or oversized bodies, and
 * calls to the WebSocket channel. The HTTP tests hand requests straight to `app`, without a
 * socket. The channel tests need a real server, because an upgrade takes place on the connection
 * itself, so one is started before all tests and closed after them.
 */
import { createServer, type Server } from 'node:http'
import { connect } from 'node:net'
import { once } from 'node:events'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { backend } from '../testing'
import { app } from './app'
import { openChannel } from './channel'
import { isForeign } from './guard'
import { people } from './people'

const { call, send, signIn } = backend()

// A missing Origin passes, another port is already foreign, and the text "null" is no address that
// could match. In the last row host and origin agree, yet it is foreign because the host is
// neither localhost nor an IP address.
it.each([
  ['localhost:4173', undefined, false],
  ['localhost:4173', 'http://localhost:4173', false],
  ['192.168.1.5:4173', 'http://192.168.1.5:4173', false],
  ['[::1]:4173', 'http://[::1]:4173', false],
  ['localhost:4173', 'http://localhost:9999', true],
  ['localhost:4173', 'https://evil.example', true],
  ['localhost:4173', 'null', true],
  ['rebound.example:4173', 'http://rebound.example:4173', true],
])('knows foreign pages: %s from %s', (host, origin, foreign) => {
  expect(isForeign(host, origin)).toBe(foreign)
})

it('does nothing for a page of another site', async () => {
  // Serves as a marker: a reset would bring back the seeded name, so finding this one afterwards
  // shows that the reset never ran.
  people.change('u1001', (one) => (one.display_name = '还在'))
  const headers = { Host: 'localhost:4173', Origin: 'https://evil.example' }
  for (const path of ['/__control/reset', '/api/consultation/start'])
    expect((await app.request(path, { method: 'POST', headers, body: '{}' })).status).toBe(403)
  expect(people.get('u1001')?.display_name).toBe('还在')
})

it('never fails over a body, on any path', async () => {
  // Silences the log and also counts it, so that an error which is logged but answered politely
  // still fails the test at the end.
  const failures = vi.spyOn(console, 'error').mockReturnValue()
  await signIn('13800000001')
  const { user, loginToken } = await call<{ user: { id: string }; loginToken: string }>(
    '/__control/session',
    {
      phone: '13800000001',
    },
  )
  // Valid credentials, so that handlers get past their sign-in check and really touch the body.
  const headers = {
    'Content-Type': 'application/json',
    'X-User-ID': user.id,
    'X-Login-Token': loginToken,
  }
  // Taken from the app itself, so a new route is covered without a change here. "ALL" leaves out
  // middleware.
  const routes = app.routes.filter(({ method, path }) => !/GET|ALL/.test(method) && path.startsWith('/api'))
  // Without this, a filter that matches nothing would let the loop pass untested.
  expect(routes.length).toBeGreaterThan(20)
  for (const { method, path } of routes)
    for (const [body, fits] of [
      ['{"a', false],
      ['null', false],
      ['[]', false],
      ['', true],
      ['{}', true],
    ] as const) {
      // Fills each parameter, with its pattern if it has one: "/:id/like" becomes "/u1001/like".
      const address = path.replaceAll(/:\w+(\{.*?\})?/g, 'u1001')
      const reply = await app.request(address, { method, headers, body: body || null })
      const said = `${method} ${path} with ${body || 'nothing'}`
      // Bodies that fit may still be refused, for instance with 404 for the invented id; only a
      // server error counts as failure. The others must get exactly the guard's answer.
      if (fits) expect(reply.status, said).toBeLessThan(500)
      else expect([reply.status, await reply.json()], said).toEqual([400, { detail: '请求格式不正确' }])
    }
  expect(failures).not.toHaveBeenCalled()
})

it('takes no more than it can carry', async () => {
  // The text alone fills the limit of 2^20 bytes, and the JSON around it goes over.
  const events = [{ text: 'x'.repeat(2 ** 20) }]
  const refused = await send('/ad-events', { events })
  expect([refused.status, await refused.json()]).toEqual([413, { detail: '内容太大，无法上传' }])
  const form = new FormData()
  // Twice the plain limit, yet accepted, because forms may take up to 20 megabytes.
  form.set('file', new Blob(['x'.repeat(2 ** 21)]))
  expect((await app.request('/api/dev/file', { method: 'POST', body: form })).status).toBe(200)
})

let server: Server
beforeAll(async () => {
  server = createServer()
  openChannel(server)
  // Port 0 lets the system choose a free one, which `upgrade` reads from the server's address.
  await once(server.listen(0), 'listening')
})
afterAll(() => server.close())

const KEY = 'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13'
/**
 * Speaks over a bare connection so that the status line of a refusal can be read, such as one with
 * 401. The Origin line is sent only when given, and the last empty line ends the headers.
 */
async function upgrade(path: string, origin = '') {
  const line = connect((server.address() as { port: number }).port)
  line.write(
    `GET ${path} HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n${KEY}\r\n`,
  )
  line.write(`${origin && `Origin: ${origin}\r\n`}\r\n`)
  const [reply] = (await once(line, 'data')) as [Buffer]
  line.resetAndDestroy()
  return reply.toString().split('\r\n')[0]
}

it('refuses what is no call for the channel, and outlives lost connections', async () => {
  const { user, loginToken } = await call<{ user: { id: string }; loginToken: string }>(
    '/__control/session',
    {
      phone: '13800000001',
    },
  )
  const channel = `/api/ws/connect?user_id=${user.id}&token=${loginToken}`
  // "//" can't be parsed as an address relative to a base, and must still end in a plain 404.
  expect(await upgrade('//')).toContain('404')
  expect(await upgrade('/elsewhere')).toContain('404')
  // The added letter spoils the token.
  expect(await upgrade(`${channel}x`)).toContain('401')
  expect(await upgrade(channel, 'https://evil.example')).toContain('403')
  for (let times = 0; times < 20; times++) {
    const line = connect((server.address() as { port: number }).port)
    line.write(
      `GET ${channel}x HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n\r\n`,
    )
    // Waits from 0 to 19 milliseconds, so that the reset hits the server at different moments of
    // its answer.
    await new Promise((done) => setTimeout(done, times))
    line.resetAndDestroy()
  }
  // A proper call still succeeds, which shows that the lost connections didn't bring the server
  // down.
  expect(await upgrade(channel, 'http://localhost')).toContain('101')
})
