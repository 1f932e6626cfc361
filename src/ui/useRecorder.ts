import { onScopeDispose, reactive, ref, watch } from 'vue'
import { openMicrophone, pickRecorderMimeType, record } from '@/lib/recording'
import { usePageShown } from './pageShown'

interface RecorderOptions {
  /** In order of preference. */
  types: readonly string[]
  audio?: MediaTrackConstraints
  /** Milliseconds between two pieces; without it the clip comes in one. */
  slice?: number
}

const VOICE = { echoCancellation: true, noiseSuppression: true }

/**
 * Records one clip at a time. The microphone is open only meanwhile: `stop`, `cancel` and leaving the page close
 * it, also when its permission is still being asked for.
 */
export function useRecorder({ types, audio = VOICE, slice }: RecorderOptions) {
  const state = ref<'idle' | 'opening' | 'recording' | 'stopping'>('idle')
  const seconds = ref(0)
  let run = new AbortController()
  let clip: ReturnType<typeof record> | undefined
  let startedAt = 0
  let ticker: ReturnType<typeof setInterval> | undefined

  /** Closes the microphone and forgets what was recorded. */
  function cancel() {
    run.abort()
    clearInterval(ticker)
    clip = undefined
    state.value = 'idle'
  }

  /** False when it was stopped before the microphone was open; rejects when there is none to be had. */
  async function start() {
    if (state.value !== 'idle') return false
    const mine = (run = new AbortController())
    state.value = 'opening'
    seconds.value = 0
    try {
      const stream = await openMicrophone(audio, mine.signal)
      clip = record(stream, pickRecorderMimeType(types), slice)
    } catch (reason) {
      if (mine.signal.aborted) return false
      cancel()
      throw reason
    }
    startedAt = Date.now()
    ticker = setInterval(() => (seconds.value = Math.floor((Date.now() - startedAt) / 1000)), 200)
    state.value = 'recording'
    return true
  }

  /** The clip and its length, or null when nothing was being recorded. */
  async function stop() {
    const [mine, recorded, ms] = [run, clip, Date.now() - startedAt]
    if (state.value !== 'recording' || !recorded) {
      if (state.value === 'opening') cancel()
      return null
    }
    clearInterval(ticker)
    state.value = 'stopping'
    recorded.stop()
    const sound = await recorded.audio
    if (mine.signal.aborted) return null
    cancel()
    return { audio: sound, ms }
  }

  const shown = usePageShown()
  watch(shown, (isShown) => isShown || cancel())
  onScopeDispose(cancel)
  return reactive({ state, seconds, start, stop, cancel })
}
