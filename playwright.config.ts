import { availableParallelism, loadavg } from 'node:os'
import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/browser.mjs'

/** A machine that is busy with other work is slow, which is no fault. */
const patience = Math.min(4, Math.max(1, loadavg()[0]! / availableParallelism()))

export default defineConfig({
  testDir: 'e2e',
  globalSetup: './e2e/build.ts',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  workers: process.env.CI ? 6 : 4,
  // a test that needs its second try is still reported as flaky
  retries: process.env.CI ? 1 : 0,
  reporter: [['list'], ['json', { outputFile: 'test-results/report.json' }]],
  timeout: patience * 30_000,
  expect: { timeout: patience * 8_000 },
  use: {
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    actionTimeout: patience * 8_000,
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: findChromium() ?? undefined },
  },
})
