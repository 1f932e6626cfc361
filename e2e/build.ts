import { execFileSync } from 'node:child_process'

export const OUT_DIR = process.env.E2E_OUT || '.local/e2e'

/** One build serves all workers; REUSE_BUILD=1 takes the last one. */
export default function build() {
  if (process.env.REUSE_BUILD === '1') return
  execFileSync(
    'node',
    ['scripts/vite.mjs', 'build', '--bypass-lock', '--mode', 'test', '--logLevel', 'warn'],
    {
      env: { ...process.env, OUT_DIR },
      stdio: 'inherit',
    },
  )
}
