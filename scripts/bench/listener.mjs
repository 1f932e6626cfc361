/*
 * Scores the patient simulator without a browser: its TypeScript modules are loaded through Vite,
 * run over their own held-out lines, and the misses become percentages. With 40 missed of 1000, a
 * row reads 96.0 % of 1000.
 */
import { runnerImport } from 'vite'

/** How well the simulated people understand lines that they were never taught, and how fast. */
export default async function listener() {
  // The app's own Vite config is left out, so only the simulator's modules are loaded.
  const load = (file) => runnerImport(`./backend/simulator/${file}`, { configFile: false, logLevel: 'error' })
  const { module } = await load('listener/exam.ts')
  // The clock starts after the import, so loading and compiling don't count.
  const start = performance.now()
  const first = module.examine()
  const learnt = performance.now() - start
  const { lines, missed } = first
  const { answered, answeredOnWard } = (await load('answered.ts')).module
  const before = performance.now()
  const { count, missed: unanswered } = answered()
  const talked = performance.now() - before
  // Runs after the clock was read, so the ward talks add nothing to the time shown.
  const ward = answeredOnWard()
  return [
    [
      'example lines kept out of the table that are understood',
      `${(100 * (1 - missed.length / lines.length)).toFixed(1)} % of ${lines.length}`,
    ],
    ['reading the tables and hearing all of them', `${learnt.toFixed(0)} ms`],
    [
      'lines of talks kept out of the sheets that get all of their answer and nothing else',
      `${(100 * (1 - unanswered.length / count)).toFixed(1)} % of ${count}`,
    ],
    ['reading the sheets and answering all of them', `${talked.toFixed(0)} ms`],
    [
      'the same of talks with relatives and colleagues',
      `${(100 * (1 - ward.missed.length / ward.count)).toFixed(1)} % of ${ward.count}`,
    ],
  ]
}
