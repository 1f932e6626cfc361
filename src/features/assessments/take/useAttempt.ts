/*
 * Leads one person through an assessment, from joining over the sections to handing in, with
 * `phase` as the step on the screen. Admission, section stays, proctoring and submission are
 * separate composables; this one connects them by callbacks and getters over the shared `record`,
 * `phase` and `over`. A ticking clock ends sections and the whole attempt when their time is up.
 * Once `over` is true, ticks, leaving prompts and late replies change nothing more.
 */
import { useIntervalFn } from '@vueuse/core'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { onBeforeRouteLeave, useRouter } from 'vue-router'
import {
  assessmentAPI,
  type AssessmentRecord,
  type EventsReply,
  type JoinReply,
  type SectionKind,
} from '@/api/assessment'
import { errorText } from '@/lib/reply'
import { local } from '@/lib/storage'
import { useShellEvent } from '@/native/useShellEvent'
import { userTicket } from '@/store/userTicket'
import { platformAlert, platformConfirm } from '@/ui/platformDialog'
import { useLoaded } from '@/ui/useLoaded'
import { useReloadHold } from '@/ui/useReloadHold'
import { useRun } from '@/ui/useRun'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { countedSections, kindOf } from '../sections'
import { timeOf } from './clock'
import { clearExamSession } from './examSession'
import { isTaken } from './taken'
import { useAdmission } from './useAdmission'
import { useAntiCheat } from './useAntiCheat'
import { useStays, type SectionStay } from './useStays'
import { useStrips } from './useStrips'
import { useSubmission } from './useSubmission'

export type Phase = 'waiting' | 'phone_verify' | 'overview' | SectionKind | 'confirm' | 'remark' | 'success'

/**
 * Storage key for the list of assessments handed in from this browser.
 */
const SUBMITTED = 'submittedAssessmentIds'

const TAKEN = '您的账号已在其他设备进入本场考核，本端无法继续。'
const TAKEN_MEANWHILE = '您的账号已在其他设备进入本场考核，本端会话失效，请重新登录后继续。'
const TAKEN_AT_THE_END = '您的账号已在其他设备进入本场考核，本端会话失效，请联系老师处理。'
const HANDED_IN = '本场考核已交卷，不能继续作答。'

/** One person's way through one assessment. */
export function useAttempt(assessmentId: string) {
  const router = useRouter()
  const page = useRun()
  // Asked after waiting, so that a late reply does not open dialogs or change routes for a page
  // already left.
  const alive = page.begin()
  const lock = useSubmitLock()
  const samePerson = userTicket()

  const assessment = useLoaded(() => assessmentAPI.get(assessmentId))
  const sections = computed(() => countedSections(assessment.value?.sections))
  const record = shallowRef<AssessmentRecord | null>(null)
  const phase = ref<Phase>('waiting')
  // True from the overview up to handing in; `answering` leaves out the overview as well.
  const underWay = computed(() => !['waiting', 'phone_verify', 'success'].includes(phase.value))
  const answering = computed(() => underWay.value && phase.value !== 'overview')
  /** The server takes nothing more from here. */
  const over = ref(false)
  useReloadHold(underWay)

  const strips = useStrips()

  // The callbacks here and in `useStays` name `stays`, `guard` and `submission`, which are
  // declared further down. That works because they run after setup; calling one during setup would
  // throw.
  const admission = useAdmission({
    assessmentId,
    over: () => over.value,
    onRejoined({ anti_cheat_config }) {
      // Only the proctoring settings are taken over, the rest of the record stays as resumed. They
      // must be in place before `guard.start()`, which reads its switch from them.
      record.value = { ...record.value!, anti_cheat_config }
      guard.start()
      void stays.save()
    },
    onTaken: (text) => sendAway(text),
  })

  const stays = useStays({
    assessmentId,
    sections: () => sections.value,
    record: () => record.value,
    admitted: admission.admitted,
    onTaken: () => sendAway(TAKEN),
    async onRefused() {
      // A refused save alone does not end the attempt: it must also turn out that the submission
      // has arrived. While this page is handing in, the refusal is left to that process.
      if (over.value || submission.busy() || !(await submission.hasArrived())) return
      rememberSubmitted()
      await sendAway(HANDED_IN)
    },
  })

  const config = computed(() => record.value?.anti_cheat_config)
  // Only an explicit false turns watching off; with no record or no settings it is on, and so is
  // the ban on pasting.
  const watched = () => config.value?.enabled !== false
  const guard = useAntiCheat({
    assessmentId,
    enabled: watched,
    forbidCopyPaste: () => watched() && config.value?.forbid_copy_paste !== false,
    showInlineWarning: strips.warn,
    onEnded(text: string, { auto_submitted }: EventsReply) {
      if (auto_submitted) rememberSubmitted()
      void sendAway(text)
    },
  })

  // ---- joining

  function resume(joined: AssessmentRecord) {
    // Comes first, because `stays` and `guard` read the record through getters.
    record.value = joined
    stays.restore(joined)
    phase.value = 'overview'
  }

  // Takes up an attempt that was already running when the assessment loads. The overview shows at
  // once, while `rejoin` goes on asking the server in the background.
  watch(
    () => assessment.value?.user_record,
    (mine) => {
      // With a record already held, a reload of the assessment must not put older answers over the
      // current ones.
      if (mine?.status !== 'in_progress' || record.value) return
      resume(mine)
      void admission.rejoin(TAKEN)
    },
  )

  /** The reply that asked for a proof of the phone. */
  const phoneCheck = shallowRef<JoinReply | null>(null)

  // The lock keeps a second click from joining twice. A failure is noted first and shown after the
  // `try`, so refusals and thrown errors end in the same dialog.
  const joinAssessment = () =>
    lock.run('join', async () => {
      let failure = ''
      try {
        const reply = await admission.join()
        if (!alive()) return
        if (isTaken(reply)) return await sendAway(TAKEN)
        if (!reply.success) failure = reply.error || '加入考核失败'
        else if (reply.require_phone_verification) {
          phoneCheck.value = reply
          phase.value = 'phone_verify'
        } else if (reply.record) applyJoinedRecord(reply.record)
      } catch (error) {
        failure = errorText(error, '加入考核失败')
      }
      if (failure && alive()) await platformAlert(failure)
    })

  // The order matters: `resume` sets the record that `guard.start()` reads its settings from, and
  // `admit` stores the session before the guard sends its first heartbeat.
  function applyJoinedRecord(joined: AssessmentRecord) {
    resume(joined)
    admission.admit(joined)
    guard.start()
    if (joined.anti_cheat_config?.require_fullscreen && !document.fullscreenElement)
      void document.documentElement.requestFullscreen?.().catch(() => undefined)
  }

  // ---- sections

  const enterSection = () =>
    lock.run('enter', async () => {
      const section = sections.value[stays.index]
      if (!section) return
      // Waits 12 seconds at most, and the result is not looked at: without an answer from the
      // server the section opens all the same.
      await admission.ready()
      if (over.value) return
      guard.setSection(section.type)
      await stays.enter()
      // Moves on only if a stay was really opened and nothing else has changed the phase in the
      // meantime.
      if (stays.current && phase.value === 'overview') phase.value = stays.current.section.type
    })

  async function finishSection(stay: SectionStay, byClock = false) {
    // The clock calls this every second while the deadline is past; the check shows the note only
    // before the ending has begun.
    if (byClock && stays.current === stay && !stays.ending)
      strips.note(`「${kindOf(stay.section.type).label}」环节时间已到，系统已自动保存并提交本环节。`)
    if (!(await stays.finish(stay, byClock)) || over.value) return
    // With three sections, finishing index 0 or 1 leads back to the overview and index 2 to the
    // confirmation.
    phase.value = stay.index < sections.value.length - 1 ? 'overview' : 'confirm'
  }

  // ---- handing in

  const now = ref(Date.now())
  const submission = useSubmission({
    assessmentId,
    assessment: () => assessment.value,
    record: () => record.value,
    now: () => now.value,
    confirming: () => phase.value === 'confirm',
    ready: admission.ready,
    save: stays.save,
    // `close` comes first, so that no tick or save acts on an attempt already handed in. The
    // session is cleared last, after the guard has tried to send its remaining events.
    async onSubmitted() {
      rememberSubmitted()
      close()
      phase.value = 'success'
      await guard.stop()
      clearExamSession()
    },
    onTaken: () => sendAway(TAKEN_AT_THE_END),
  })

  function rememberSubmitted() {
    // Anything but a list counts as empty, and ids are compared as text, so a stored 7 matches
    // "7".
    const known = local.read<unknown[]>(SUBMITTED)
    const ids = Array.isArray(known) ? known.map(String) : []
    if (!ids.includes(assessmentId)) local.write(SUBMITTED, [...ids, assessmentId])
  }

  function close() {
    over.value = true
    stays.close()
  }

  /** The attempt has ended or goes on elsewhere: says so once and leads to the list. */
  async function sendAway(text: string) {
    // Saving, proctoring and submitting can all find out about the end at nearly the same time;
    // the first call sets `over` before it waits, so one dialog appears.
    if (over.value) return
    close()
    void guard.stop()
    if (!alive()) return
    await platformAlert(text)
    if (alive()) await router.replace('/my-assessments')
  }

  // ---- the clock

  const endTime = computed(() => timeOf(assessment.value?.end_time))
  // `now` is renewed even when nothing is under way, as the page and the submission read it. The
  // end of the assessment goes before a section's deadline: if both have passed, the whole attempt
  // is collected.
  function tick() {
    now.value = Date.now()
    if (!underWay.value || over.value) return
    const stay = stays.current
    if (endTime.value !== null && now.value >= endTime.value) submission.collect()
    else if (stay?.deadline && now.value >= stay.deadline) void finishSection(stay, true)
  }
  useIntervalFn(tick, 1000)

  // ---- leaving

  onBeforeRouteLeave(async (to) => {
    // Leaves without asking if nothing is running, the attempt is over, it is being handed in, or
    // the signed-in person has changed.
    if (!underWay.value || over.value || submission.busy() || !samePerson()) return true
    const leaves = await platformConfirm(
      '确定要退出考核吗？您的离开行为会被记录给阅卷老师，已答内容已自动保存，稍后可继续作答。',
    )
    if (!leaves) return false
    await stays.save()
    // Joins the guard's queue; if the guard is running, the flush in its `stop` sends it when the
    // page is disposed of.
    guard.report('manual_exit', { phase: phase.value, to: to.fullPath }, 'warn')
    return true
  })

  // Going to the background saves the answers; coming back claims the attempt again, since another
  // device may have taken it meanwhile.
  useShellEvent<{ isActive?: boolean }>('App', 'appStateChange', ({ isActive }) => {
    if (!answering.value || over.value) return
    if (isActive) void admission.rejoin(TAKEN_MEANWHILE)
    else void stays.save()
  })

  // `reactive` unwraps the refs, so users of the attempt read `attempt.phase` without `.value`.
  return reactive({
    id: assessmentId,
    assessment,
    sections,
    record,
    phase,
    underWay,
    stays,
    submission,
    guard,
    strips,
    now,
    endTime,
    phoneCheck,
    busy: lock.busy,
    joinAssessment,
    applyJoinedRecord,
    enterSection,
    finishSection,
    sendAway,
  })
}

export type Attempt = ReturnType<typeof useAttempt>
