import vue from '@vitejs/plugin-vue'
import { createServer, type Plugin, type ResolvedConfig, type Rolldown } from 'vite'

const MODULE = '/src/app/prerender/render.ts'

async function render({ root, define, resolve: { alias } }: ResolvedConfig) {
  const server = await createServer({
    root,
    configFile: false,
    plugins: [vue()],
    resolve: { alias },
    define,
    appType: 'custom',
    logLevel: 'warn',
    optimizeDeps: { noDiscovery: true },
    server: { middlewareMode: true, watch: null, ws: false },
  })
  try {
    const { landingPage, homeFrame, greetings, privacyPolicy } = (await server.ssrLoadModule(
      MODULE,
    )) as typeof import('./render')
    return {
      landing: await landingPage(),
      home: await homeFrame(),
      greetings: greetings.join(' '),
      privacy: await privacyPolicy(),
    }
  } finally {
    await server.close()
  }
}

/** The home tab's own script and all that it imports, but for what the page fetches anyway. */
function homeFiles(html: string, bundle: Rolldown.OutputBundle = {}) {
  const files = new Set<string>()
  const add = (name: string) => {
    const file = bundle[name]
    if (file?.type !== 'chunk' || files.has(name)) return
    files.add(name)
    file.imports.forEach(add)
  }
  for (const file of Object.values(bundle))
    if (file.type === 'chunk' && file.facadeModuleId?.endsWith('/HomeDashboardPage.vue')) add(file.fileName)
  return [...files]
    .map((name) => `/${name}`)
    .filter((path) => !html.includes(path))
    .join(' ')
}

/** The privacy policy for whoever has no app and runs no scripts, as app stores ask for it. */
const privacyPage = (styles: string, text: string) => `<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover" />
    <link rel="icon" href="/icon.svg" type="image/svg+xml" />
    <title>隐私政策 - 云岐舟</title>
    ${styles}
  </head>
  <body>
    <main class="mx-auto max-w-(--column) px-4 py-6">
      <h1 class="mb-4 text-center text-title font-bold">隐私政策</h1>
      ${text}
    </main>
  </body>
</html>
`

/**
 * Builds into index.html what public/start.js needs, the landing page, the home tab and where its files lie, and the
 * privacy policy into a page of its own.
 */
export function prerender(): Plugin {
  let config: ResolvedConfig
  let privacy = ''
  return {
    name: 'prerender',
    configResolved: (resolved) => void (config = resolved),
    configurePreviewServer({ middlewares }) {
      // the server would take "/privacy.html" for the app's own "/privacy"
      middlewares.use((request, _, next) => {
        if (/^\/privacy(\?|$)/.test(request.url ?? '')) request.url = '/'
        next()
      })
    },
    transformIndexHtml: {
      order: 'post',
      async handler(html, { path, bundle }) {
        if (config.command !== 'build' || path !== '/index.html') return html
        const pages = await render(config)
        privacy = privacyPage((html.match(/<link rel="stylesheet"[^>]*>/g) ?? []).join(''), pages.privacy)
        const templates = [
          `<template id="landing">${pages.landing}</template>`,
          `<template id="home" data-files="${homeFiles(html, bundle)}" data-greetings="${pages.greetings}">${pages.home}</template>`,
        ]
        return html.replace(
          '</body>',
          () => `  ${templates.join('\n    ')}\n    <script src="/start.js"></script>\n  </body>`,
        )
      },
    },
    generateBundle: {
      order: 'post',
      handler() {
        if (privacy) this.emitFile({ type: 'asset', fileName: 'privacy.html', source: privacy })
      },
    },
  }
}
