/*
 * Sends a clip to speech recognition and hands the trimmed text to the caller; a clip that gives
 * no text ends in an error toast. Once its run is no longer alive, a clip reports nothing and
 * leaves the shared busy flag alone.
 */
import { reactive, ref } from 'vue'
import { speechAPI } from '@/api/speech'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { store } from '@/store'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'

/** Turns a clip into a line of the running consultation. */
export function useRecognition(onLine: (line: string) => void) {
  const run = useRun()
  const busy = ref(false)

  async function recognise(audio: Blob) {
    const alive = run.begin()
    busy.value = true
    let line = ''
    let notice = '语音识别失败，请重试'
    try {
      const { success, text } = await limited(
        () => speechAPI.recognize(audio, store.consultationId),
        undefined,
        alive.signal,
      )
      // A reply of blanks only trims to an empty line, so it gets the failure notice too.
      if (success) line = text?.trim() ?? ''
    } catch (reason) {
      notice = errorText(reason, notice)
    }
    if (!alive()) return
    busy.value = false
    if (line) onLine(line)
    else showToast(notice, 'error')
  }

  return reactive({ busy, recognise })
}
