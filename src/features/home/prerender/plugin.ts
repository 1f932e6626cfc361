/*
 * Renders the home page to HTML during a build and puts it into index.html as a template, with the
 * paths of the home tab's chunks in data-home. The handler gathers the chunks from the bundle,
 * renders through a short-lived Vite server that borrows the root and aliases of the resolved
 * config, and inserts both before the closing body tag. configResolved must have run before it.
 */
import vue from '@vitejs/plugin-vue'
import { createServer, type Plugin, type ResolvedConfig, type Rolldown } from 'vite'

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
    // Runs after a failed render too, so that no open server is left behind in the build process.
    await server.close()
  }
}

/** The home tab's own script and all that it imports, but for what the page fetches anyway. */
function homeFiles(html: string, bundle: Rolldown.OutputBundle = {}) {
  const files = new Set<string>()
  const add = (name: string) => {
    const file = bundle[name]
    // Names already collected end the recursion when chunks import each other in a circle; assets
    // and names outside the bundle are passed over.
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

/** Builds into index.html what public/start.js needs: the landing page, and where the home tab lies. */
export function landingMarkup(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'landing-markup',
    apply: 'build',
    configResolved: (resolved) => void (config = resolved),
    transformIndexHtml: {
      order: 'post',
      async handler(html, { path, bundle }) {
        if (path !== '/index.html') return html
        const page = `<template id="landing" data-home="${homeFiles(html, bundle)}">${await landingPage(config)}</template>`
        // A replacer function, because in a plain replacement string a sequence such as $& inside
        // the rendered page would be expanded.
        return html.replace('</body>', () => `  ${page}\n    <script src="/start.js"></script>\n  </body>`)
      },
    },
  }
}
