/*
 * Adds a middleware to Vite's dev and preview servers that serves the app's pages with the played
 * shell's script in front. The platform comes from the address or else from a cookie, and both the
 * script request and the page request work it out the same way.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Connect, Plugin } from 'vite'
import { playShell } from './playShell'

const SCRIPT = '/__shell.js'
const PLATFORMS = ['android', 'ios']

/** The app's page behind an address; null for files and the backend. */
function pageOf(pathname: string) {
  if (pathname === '/offline.html') return 'offline.html'
  // "/api/x" and "/logo.png" give null, while a route such as "/patient-info" gives index.html.
  return /^\/(api|__control)\/|\.\w+$/.test(pathname) ? null : 'index.html'
}

type ReadPage = (file: string, url: string) => Promise<string>

/**
 * Opening any address with `?shell=android` or `?shell=ios` puts this browser's pages into a played native shell,
 * until `?shell=off`. The page gets its script here, so no build contains it.
 */
function intoShell(readPage: ReadPage): Connect.NextHandleFunction {
  return async (request, response, next) => {
    const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost')
    const chosen = searchParams.get('shell')
    const kept = /(?:^|; )shell=(\w+)/.exec(request.headers.cookie ?? '')?.[1]
    // The address wins over the cookie. "off" or an unknown name matches no platform, and is then
    // stored as "off".
    const platform = PLATFORMS.find((known) => known === (chosen ?? kept))
    if (pathname === SCRIPT) {
      response.setHeader('Content-Type', 'text/javascript; charset=utf-8')
      // The function's own source text is sent and called with the platform, so anything it took
      // from its module would be undefined in the browser.
      return response.end(platform ? `(${playShell})(${JSON.stringify(platform)})` : '')
    }
    if (chosen) response.setHeader('Set-Cookie', `shell=${platform ?? 'off'}; Path=/; SameSite=Lax`)
    const file = request.headers.accept?.includes('text/html') && pageOf(pathname)
    if (!platform || !file) return next()
    try {
      const html = await readPage(file, pathname)
      response.setHeader('Content-Type', 'text/html; charset=utf-8')
      // Placed first in the head, so the shell's globals exist before the page's later scripts
      // run.
      response.end(html.replace('<head>', `<head><script src="${SCRIPT}"></script>`))
    } catch (error) {
      next(error)
    }
  }
}

export function shellStandIn(): Plugin {
  return {
    name: 'shell-stand-in',
    configureServer(server) {
      const read = (file: string) => readFile(join(server.config.root, file), 'utf8')
      server.middlewares.use(intoShell(async (file, url) => server.transformIndexHtml(url, await read(file))))
    },
    configurePreviewServer({ config, middlewares }) {
      // Preview serves the built files, and gets the shell only when this variable is "1".
      if (process.env.LOCAL_CONTROL !== '1') return
      middlewares.use(intoShell((file) => readFile(join(config.root, config.build.outDir, file), 'utf8')))
    },
  }
}
