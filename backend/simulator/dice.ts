/** A number that always comes out the same for the same text. */
export function hash(text: string) {
  let value = 2166136261
  for (let at = 0; at < text.length; at++) value = Math.imul(value ^ text.charCodeAt(at), 16777619)
  value ^= value >>> 15
  return Math.imul(value, 2246822507) >>> 0
}

/** Picks one of several by a text, so that a talk can be played again word for word. */
export const pick = <T>(choices: readonly T[], by: string): T => choices[hash(by) % choices.length] as T
