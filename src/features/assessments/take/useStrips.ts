import { reactive, ref, shallowRef, type Ref } from 'vue'
import { useRun } from '@/ui/useRun'

const SHOWN_FOR = 5000

/** What stands above the screens for a while: the clock's doings, and warnings. Grave ones stay. */
export function useStrips() {
  const page = useRun()
  const notice = ref('')
  const warning = shallowRef<{ level: string; text: string } | null>(null)

  function showFor<T>(place: Ref<T>, shown: T, nothing: T) {
    place.value = shown
    void page.wait(SHOWN_FOR).then(() => {
      if (place.value === shown) place.value = nothing
    })
  }

  return reactive({
    notice,
    warning,
    note: (text: string) => showFor(notice, text, ''),
    warn(level: string, text: string) {
      if (level === 'critical') warning.value = { level, text }
      else showFor(warning, { level, text }, null)
    },
  })
}
