// Everything that must hold, on a machine that has only Node: types, lint, unit tests, browser tests.
import { execFileSync } from 'node:child_process'
import { findChromium } from './browser.mjs'

const run = (command, ...args) => execFileSync(command, args, { stdio: 'inherit' })
const step = (name, action) => {
  console.log(`\n— ${name}`)
  action()
}

function installChromium() {
  if (process.getuid?.() === 0 && has('apt-get')) {
    run('apt-get', 'update', '-qq')
    run('apt-get', 'install', '-y', '-qq', 'chromium', 'fonts-noto-cjk', 'fonts-noto-color-emoji')
  } else {
    run('npx', 'playwright', 'install', '--with-deps', 'chromium')
  }
}

function has(command) {
  try {
    execFileSync('/bin/sh', ['-c', `command -v ${command}`])
    return true
  } catch {
    return false
  }
}

try {
  step('types', () => run('npm', 'run', '--silent', 'types'))
  step('lint', () => run('npm', 'run', '--silent', 'lint'))
  step('unit tests', () => run('npx', 'vitest', 'run'))
  if (!findChromium()) step('install Chromium', installChromium)
  step('browser tests', () => run('npx', 'playwright', 'test'))
} catch {
  process.exit(1)
}
