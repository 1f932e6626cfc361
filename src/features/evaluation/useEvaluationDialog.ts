import { reactive, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'

interface DialogTexts {
  failed?: string
  /** How the page tells that nothing opens. */
  say?: (text: string, kind?: 'error') => unknown
}

/**
 * One evaluation at a time in a dialog. `fetch` gives null when there is none; `none` is said then. The value
 * stays after `close`, so that the dialog keeps its content while it goes.
 */
export function useEvaluationDialog<T>(
  fetch: (id: string) => Promise<T | null>,
  none: MaybeRefOrGetter<string>,
  { failed = '评价加载失败，请重试', say = showToast }: DialogTexts = {},
) {
  const run = useRun()
  const value = shallowRef<T | null>(null)

  const dialog = reactive({
    value,
    open: false,
    /** The id whose evaluation is on its way. */
    fetching: '',

    async show(id: string) {
      const alive = run.begin()
      dialog.fetching = id
      try {
        const found = await limited(() => fetch(id), undefined, alive.signal)
        if (!run.shown() || !alive()) return
        if (found === null) return void say(toValue(none))
        value.value = found
        dialog.open = true
      } catch (reason) {
        if (run.shown() && alive()) say(errorText(reason, failed), 'error')
      } finally {
        if (alive()) dialog.fetching = ''
      }
    },

    close() {
      dialog.open = false
    },
  })
  return dialog
}
