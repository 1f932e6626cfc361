import vue from '@vitejs/plugin-vue'
import { createServer, type Plugin, type ResolvedConfig } from 'vite'

const MODULE = '/src/features/home/prerender/render.ts'

async function landingPage({ root, resolve: { alias } }: ResolvedConfig) {
  const server = await createServer({
    root,
    configFile: false,
    plugins: [vue()],
    resolve: { alias },
    appType: 'custom',
    logLevel: 'warn',
    optimizeDeps: { noDiscovery: true },
    server: { middlewareMode: true, watch: null, ws: false },
  })
  try {
    const { render } = (await server.ssrLoadModule(MODULE)) as { render: () => Promise<string> }
    return await render()
  } finally {
    await server.close()
  }
}

/** Builds the landing page into index.html: public/landing.js shows it to visitors before the app has loaded. */
export function landingMarkup(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'landing-markup',
    apply: 'build',
    configResolved: (resolved) => void (config = resolved),
    transformIndexHtml: {
      order: 'post',
      async handler(html, { path }) {
        if (path !== '/index.html') return html
        const page = `<template id="landing">${await landingPage(config)}</template>`
        return html.replace('</body>', () => `  ${page}\n    <script src="/landing.js"></script>\n  </body>`)
      },
    },
  }
}
