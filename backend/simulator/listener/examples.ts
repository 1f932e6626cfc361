import { hash } from '../dice'
import { sections } from './lines'

export interface Example {
  /** What the line means: "smoking", ".onset", "!advise.rest". */
  meaning: string
  text: string
}

const FILES: ReadonlyArray<readonly [file: string, mark: string]> = [
  ['symptoms.txt', ''],
  ['history.txt', ''],
  ['sides.txt', ''],
  ['acts.txt', '!'],
]
export const EXAMPLES: readonly Example[] = FILES.flatMap(([file, mark]) =>
  [...sections(file)].flatMap(([meaning, lines]) => lines.map((text) => ({ meaning: mark + meaning, text }))),
)
/** A third of the lines is never learned: it shows how the listener does on lines that it hasn't seen. */
export const isTest = ({ text }: Example) => hash(text) % 3 === 0
