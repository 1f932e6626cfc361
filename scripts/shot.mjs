// Takes a picture of one page of a running `npm run look`.
// Usage: node scripts/shot.mjs --port 4201 --as 13800000001 --path /home --out shot.png [--wait 800] [--width 390] [--full]
import { parseArgs } from 'node:util'
import { openBrowser, signIn } from './browser.mjs'

/**
 * Every value except `full` arrives as text, so the numbers are converted where they are used. An
 * unknown flag throws here, before a browser is started.
 */
const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '4200' },
    as: { type: 'string', default: '13800000001' },
    path: { type: 'string', default: '/' },
    out: { type: 'string', default: 'shot.png' },
    wait: { type: 'string', default: '800' },
    width: { type: 'string', default: '390' },
    full: { type: 'boolean', default: false },
  },
})

const browser = await openBrowser()
const base = `http://localhost:${values.port}`
/**
 * At scale 2, the default width of 390 gives a picture 780 pixels wide.
 */
const context = await browser.newContext({
  baseURL: base,
  viewport: { width: Number(values.width), height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
})
await signIn(context, base, values.as)
const page = await context.newPage()
// Both listeners are attached before the navigation, so errors during loading are printed too.
page.on('pageerror', (error) => console.error('page error:', error.message))
page.on('console', (message) => message.type() === 'error' && console.error('console:', message.text()))
await page.goto(values.path, { waitUntil: 'load' })
await page.waitForTimeout(Number(values.wait))
await page.screenshot({ path: values.out, fullPage: values.full })
// Prints the address the page ended on, which differs from `--path` after a redirect.
console.log(page.url().replace(base, ''), '→', values.out)
await browser.close()
