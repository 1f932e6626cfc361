/*
 * Splits the tests into two projects, those under src with a page environment and those under
 * backend in plain Node, over shared settings.
 */
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'

/**
 * `extends: true` hands these root settings to both projects; the fixed time zone keeps local
 * dates alike on every machine.
 */
export default defineConfig({
  plugins: [vue()],
  define: { __FRONTEND_VERSION__: JSON.stringify('2.0.111') },
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  test: {
    env: { TZ: 'Asia/Shanghai' },
    restoreMocks: true,
    // a busy machine is no fault
    testTimeout: 60_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'page',
          include: ['src/**/*.test.ts'],
          environment: './vitest.page.ts',
        },
      },
      {
        extends: true,
        test: {
          name: 'backend',
          include: ['backend/**/*.test.ts'],
          environment: 'node',
          env: { LOCAL_CONTROL: '1' },
        },
      },
    ],
  },
})
