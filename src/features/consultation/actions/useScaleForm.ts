/*
 * Holds one choice for each question by its index and derives progress and score from them.
 */
import { computed, ref, watch } from 'vue'
import { chosenOf, scaleScore, type ScaleChoice, type ScaleItem } from '@/lib/scales'

/** The answers to a scale's questions; another scale begins without any. */
export function useScaleForm(items: () => ScaleItem[]) {
  const choices = ref<(ScaleChoice | undefined)[]>([])
  // Runs at once when the items change, so that old answers are never scored against new
  // questions.
  watch(items, () => (choices.value = []), { flush: 'sync' })

  function choose(index: number, option: number) {
    if (!items()[index]?.multi) return void (choices.value[index] = option)
    const chosen = chosenOf(choices.value[index])
    // Toggles the option: with [0, 2] chosen, 2 leaves [0] and 1 gives [0, 2, 1].
    choices.value[index] = chosen.includes(option)
      ? chosen.filter((one) => one !== option)
      : [...chosen, option]
  }

  const answered = computed(() => choices.value.filter((choice) => chosenOf(choice).length).length)
  return {
    choices,
    choose,
    answered,
    complete: computed(() => answered.value === items().length),
    score: computed(() => scaleScore(items(), choices.value)),
  }
}
