import { toReactive } from '@vueuse/core'
import { computed } from 'vue'
import { smsAPI, type SmsConfig } from '@/api/sms'
import { granted } from '@/lib/reply'
import { useLoaded } from '@/ui/useLoaded'

const USUAL: SmsConfig = {
  register_required: false,
  login_enabled: true,
  code_length: 6,
  expire_seconds: 300,
}

/** Where the server asks for texted codes; until it says so, as most do. */
export function useSmsConfig() {
  const answer = useLoaded(() => smsAPI.getConfig().then(granted), { immediate: false })
  return { answer, smsConfig: toReactive(computed(() => ({ ...USUAL, ...answer.value }))) }
}
