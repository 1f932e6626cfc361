import { EXAMPLES, isTest, type Example } from './examples'
import { hear } from './hear'

/** Whether the listener finds the meaning that a line was written for. */
export function understood({ meaning, text }: Example) {
  const heard = hear(text)
  if (meaning.startsWith('.')) return heard.some(({ side }) => side === meaning.slice(1))
  if (meaning.startsWith('!')) return heard.some(({ act }) => act === meaning.slice(1).split('.')[0])
  return heard.some((clause) => clause.act === 'ask' && clause.meaning === meaning)
}

/** The lines kept out of the table, and those of them that are misunderstood. */
export function examine() {
  const lines = EXAMPLES.filter(isTest)
  return { lines, missed: lines.filter((line) => !understood(line)) }
}
