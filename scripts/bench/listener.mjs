import { runnerImport } from 'vite'

/** How well the simulated people understand lines that they were never taught, and how fast. */
export default async function listener() {
  const { module } = await runnerImport('./backend/simulator/listener/exam.ts', {
    configFile: false,
    logLevel: 'error',
  })
  const start = performance.now()
  const first = module.examine()
  const learnt = performance.now() - start
  const { lines, missed } = first
  return [
    [
      'example lines kept out of the table that are understood',
      `${(100 * (1 - missed.length / lines.length)).toFixed(1)} % of ${lines.length}`,
    ],
    ['reading the tables and hearing all of them', `${learnt.toFixed(0)} ms`],
  ]
}
