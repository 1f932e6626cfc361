/*
 * Loads the document types and offers lookups by code for names, icons and colours. Without an
 * encounter the result goes into a remembered store and is fetched only if that is empty; with
 * one, each new id starts a fresh load.
 */
import { computed, reactive, watch } from 'vue'
import { medicalAPI, type DocTypes } from '@/api/medical'
import { refuseFailed } from '@/lib/reply'
import { remembered } from '@/store/remembered'
import { useLoaded } from '@/ui/useLoaded'
import { classAccent, docTypeIcon, docTypeName, findDocType } from './model/docTypes'

/** The kinds of documents: all of them, or those that one encounter leads to. */
export function useDocTypes(consultationId?: () => string | undefined) {
  const loaded = useLoaded<DocTypes>(
    async () => {
      const reply = refuseFailed(await medicalAPI.getDocTypes(consultationId?.()))
      // An empty reply is turned into an error, so that it counts as a failed load and not as a
      // list of nothing.
      if (!reply.doc_types?.length && !reply.groups?.length) throw new Error('No document types')
      return reply
    },
    consultationId ? { immediate: false } : { into: remembered('docTypes'), immediate: false },
  )
  if (consultationId)
    watch(consultationId, (id) => void (id && loaded.restart()), {
      immediate: true,
      // what belongs to the last one is gone at once
      flush: 'sync',
    })
  else if (!loaded.value) void loaded.reload()

  const groups = computed(() => loaded.value?.groups ?? [])
  // If the reply has only groups, the flat list is put together from them.
  const types = computed(() => loaded.value?.doc_types ?? groups.value.flatMap(({ doc_types }) => doc_types))
  return reactive({
    groups,
    types,
    scenario: computed(() => loaded.value?.scenario ?? ''),
    loading: computed(() => loaded.loading),
    state: computed(() => loaded.state),
    reload: loaded.reload,
    fetch: loaded.fetch,
    // The lookups read the types at each call, so they follow a later load.
    find: (code?: string) => findDocType(types.value, code),
    nameOf: (code: string, none?: string) => docTypeName(types.value, code, none),
    iconOf: (code: string) => docTypeIcon(types.value, code),
    accentOf: (code: string) => classAccent(findDocType(types.value, code)?.record_class),
  })
}
export type DocTypeList = ReturnType<typeof useDocTypes>
