// Everything that must hold, on a machine that has only Node: types, lint, unit tests, browser tests.
import { execFileSync, spawn } from 'node:child_process'
import { findChromium } from './browser.mjs'

const env = { ...process.env, ...(process.stdout.isTTY && { FORCE_COLOR: '1' }) }

/** Runs a command line beside the others and prints what it says once it has ended. */
const check = (name, line) =>
  new Promise((ended) => {
    const started = Date.now()
    const child = spawn(line, { shell: true, env, stdio: ['ignore', 'pipe', 'pipe'] })
    const output = []
    child.stdout.on('data', (piece) => output.push(piece))
    child.stderr.on('data', (piece) => output.push(piece))
    child.on('close', (code) => {
      console.log(
        `\n— ${name}: ${code ? 'failed' : 'passed'} after ${Math.round((Date.now() - started) / 1000)} s`,
      )
      process.stdout.write(Buffer.concat(output))
      ended(code === 0)
    })
  })

const has = (command) => {
  try {
    execFileSync('/bin/sh', ['-c', `command -v ${command}`])
    return true
  } catch {
    return false
  }
}

const installChromium =
  process.getuid?.() === 0 && has('apt-get')
    ? 'apt-get update -qq && apt-get install -y -qq chromium-headless-shell fonts-noto-cjk fonts-noto-color-emoji'
    : 'npx playwright install --with-deps chromium'

const passed = await Promise.all([
  check('types', 'npm run --silent types'),
  check('lint', 'npm run --silent lint'),
  check('unit tests', 'npm run --silent unit'),
  findChromium() ? true : check('install Chromium', installChromium),
])
if (passed.includes(false)) process.exit(1)

// alone: they load every core themselves
console.log('\n— browser tests')
try {
  execFileSync('npx', ['playwright', 'test'], { stdio: 'inherit' })
} catch {
  process.exit(1)
}
