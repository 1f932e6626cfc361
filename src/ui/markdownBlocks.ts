// a blank line, and then a line that can't belong to a list or a quotation
const BETWEEN = /\n\s*\n(?=[^\s\d>*+-]|\*\*)/

/** Cuts a Markdown text where each part means the same by itself. */
export function markdownBlocks(text: string) {
  const blocks: string[] = []
  let insideCode = false
  for (const part of text.split(BETWEEN)) {
    if (insideCode) blocks.push(`${blocks.pop()}\n\n${part}`)
    else blocks.push(part)
    if (part.split('```').length % 2 === 0) insideCode = !insideCode
  }
  return blocks
}
