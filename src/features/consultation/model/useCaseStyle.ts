import { computed, ref } from 'vue'
import { CASE_STYLE_DIMENSIONS, DIFFICULTY_STYLE_PRESETS, type CaseStyle, type Difficulty } from './caseStyle'

/** How difficult the next patient shall be, and in what way. */
export function useCaseStyle(initial: Difficulty = 'normal') {
  const difficulty = ref(initial)
  const style = ref<CaseStyle>({ ...DIFFICULTY_STYLE_PRESETS[initial] })

  /** How many dimensions differ from the difficulty's own. */
  const customized = computed(() => {
    const preset = DIFFICULTY_STYLE_PRESETS[difficulty.value]
    return CASE_STYLE_DIMENSIONS.filter(({ key }) => style.value[key] !== preset[key]).length
  })

  function applyDifficulty(value: Difficulty) {
    difficulty.value = value
    style.value = { ...DIFFICULTY_STYLE_PRESETS[value] }
  }

  return { difficulty, style, customized, applyDifficulty }
}
