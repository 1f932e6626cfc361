import { computed, reactive, ref, watch } from 'vue'
import type { DocType } from '@/api/medical'
import { usePageShown } from '@/ui/pageShown'
import { useReloadHold } from '@/ui/useReloadHold'
import { forgetDraft, hasText, keepDraft, readDraft } from './drafts'

/** The document under the trainee's hands: its texts and the time spent on it, both kept until it is handed in. */
export function useDocument() {
  const shown = usePageShown()
  const place = ref<readonly [consultationId: string, docType: string] | null>(null)
  const texts = ref<Record<string, string>>({})
  let spent = 0
  let since = 0

  const elapsed = () => spent + (since ? Date.now() - since : 0)
  const writing = computed(() => shown.value && place.value !== null)
  watch(
    writing,
    (runs) => {
      spent = elapsed()
      since = runs ? Date.now() : 0
    },
    { flush: 'sync' },
  )
  useReloadHold(() => writing.value && hasText(texts.value))

  watch(texts, (now) => place.value && keepDraft(...place.value, { texts: now, ms: elapsed() }), {
    deep: true,
  })

  function close() {
    if (place.value) keepDraft(...place.value, { texts: texts.value, ms: elapsed() })
    place.value = null
  }

  return reactive({
    texts,
    /** Brings back what was written, unless other texts are to take its place. */
    open(consultationId: string, { doc_type, fields }: DocType, others?: Record<string, string>) {
      close()
      const kept = readDraft(consultationId, doc_type)
      const from = others ?? kept?.texts ?? {}
      texts.value = Object.fromEntries(fields.map(({ key }) => [key, from[key] ?? '']))
      spent = kept?.ms ?? 0
      place.value = [consultationId, doc_type]
    },
    close,
    /** It was handed in. */
    finish() {
      if (place.value) forgetDraft(...place.value)
      place.value = null
    },
    seconds: () => Math.round(elapsed() / 1000),
  })
}
