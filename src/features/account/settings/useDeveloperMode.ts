import { useTimeoutFn } from '@vueuse/core'
import { reactive, ref } from 'vue'
import { local } from '@/lib/storage'

/** The router lets the developer's pages open while it is "1". */
const KEY = 'yqzDevMode'
const TAPS = 7
const HINTS_FROM = 4
const PAUSE = 2000

/** Seven taps, none more than two seconds after the one before, switch developer mode. */
export function useDeveloperMode() {
  const on = ref(local.get(KEY) === '1')
  const hint = ref('')
  const hintMs = ref(PAUSE)
  let taps = 0

  const forget = useTimeoutFn(() => (taps = 0), PAUSE, { immediate: false })
  const silence = useTimeoutFn(() => (hint.value = ''), hintMs, { immediate: false })

  function say(text: string, ms = PAUSE) {
    hint.value = text
    hintMs.value = ms
    silence.start()
  }

  function tap() {
    taps++
    forget.start()
    if (taps < HINTS_FROM) return
    if (taps < TAPS) return say(`再点 ${TAPS - taps} 次${on.value ? '关闭' : '开启'}开发者模式`)
    taps = 0
    on.value = !on.value
    if (on.value) local.set(KEY, '1')
    else local.remove(KEY)
    say(on.value ? '🧪 开发者模式已开启' : '开发者模式已关闭', 3000)
  }

  return reactive({ on, hint, tap })
}
