import type { Server } from 'node:http'
import { getRequestListener } from '@hono/node-server'
import type { Connect, Plugin } from 'vite'
import { ADMIN_CONSOLE } from './adminConsole'
import { app } from './core/app'
import { openChannel } from './core/channel'
import { controlled } from './core/control'
import { DEMO_PASSWORD, people } from './core/people'
import { schedule } from './core/tasks'
import { closeWorld, openWorld } from './core/world'
import { attempts } from './model/attempts'
import { consultations } from './model/consultations'

interface Host {
  middlewares: Connect.Server
  httpServer: unknown
  printUrls: () => void
}

const fromHere = (address: string | undefined) => /^(::1|(::ffff:)?127\.)/.test(address ?? '')

/** When the development server restarts, the former one still runs, with its own copy of these files. */
const former = globalThis as { closeLocalWorld?: () => void }

function mount(host: Host, shared: boolean) {
  former.closeLocalWorld?.()
  former.closeLocalWorld = closeWorld
  openWorld(process.env.LOCAL_WORLD === 'memory' ? null : process.env.LOCAL_WORLD || '.local/world.db')
  // a new world plays its demo talks now, which takes seconds, and not while somebody waits for a first page
  attempts.all()
  consultations.all()
  schedule()
  const answer = getRequestListener(app.fetch)
  host.middlewares.use((request, response, next) => {
    const path = request.url ?? ''
    const ours =
      path.startsWith('/api/') ||
      (controlled && path.startsWith('/__control/') && fromHere(request.socket.remoteAddress))
    if (ours) void answer(request, response)
    else if (/^\/admin(\/|$)/.test(path)) response.setHeader('Content-Type', 'text/html').end(ADMIN_CONSOLE)
    else next()
  })
  if (host.httpServer) openChannel(host.httpServer as Server, { shared })
  const printUrls = host.printUrls.bind(host)
  host.printUrls = () => {
    printUrls()
    console.log(`\n  演示账号（密码都是 ${DEMO_PASSWORD}）：`)
    for (const { phone, username, name } of people.all().slice(0, 4))
      console.log(`  ${phone ?? username}  ${name}`)
  }
}

/** Serves "/api" from a small world on this machine, in the same process as the app. */
export function localBackend(): Plugin {
  return {
    name: 'local-backend',
    configureServer: (server) => mount(server, true),
    configurePreviewServer: (server) => mount(server, false),
  }
}
