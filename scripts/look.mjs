// Builds the tree into a folder of its own and serves it with the control road and a world in memory.
// Usage: npm run look -- 4201
import { execFileSync, spawn } from 'node:child_process'

const port = process.argv[2] ?? '4200'
const env = {
  ...process.env,
  PORT: port,
  OUT_DIR: `.local/look-${port}`,
  LOCAL_CONTROL: '1',
  LOCAL_WORLD: 'memory',
}
execFileSync('node', ['scripts/vite.mjs', 'build', '--bypass-lock', '--mode', 'test', '--logLevel', 'warn'], {
  env,
  stdio: 'inherit',
})
spawn('node', ['scripts/vite.mjs', 'preview', '--bypass-lock', '--outDir', env.OUT_DIR], {
  env,
  stdio: 'inherit',
})
