/*
 * Ties a button to the recorder: pressing starts it, and releasing stops it and passes the audio
 * on. A watcher calls the same release at the time limit, so both ways of ending share one path.
 * The flag `held` tells a press that is still waiting for the microphone whether the button has
 * been let go. Clips that are too short and failures to start end in a toast.
 */
import { computed, reactive, watch } from 'vue'
import { shellPlatform } from '@/native/shell'
import { showToast } from '@/ui/toast'
import { useRecorder } from '@/ui/useRecorder'

const RECORDER_MIME_TYPES = ['audio/webm', 'audio/webm;codecs=opus', 'audio/mp4', 'audio/ogg', 'audio/wav']
const SHORTEST_MS = 500
const LONGEST_SECONDS = 60

const REFUSED: Record<string, string> = {
  android: '麦克风权限被拒绝，请在系统设置 > 应用 > 云岐舟 > 权限中允许',
  ios: '麦克风权限被拒绝，请在系统设置 > 云岐舟 > 麦克风中开启',
  web: '麦克风权限被拒绝，请在浏览器设置中允许',
}
const UNSUPPORTED = '您的设备不支持录音功能'
const MISSING = '未检测到麦克风设备'
const TAKEN = '麦克风被其他应用占用'

/** Older web views have names of their own. */
const FAULTS: Record<string, string | undefined> = {
  NotSupportedError: UNSUPPORTED,
  ReferenceError: UNSUPPORTED,
  NotFoundError: MISSING,
  DevicesNotFoundError: MISSING,
  NotReadableError: TAKEN,
  TrackStartError: TAKEN,
  OverconstrainedError: '麦克风不满足录音要求',
  SecurityError: '安全限制：请使用 HTTPS 访问',
}

function faultText(name: string) {
  const platform = shellPlatform()
  // A platform without a text of its own gets the one for the browser.
  if (name === 'NotAllowedError' || name === 'PermissionDeniedError') return REFUSED[platform] ?? REFUSED.web
  return FAULTS[name] ?? `无法访问麦克风，请检查${platform === 'android' ? '应用' : ''}权限设置`
}

/** Records for as long as a button is held, and hands over what is long enough to be speech. */
export function useHoldToTalk(onClip: (audio: Blob) => void) {
  const recorder = useRecorder({ types: RECORDER_MIME_TYPES })
  let held = false

  const tooShort = () => showToast('录音时间太短，请按住说话', 'warning')

  async function press() {
    held = true
    try {
      // let go while the microphone was still opening, as when its permission was asked for
      if ((await recorder.start()) && !held) {
        recorder.cancel()
        tooShort()
      }
    } catch (reason) {
      const { name } = reason as Error
      console.error('录音失败:', name)
      showToast(faultText(name), 'error')
    }
  }

  async function release() {
    held = false
    // Reached without a recording when the limit already ended it, or when the microphone is still
    // opening; in the latter case `press` cancels.
    if (recorder.state !== 'recording') return
    const clip = await recorder.stop()
    if (!clip) return
    // Exactly 500 ms is enough, while an empty clip counts as too short however long it ran.
    if (clip.audio.size && clip.ms >= SHORTEST_MS) onClip(clip.audio)
    else tooShort()
  }

  // The button may still be down at 60 seconds; the clip goes out then, and letting go later does
  // nothing.
  watch(
    () => recorder.seconds,
    (seconds) => seconds >= LONGEST_SECONDS && void release(),
  )

  return reactive({
    recording: computed(() => recorder.state === 'recording'),
    seconds: computed(() => recorder.seconds),
    press,
    release,
  })
}
