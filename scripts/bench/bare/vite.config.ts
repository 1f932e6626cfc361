import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'

/** The yardstick of `npm run bench`: the app's stack with one heading. */
export default defineConfig({
  root: fileURLToPath(new URL('.', import.meta.url)),
  base: '/bare/',
  plugins: [vue()],
  build: {
    outDir: fileURLToPath(new URL(`../../../${process.env.OUT_DIR}/bare`, import.meta.url)),
    emptyOutDir: true,
  },
})
