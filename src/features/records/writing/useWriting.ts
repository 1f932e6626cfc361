import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { consultationAPI, type ConsultationRecord } from '@/api/consultation'
import { useScenarios } from '@/features/consultation'
import type { CaseElement } from '@/lib/caseElements'
import { refuseFailed } from '@/lib/reply'
import { useLoaded } from '@/ui/useLoaded'
import { DEFAULT_TYPE } from '../model/docTypes'
import { SCENARIO_NAMES } from '../model/encounter'
import { useDocTypes } from '../useDocTypes'
import { useDocument } from './useDocument'

/** The three steps of writing a record: the encounter, the kind of document, its fields. */
export function useWriting() {
  const step = ref<1 | 2 | 3>(1)
  const encounter = shallowRef<ConsultationRecord | null>(null)
  const chosen = ref('')
  /** The trainee has just come to this encounter and hasn't chosen anything yet. */
  let fresh = false

  const all = useDocTypes()
  const offer = useDocTypes(() => encounter.value?.id)
  const document = useDocument()

  const scenarios = useScenarios()
  const scenarioName = ({
    scenario_type: type = 'outpatient_visit',
  }: Pick<ConsultationRecord, 'scenario_type'>) =>
    scenarios.value?.find(({ key }) => key === type)?.name || SCENARIO_NAMES[type] || type

  /** Where the encounter has no offer of its own, everything there is. */
  const list = computed(() => (offer.scenario || offer.loading ? offer : all))
  const type = computed(() => offer.find(chosen.value) ?? all.find(chosen.value))

  function suggest() {
    const { types } = list.value
    if (!fresh || step.value !== 2 || !types.length) return
    fresh = false
    chosen.value = (types.find(({ doc_type }) => doc_type === DEFAULT_TYPE) ?? types[0])?.doc_type ?? ''
  }
  watch([() => list.value.types, step], suggest)

  const elements = useLoaded<CaseElement[]>(
    async () =>
      refuseFailed(await consultationAPI.coach({ consultationId: encounter.value?.id ?? '' }))
        .case_elements ?? [],
    { immediate: false },
  )
  watch(
    () => encounter.value?.id,
    (id) => void (id && elements.restart()),
  )

  function begin(one: ConsultationRecord) {
    document.close()
    encounter.value = one
    chosen.value = ''
    fresh = true
    step.value = 2
    suggest()
  }

  const writing = reactive({
    step,
    encounter,
    type,
    list,
    all,
    document,
    elements: computed(() => elements.value ?? []),
    scenarioName,
    begin,

    choose(code: string) {
      fresh = false
      chosen.value = code
    },
    /** On to the fields, where other texts may take the place of the trainee's own. */
    write(texts?: Record<string, string>) {
      if (!encounter.value || !type.value) return
      document.open(encounter.value.id, type.value, texts)
      step.value = 3
    },
    back() {
      document.close()
      step.value = step.value === 3 ? 2 : 1
    },
    /** Handed in: another document about the same encounter, or back to the first step. */
    done(another: boolean) {
      document.finish()
      chosen.value = ''
      fresh = false
      if (!another) encounter.value = null
      step.value = another ? 2 : 1
    },
    leave() {
      document.close()
      encounter.value = null
      chosen.value = ''
      step.value = 1
    },
  })
  return writing
}
export type Writing = ReturnType<typeof useWriting>
