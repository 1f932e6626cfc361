import DOMPurify from 'dompurify'
import MarkdownIt, { type StateInline } from 'markdown-it'
import { isAppPath } from './links'

const markdown = new MarkdownIt({ html: true, breaks: true, linkify: true })

const PAIRS: Record<string, { tag: string; pattern: RegExp }> = {
  '*': { tag: 'strong', pattern: /^\*\*(?=\S)(?:(?!\*\*(?!\*))[^])*\S\*\*(?!\*)/ },
  '~': { tag: 's', pattern: /^~~(?=\S)(?:(?!~~(?!~))[^])*\S~~(?!~)/ },
}

/** Standard Markdown leaves the marks standing in "**诊断：**急性阑尾炎", where no blank parts the words. */
function pairedMarks(state: StateInline, silent: boolean) {
  const pair = PAIRS[state.src.charAt(state.pos)]
  const found = pair?.pattern.exec(state.src.slice(state.pos, state.posMax))
  if (!pair || !found) return false
  const { posMax } = state
  const end = state.pos + found[0].length
  if (!silent) {
    state.push(`${pair.tag}_open`, pair.tag, 1)
    state.pos += 2
    state.posMax = end - 2
    state.md.inline.tokenize(state)
    state.push(`${pair.tag}_close`, pair.tag, -1)
  }
  state.pos = end
  state.posMax = posMax
  return true
}
markdown.inline.ruler.before('strikethrough', 'paired_marks', pairedMarks)

/** The boxes of a task list, "- [ ] 复查血常规". */
markdown.core.ruler.after('inline', 'task_boxes', ({ tokens }) =>
  tokens.forEach(({ children }, index) => {
    const first = children?.[0]
    if (first?.type !== 'text' || tokens[index - 2]?.type !== 'list_item_open') return
    first.content = first.content.replace(/^\[ \](?= )/, '☐').replace(/^\[x\](?= )/i, '☑')
  }),
)

// Chinese text follows an address without a blank, so the address ends with its last plain character
const ADDRESS = /^[a-z\d][\w.-]*(?::\d+)?(?:[/?#](?:[\w~!@#$%&*+=:;,.?/'-]|\([\w~!@#$%&*+=:;,.?/'-]*\))*)?/i
const addressLength = (text: string) => (ADDRESS.exec(text)?.[0] ?? '').replace(/[!:;,.?'*~_-]+$/, '').length
for (const scheme of ['http://', 'https://', 'www.'])
  markdown.linkify.add(scheme, {
    validate: (text, position) => addressLength(text.slice(position)),
    normalize(match) {
      if (scheme === 'www.') match.url = `http://${match.url}`
    },
  })
for (const scheme of ['http:', 'https:', '//']) markdown.linkify.add(scheme, null)

const purifier = DOMPurify(window)
purifier.addHook('afterSanitizeAttributes', (element) => {
  if (element instanceof HTMLElement && element.hasAttribute('style'))
    element.style.removeProperty('position')
  const address = element.nodeName === 'A' ? element.getAttribute('href') : null
  if (!address || isAppPath(address) || /^(?:#|mailto:|tel:)/i.test(address)) return
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noopener noreferrer')
})

/** Makes markup from outside harmless: no scripts, no forms, nothing that reaches beyond its own place. */
export const sanitizeHtml = (html: string) =>
  purifier.sanitize(html, {
    USE_PROFILES: { html: true },
    ADD_ATTR: ['target', 'rel'],
    FORBID_ATTR: ['class'],
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button'],
  })

const textOf = (value: unknown) => (value === null || value === undefined ? '' : String(value))

const escaped = (text: string) =>
  text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;').replace(/\r?\n/g, '<br>')

/** Most of what people say holds no mark and no markup, and a long talk holds many such lines. */
const PLAIN = /^[\p{L}\p{N}，。！？、：；…—～“”‘’（）]+$/u

/** Markdown as harmless HTML. */
export function renderMarkdown(value: unknown) {
  const text = textOf(value)
  if (!text) return ''
  if (PLAIN.test(text)) return `<p>${text}</p>\n`
  let html: string
  try {
    html = markdown.render(text)
  } catch {
    html = `<p>${escaped(text)}</p>`
  }
  return sanitizeHtml(html)
}

/** Markdown as plain text, for copying and reading aloud. */
export function markdownToPlainText(value: unknown) {
  const text = textOf(value)
  if (!text) return ''
  try {
    const html = markdown
      .render(text)
      .replace(/<\s*br\b[^>]*>\n?/gi, '\n')
      .replace(/(<\s*\/?\s*(?:thead|tbody|tr|th|td)\b[^>]*>)\s+/gi, '$1')
      .replace(/<\s*li\b[^>]*>/gi, '• ')
      .replace(/<\s*\/\s*(?:p|div|li|tr|h[1-6]|blockquote|pre)\s*>/gi, '\n')
      .replace(/<\s*\/\s*(?:th|td)\s*>/gi, '\t')
    const plain = new DOMParser().parseFromString(html, 'text/html').body.textContent ?? ''
    return plain
      .replace(/\n{3,}/g, '\n\n')
      .replace(/[ \t]+\n/g, '\n')
      .trim()
  } catch {
    return text
  }
}

export type MessagePart = { type: 'text'; value: string } | { type: 'image'; value: string; alt: string }

/** Cuts a message into its texts and the pictures between them. */
export function splitMarkdownImages(text: string | null | undefined): { parts: MessagePart[] } {
  const parts: MessagePart[] = []
  if (!text) return { parts }
  let end = 0
  for (const match of text.matchAll(/!\[([^\]]*)\]\((https?:\/\/[^)]+)\)/g)) {
    const [whole, alt = '', value = ''] = match
    if (match.index > end) parts.push({ type: 'text', value: text.slice(end, match.index).trim() })
    parts.push({ type: 'image', value, alt })
    end = match.index + whole.length
  }
  if (!parts.length) return { parts: [{ type: 'text', value: text }] }
  const rest = text.slice(end).trim()
  if (rest) parts.push({ type: 'text', value: rest })
  return { parts }
}
