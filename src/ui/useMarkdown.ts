import { shallowRef } from 'vue'
import { later } from '@/lib/later'

const markdown = shallowRef<typeof import('@/lib/markdown')>()

/** The Markdown module, which has a chunk of its own; undefined until that has arrived. */
export function useMarkdown() {
  if (!markdown.value) later(async () => (markdown.value = await import('@/lib/markdown')))
  return markdown
}
