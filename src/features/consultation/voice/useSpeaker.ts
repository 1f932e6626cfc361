import { useEventListener } from '@vueuse/core'
import { onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { speechAPI, type SpeechOptions } from '@/api/speech'
import { limited } from '@/lib/limited'
import { detectClientEnv } from '@/native/channel'
import { bridge } from '@/native/shell'
import type { ConsultationMessage } from '@/store/types'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'

/** The trainee can't speak while a voice is being made. */
const LONGEST_WAIT = 20

/** Four frames of nothing. */
const SILENCE = `data:audio/mpeg;base64,${btoa(`\xff\xfb\x10\xc4${'\0'.repeat(100)}`.repeat(4))}`

interface WechatBridge {
  invoke: (name: string, options: object, done: () => void) => void
}

const bytesOf = (base64: string) => Uint8Array.from(atob(base64), (character) => character.charCodeAt(0))
const nameOf = (reason: unknown) => (reason as Error | null)?.name

/** Marks the buttons that start and stop a voice. */
export const SPEECH_CONTROL = 'data-speech-control'

/** Reads lines aloud, one at a time, and falls silent when the page is left. */
export function useSpeaker(voice: () => SpeechOptions) {
  const run = useRun()
  /** "refused" waits for a touch, without which the browser plays nothing. */
  const state = ref<'silent' | 'preparing' | 'refused' | 'playing'>('silent')
  const line = shallowRef<ConsultationMessage>()
  let alive = run.begin()

  // one player for all lines: once a touch has started it, browsers let it start by itself
  const player = new Audio()
  player.preload = 'auto'
  player.setAttribute('playsinline', '')

  function stop() {
    alive = run.begin()
    player.pause()
    if (player.src) URL.revokeObjectURL(player.src)
    player.removeAttribute('src')
    state.value = 'silent'
    line.value = undefined
  }

  function fail(notice: string, reason: unknown) {
    console.error(notice, nameOf(reason))
    stop()
    showToast(notice, 'error')
  }

  async function start(again = false) {
    const mine = alive
    state.value = 'preparing'
    try {
      await player.play()
      if (mine()) state.value = 'playing'
    } catch (reason) {
      if (!mine()) return
      if (nameOf(reason) !== 'NotAllowedError') return fail('音频播放失败，请重试', reason)
      if (again) return stop()
      state.value = 'refused'
      showToast('点击屏幕播放语音')
    }
  }

  async function speak(message: ConsultationMessage) {
    stop()
    const mine = alive
    line.value = message
    state.value = 'preparing'
    try {
      const { markdownToPlainText } = await import('@/lib/markdown')
      const text = markdownToPlainText(message.content)
      if (!mine()) return
      if (!text) return stop()
      const { success, audio_base64, content_type } = await limited(
        () => speechAPI.synthesize(text, voice()),
        LONGEST_WAIT,
        mine.signal,
      )
      if (!mine()) return
      if (!success || !audio_base64) throw new Error('No audio')
      player.src = URL.createObjectURL(
        new Blob([bytesOf(audio_base64)], { type: content_type || 'audio/mp3' }),
      )
    } catch (reason) {
      if (mine()) fail('语音合成失败', reason)
      return
    }
    await start()
  }

  /** What the button beside a line does. */
  function toggle(message: ConsultationMessage) {
    if (state.value === 'refused' && line.value === message) void start(true)
    else if (state.value === 'playing') stop()
    else void speak(message)
  }

  /** WeChat plays nothing by itself before a touch has started the player. */
  let locked = detectClientEnv().inWechat
  async function unlock() {
    if (!locked || state.value !== 'silent') return
    player.src = SILENCE
    try {
      await player.play()
      locked = false
      console.info('音频上下文已解锁')
    } catch (reason) {
      console.warn('音频解锁失败，将在用户交互时重试:', nameOf(reason))
    }
    if (player.src === SILENCE) player.pause()
  }
  if (locked) bridge<WechatBridge>('WeixinJSBridge')?.invoke('getNetworkType', {}, () => void unlock())

  useEventListener(
    document,
    ['touchend', 'click'],
    ({ target }) => {
      const onControl = target instanceof Element && target.closest(`[${SPEECH_CONTROL}]`)
      if (state.value === 'refused' && !onControl) void start(true)
      else void unlock()
    },
    { capture: true, passive: true },
  )
  useEventListener(player, 'ended', () => state.value === 'playing' && stop())
  useEventListener(
    player,
    'error',
    () => state.value === 'playing' && fail('音频播放失败，请重试', player.error),
  )
  onScopeDispose(stop)

  return reactive({ state, line, speak, toggle })
}
