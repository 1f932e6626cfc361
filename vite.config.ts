/*
 * Sets up the development server, the preview server and the build. `API_TARGET` decides where
 * "/api" goes: when set, both servers proxy to it and the local backend plugin is left out;
 * otherwise that plugin is loaded and there is no proxy. The version from package.json reaches
 * both the code, as a constant, and the version file.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { defineConfig, type Plugin } from 'vite'
import { localBackend } from './backend/plugin'
import { prerender } from './src/app/prerender/plugin'
import { shellStandIn } from './src/features/dev/shell/serve'

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url))
const { version } = JSON.parse(readFileSync(path('package.json'), 'utf8')) as { version: string }
/**
 * A missing, zero or non-numeric `PORT` falls back to 4173.
 */
const port = Number(process.env.PORT) || 4173
const target = process.env.API_TARGET
const proxy = target ? { '/api': { target, changeOrigin: true, ws: true } } : undefined

/** What the development server never hands out: Vite's own list, and the local world with everybody's sessions. */
const SECRET = [
  '.env',
  '.env.*',
  '*.{crt,pem,key,p12,pfx,cer,der}',
  '.npmrc',
  '.yarnrc.yml',
  '**/.git/**',
  '**/.local/**',
]

/** "/version.json" tells open pages which build is current. */
function versionFile(): Plugin {
  const source = JSON.stringify({ v: version })
  return {
    name: 'version-file',
    configureServer(server) {
      server.middlewares.use('/version.json', (_, response) => {
        response.setHeader('Content-Type', 'application/json').end(source)
      })
    },
    // The fixed `fileName` keeps a hash out of the name, so the build answers at the same path as
    // the development server.
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'version.json', source })
    },
  }
}

/** A built file's name changes with its content, so phones never ask for it again. */
function lastingAssets(): Plugin {
  return {
    name: 'lasting-assets',
    configurePreviewServer({ config, middlewares }) {
      middlewares.use('/assets/', ({ url = '' }, response, next) => {
        // The mount path is already stripped: "/assets/a.js?x=1" arrives as "/a.js?x=1" and is
        // looked up as "assets/a.js" in the output folder.
        const file = join(config.root, config.build.outDir, 'assets', url.split('?')[0]!)
        // Only for files that exist, or a failed request could be remembered for a year.
        if (existsSync(file)) response.setHeader('Cache-Control', 'public, max-age=31536000, immutable')
        next()
      })
    },
  }
}

/**
 * With `strictPort` a taken port is an error, not a move to the next one. Modules matched under
 * `treeshake` are dropped when none of their exports is used, so code there must not rely on being
 * imported for its effect alone.
 */
export default defineConfig({
  plugins: [
    vue(),
    tailwindcss(),
    versionFile(),
    lastingAssets(),
    !target && localBackend(),
    shellStandIn(),
    prerender(),
  ],
  define: { __FRONTEND_VERSION__: JSON.stringify(version) },
  resolve: { alias: { '@': path('src') } },
  server: { port, strictPort: true, proxy, fs: { deny: SECRET } },
  preview: {
    port,
    strictPort: true,
    proxy,
    headers: {
      'Content-Security-Policy':
        "script-src 'self'; object-src 'none'; base-uri 'none'; frame-ancestors 'self'",
      'X-Content-Type-Options': 'nosniff',
    },
  },
  build: {
    outDir: process.env.OUT_DIR || 'dist',
    emptyOutDir: true,
    rolldownOptions: {
      input: { index: path('index.html'), offline: path('offline.html') },
      // a page that takes one piece from the kit's index doesn't load them all
      treeshake: {
        moduleSideEffects: [
          { test: /\/src\/(ui|lib|features\/evaluation)\/[\w/]+\.(ts|vue)$/, sideEffects: false },
        ],
      },
    },
  },
})
