/*
 * Plays a generated version of a consultation: one call prepares the record, then a loop streams
 * turn after turn until the server reports the last. Loading and regenerating share `open`, which
 * takes over the record and starts `play`, and that loop calls `nextTurn` for as long as `playing`
 * holds. Pausing only lowers this flag, while `generating` tells that the loop has not ended yet.
 * A failed turn sets `unsure`, which makes the next one fetch the record again before it asks for
 * more.
 */
import { computed, reactive, ref } from 'vue'
import {
  demoReplayAPI,
  type DemoReplayMessage,
  type DemoReplayRecord,
  type DemoReplayReply,
} from '@/api/demoReplay'
import { limited, PATIENCE } from '@/lib/limited'
import { refusalOf } from '@/lib/reply'
import { streamSSE } from '@/net/sse'
import { useRun } from '@/ui/useRun'

const BETWEEN_TURNS = 800
/**
 * The bar is held here until the server reports the end, since a talk may take more turns than its
 * target.
 */
const NEARLY = 96
const LABELS: Record<string, string> = { easy: '简易', normal: '普通', hard: '困难' }

interface Failure {
  icon: string
  text: string
  /** A membership helps. */
  membership: boolean
}

/** What a refused preparation says, with the texts for refusals that bring none. */
function failureOf(error: unknown, otherwise: string, vip: string, quota: string): Failure {
  const { code, message } = refusalOf(error)
  if (code === 'VIP_REQUIRED') return { icon: '👑', text: message || vip, membership: true }
  if (code === 'QUOTA_EXCEEDED') return { icon: '⏳', text: message || quota, membership: true }
  // The backend's message wins, then the friendly text attached to the error, and the caller's own
  // text comes last.
  const { friendlyMessage } = (error ?? {}) as { friendlyMessage?: string }
  return { icon: '😥', text: message || friendlyMessage || otherwise, membership: false }
}

/** Plays a talk once more, as the AI would have led it, turn by turn. */
export function useDemoReplay(consultationId: string) {
  const visit = useRun()
  const alive = visit.begin()
  const loading = ref(true)
  const failure = ref<Failure | null>(null)
  const replay = ref<DemoReplayRecord | null>(null)
  const messages = ref<DemoReplayMessage[]>([])
  const closingNotes = ref<string[]>([])
  const finished = ref(false)
  const playing = ref(false)
  const generating = ref(false)
  const typingText = ref('')
  const turnError = ref('')
  /** A turn may have been kept by the server although its end never arrived. */
  let unsure = false

  const studentTurns = computed(() => messages.value.filter(({ role }) => role === 'student').length)
  // With 3 student turns of 12 it shows 25, and with 12 of 12 it stays at 96 until `finished`. A
  // missing or zero target counts as 1, which avoids a division by zero.
  const progress = computed(() =>
    finished.value
      ? 100
      : Math.min(NEARLY, Math.round((studentTurns.value / (replay.value?.target_rounds || 1)) * 100)),
  )
  const basis = computed(() => {
    const { rounds_basis: { base, difficulty = '', factor } = {}, target_rounds: rounds } = replay.value ?? {}
    if (!base) return ''
    // hasOwn keeps a name inherited from Object.prototype from being taken for a label; an unknown
    // difficulty reads as 普通.
    const label = Object.hasOwn(LABELS, difficulty) ? LABELS[difficulty] : '普通'
    return `示教轮数：基准 ${base} 轮 × ${label}难度系数 ${factor}${rounds ? ` ≈ ${rounds} 轮` : ''}`
  })
  // Whoever did not speak last is typing; with no messages yet that is the student.
  const typingRole = computed(() => (messages.value.at(-1)?.role === 'student' ? 'counterpart' : 'student'))

  function take(record: DemoReplayRecord) {
    replay.value = record
    messages.value = record.messages ?? []
    closingNotes.value = record.closing_notes ?? []
    finished.value = record.status === 'done'
    // The record is the server's own account, so a doubt about a lost turn is settled with it.
    unsure = false
  }

  async function fetchReplay(call: () => Promise<DemoReplayReply>, seconds?: number) {
    const { replay: record } = await limited(call, seconds, alive.signal)
    // Throwing lets `open` show a failure and `nextTurn` stop, just as for a failed call.
    if (!record) throw new Error('No replay')
    return record
  }

  /** Prepares the replay or makes another one, and begins to play it. */
  async function open(
    call: () => Promise<DemoReplayReply>,
    failed: (error: unknown) => Failure,
    seconds?: number,
  ) {
    loading.value = true
    failure.value = null
    turnError.value = ''
    try {
      const record = await fetchReplay(call, seconds)
      if (!alive()) return
      take(record)
      // Not awaited, because the loop lasts as long as the replay plays and `loading` has to end
      // once the record is there.
      play()
    } catch (error) {
      if (alive()) failure.value = failed(error)
    } finally {
      loading.value = false
    }
  }

  const load = () =>
    open(
      () => demoReplayAPI.prepare(consultationId),
      (error) =>
        failureOf(
          error,
          '加载失败，请检查网络后重试',
          '「AI帮答」为会员专享功能，开通会员即可使用',
          '今日「AI帮答」次数已用完，明天再来或开通会员提升额度',
        ),
    )

  async function regenerate() {
    playing.value = false
    // the turn under way would end up in the new replay
    while (generating.value && alive()) await visit.wait(100)
    messages.value = []
    await open(
      () => demoReplayAPI.regenerate(consultationId),
      (error) =>
        failureOf(
          error,
          '重新生成失败，请稍后重试',
          '权益次数不足，无法重新生成',
          '权益次数不足，无法重新生成',
        ),
      // each one costs a use of the day, while preparing may be tried again
      PATIENCE.ai,
    )
  }

  /** True when there may be another one. */
  async function nextTurn() {
    turnError.value = ''
    // Shared by an error inside the stream and a call that threw: both end the loop and leave open
    // whether the turn was kept.
    const stop = (text: string) => {
      turnError.value = text
      playing.value = false
      unsure = true
    }
    try {
      // A turn that was kept comes back with the whole record; asking for the next one straight
      // away would leave a gap in `messages`.
      if (unsure) {
        take(await fetchReplay(() => demoReplayAPI.prepare(consultationId)))
        // The lost turn may have been the last one, and then there is nothing more to stream.
        if (finished.value) return void (playing.value = false)
      }
      const body = { consultation_id: consultationId }
      await streamSSE(
        '/consultation/demo-replay/next/stream',
        body,
        {
          // The text is replaced, not appended to.
          onDelta: (_, text) => (typingText.value = text),
          onDone(_, frame) {
            const {
              message,
              finished: last,
              closing_notes: notes,
            } = (frame ?? {}) as {
              message?: DemoReplayMessage
              finished?: boolean
              closing_notes?: string[]
            }
            // A new array, because `messages` may still share the one inside `replay`, which a
            // push would change as well.
            if (message) messages.value = [...messages.value, message]
            // The last frame can bring a message too, so the end is looked at only after the
            // message was added.
            if (!last) return
            finished.value = true
            playing.value = false
            if (notes?.length) closingNotes.value = notes
          },
          onError: (text) => stop(text || '生成失败，请重试'),
        },
        alive.signal,
      )
    } catch (error) {
      const { code, message } = refusalOf(error)
      const paid = code === 'VIP_REQUIRED' || code === 'QUOTA_EXCEEDED'
      stop(message || (paid ? '权益不足，无法继续生成' : '网络异常，请重试'))
    }
  }

  /** One loop at a time: pausing lets the turn under way end, and playing on in the meantime keeps it. */
  async function play() {
    if (finished.value || !alive()) return
    playing.value = true
    if (generating.value) return
    generating.value = true
    try {
      while (playing.value && alive()) {
        await nextTurn()
        // Cleared after a failure as well, so that no half turn stays on screen.
        typingText.value = ''
        // Without this check a paused or finished replay would keep `generating` up for another
        // 800 ms, and `regenerate` waits for it to fall.
        if (playing.value) await visit.wait(BETWEEN_TURNS)
      }
    } finally {
      generating.value = false
    }
  }

  // Preparing begins with the composable itself; the returned `load` serves for another try.
  void load()

  return reactive({
    loading,
    failure,
    replay,
    messages,
    closingNotes,
    finished,
    playing,
    generating,
    typingRole,
    typingText,
    turnError,
    studentTurns,
    progress,
    basis,
    load,
    regenerate,
    play,
    pause: () => (playing.value = false),
  })
}

export type DemoReplaying = ReturnType<typeof useDemoReplay>
