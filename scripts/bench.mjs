// Measures in a real browser, the CPU slowed four times. A benchmark, not a test: it prints and never fails.
// Usage: npm run bench [-- home chat …]: only these of scripts/bench beside the first screens.
import { execFileSync, spawn } from 'node:child_process'
import { readdirSync, readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import { openBrowser, signIn } from './browser.mjs'
import { freePort } from './port.mjs'

const OUT_DIR = '.local/bench'
/**
 * Picked once and handed on through env, so that the server and the addresses used below agree.
 */
const PORT = String(await freePort())
const base = `http://localhost:${PORT}`
const env = { ...process.env, OUT_DIR, PORT, LOCAL_CONTROL: '1', LOCAL_WORLD: 'memory' }
const row = (label, value) => console.log(`${label.padEnd(64)} ${value}`)
/**
 * Sorts a copy and takes the middle: index 4 of 9 values. With an even number it is the upper of
 * the two middle ones.
 */
const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

execFileSync('node', ['scripts/vite.mjs', 'build', '--bypass-lock', '--mode', 'test', '--logLevel', 'warn'], {
  env,
  stdio: 'inherit',
})
// Comes after the app's build because it writes to the bare folder inside the same output, which
// an app build that empties its folder would delete.
execFileSync(
  'node',
  [
    'scripts/vite.mjs',
    'build',
    '--bypass-lock',
    '--config',
    'scripts/bench/bare/vite.config.ts',
    '--logLevel',
    'warn',
  ],
  {
    env,
    stdio: 'inherit',
  },
)
const server = spawn('node', ['scripts/vite.mjs', 'preview', '--bypass-lock', '--outDir', OUT_DIR], {
  env,
  stdio: 'ignore',
})
const browser = await openBrowser()

/** Milliseconds from navigation until `selector` is painted, as the middle of several fresh visits. */
async function firstScreen(path, who, selector, visits = 9) {
  const times = []
  for (let visit = 0; visit < visits; visit++) {
    // A new context for each visit starts with an empty cache, so no visit gains from the one
    // before.
    const context = await browser.newContext({
      baseURL: base,
      viewport: { width: 390, height: 844 },
      isMobile: true,
      hasTouch: true,
    })
    await signIn(context, base, who)
    const page = await context.newPage()
    const client = await context.newCDPSession(page)
    await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    // Looks once per frame from before the page's own code runs. When the element is there, the
    // timeout inside the next frame callback puts the reading after that frame's paint.
    // performance.now() counts from the start of the navigation.
    await page.addInitScript((wanted) => {
      const look = () => {
        if (document.querySelector(wanted))
          requestAnimationFrame(() => setTimeout(() => (window.seenAt = performance.now())))
        else requestAnimationFrame(look)
      }
      requestAnimationFrame(look)
    }, selector)
    await page.goto(path, { waitUntil: 'commit' })
    await page.waitForFunction(() => window.seenAt)
    times.push(await page.evaluate(() => window.seenAt))
    await context.close()
  }
  return median(times)
}

/** Size of what an entry page loads before anything is on the screen, gzipped. */
function firstLoad(file) {
  const html = readFileSync(`${OUT_DIR}/${file}`, 'utf8')
  // Counts only the assets named in the HTML itself, each gzipped on its own; what scripts import
  // later is left out.
  const files = [...html.matchAll(/(?:src|href)="(\/assets\/[^"]+)"/g)].map(
    (match) => `${OUT_DIR}${match[1]}`,
  )
  const size = files.reduce((sum, one) => sum + gzipSync(readFileSync(one)).length, 0)
  return `${(size / 1024).toFixed(1)} KiB gzipped in ${files.length} files`
}

// Waits about ten seconds at most for the server started above. Any answer will do, even an error
// status, since fetch rejects only when no connection is made.
for (let tries = 0; tries < 100; tries++) {
  if (await fetch(`${base}/version.json`).catch(() => null)) break
  await new Promise((done) => setTimeout(done, 100))
}

try {
  row('first load of index.html', firstLoad('index.html'))
  row('first load of offline.html', firstLoad('offline.html'))
  const bare = await firstScreen('/bare/index.html', 'nobody', 'h1')
  row('bare page of the same stack, painted after', `${bare.toFixed(0)} ms`)
  for (const [label, path, who] of [
    ['landing page', '/', 'nobody'],
    ['home, signed in', '/home', '13800000001'],
  ]) {
    // Vue sets data-v-app when it mounts, so a heading put into #app before that does not count.
    // Against a bare page of 200 ms, 300 ms would print as 1.50 × bare.
    const time = await firstScreen(path, who, '#app[data-v-app] h1')
    row(`${label}, painted and usable after`, `${time.toFixed(0)} ms = ${(time / bare).toFixed(2)} × bare`)
  }
  const all = readdirSync('scripts/bench').filter((name) => name.endsWith('.mjs'))
  // The argument chat becomes chat.mjs; without arguments every .mjs file of the folder runs. Each
  // exports a function that resolves to pairs of label and value.
  const wanted = process.argv.slice(2).map((name) => `${name}.mjs`)
  for (const name of wanted.length ? wanted : all) {
    const { default: measure } = await import(`./bench/${name}`)
    for (const [label, value] of await measure({ browser, base, signIn })) row(label, value)
  }
} finally {
  await browser.close()
  server.kill()
}
