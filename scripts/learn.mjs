// Makes the table anew that tells which lines mean the same, out of all that patients can be asked. New lines count
// at once; this only teaches the others from them, so it is worth the minutes after many. Usage: npm run learn
import { writeFileSync } from 'node:fs'
import { runnerImport } from 'vite'

const { module } = await runnerImport('./backend/simulator/lessons.ts', {
  configFile: false,
  logLevel: 'error',
})
writeFileSync('backend/simulator/talk/likeness.txt', module.studied())
