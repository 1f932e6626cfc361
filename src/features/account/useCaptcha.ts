import { computed, reactive, ref, watch } from 'vue'
import { captchaAPI } from '@/api/captcha'
import { granted } from '@/lib/reply'
import { useLoaded } from '@/ui/useLoaded'

/** A picture captcha with what was typed for it. */
export function useCaptcha() {
  const challenge = useLoaded(() => captchaAPI.generate().then(granted), { immediate: false })
  const code = ref('')
  watch(
    () => challenge.value,
    () => (code.value = ''),
    { flush: 'sync' },
  )

  /** Resolves to whether the next captcha has come. On a slow network a second tap waits for the first. */
  async function refresh() {
    const arrived = await challenge.fetch()
    // the last one is used up
    if (!arrived) challenge.value = null
    return arrived
  }

  return reactive({
    id: computed(() => challenge.value?.captcha_id ?? ''),
    image: computed(() => challenge.value?.image ?? ''),
    loading: computed(() => challenge.loading),
    error: computed(() => challenge.error),
    code,
    refresh,
  })
}

export type Captcha = ReturnType<typeof useCaptcha>
