/*
 * Runs the conversation of one section and stores it straight into that section's answers. Opening
 * adds a first line and may start guided rounds; after that, typed lines and results of clinical
 * actions join the same list. All of them pass through say, which stops writing once the stay has
 * ended, and are then saved through the attempt. Typed lines wait while a reply is pending or
 * guided rounds are running.
 */
import { computed, reactive, ref } from 'vue'
import { consultationAPI } from '@/api/consultation'
import { useConsultationTurn, useGuidedOpening } from '@/features/consultation'
import { reason } from '@/native/shell'
import { store } from '@/store'
import type { ConsultationMessage, PatientProfile } from '@/store/types'
import type { Attempt } from '../useAttempt'
import type { SectionStay } from '../useStays'
import type { AssessmentChatMessage } from './encounter'

/** A talk as part of an attempt: its lines are the section's answers. */
export function useAssessmentTalk(attempt: Attempt, stay: SectionStay) {
  const { section } = stay
  const messages = computed(() => stay.answers.messages as AssessmentChatMessage[])
  const typed = ref('')
  const turn = useConsultationTurn()

  // Read once at setup and sent along with each request, with an empty string for whatever the
  // section lacks.
  const place = {
    patient_id: section.patient_id ?? '',
    user_id: store.userId ?? '',
    scenario_type: section.scenario_type ?? '',
    assessment_id: attempt.id,
    section_id: section.id ?? '',
  }

  function say(line: AssessmentChatMessage) {
    // A reply can arrive after the section has ended; dropping it here keeps the finished answers
    // unchanged.
    if (!stay.ended) messages.value.push(line)
  }
  const answer = (content: string) => say({ role: 'assistant', content })

  // The callbacks refer to guided itself, which works because they run only after this assignment
  // is done. Entries with a kind are left out of the request for a round.
  const guided = useGuidedOpening({
    async nextRound() {
      const reply = await consultationAPI.guidedNextRound({
        patientId: place.patient_id,
        userId: place.user_id,
        messages: messages.value
          .filter(({ kind }) => !kind)
          .map(({ role = '', content = '', guided: shown }) => ({ role, content, guided: Boolean(shown) })),
        roundIndex: guided.round,
        roundsTotal: guided.total,
        scenarioType: place.scenario_type,
        assessmentId: place.assessment_id,
        sectionId: place.section_id,
      })
      // A reply without words for the doctor counts as failed, even if the server reports success.
      return { ...reply, success: reply.success && Boolean(reply.doctorMessage?.content) }
    },
    // nothing is kept on the server: the next line says who speaks
    skip: () => Promise.resolve(),
    onDoctorLine: ({ content }) => say({ role: 'user', content, guided: true }),
    onReply: ({ content }) => say({ role: 'assistant', content, guided: true }),
    onEnd: () => void attempt.stays.save(),
  })

  /** The first words are the other side's, unless the scenario leaves them to the candidate. */
  function open(patient: PatientProfile & { chief_complaint?: string; symptom?: string }) {
    // A talk that already has lines is being resumed, so neither the greeting nor the guided
    // rounds start again.
    if (messages.value.length) return
    const { opening_line, counterpart_kind = 'patient' } = section.scenario_meta ?? {}
    const complaint = patient.chief_complaint || patient.symptom || '最近身体不太舒服'
    if (opening_line) answer(opening_line)
    else if (counterpart_kind === 'patient') answer(`您好医生，我${complaint}。`)
    // A missing value becomes NaN, which fails the comparison, so no guided rounds begin.
    const rounds = Number(section.guided_rounds)
    if (rounds > 0) void guided.begin({ active: true, rounds_total: rounds, rounds_done: 0 })
  }

  async function send() {
    const content = typed.value.trim()
    // Leaving here keeps the typed text in the field, so it can be sent later.
    if (!content || turn.waiting.value || guided.running) return
    // The line has to be in the list before the request is built, since the request carries the
    // whole talk including this line.
    say({ role: 'user', content })
    typed.value = ''
    try {
      await turn.ask(
        { mode: 'assessment', messages: [...messages.value], ...place },
        { take: (text) => answer(text || '好的，我明白了。') },
      )
    } catch (error) {
      console.error('AI回复失败:', reason(error))
      // The failure shows up as a line of the talk and is saved with it; the candidate's own line
      // stays.
      answer('抱歉，我需要想一想...')
    }
    // The stay may have ended while the reply was awaited, so this is asked again after the wait.
    if (!stay.ended) await attempt.stays.save()
  }

  /** What a clinical action brought. */
  function addResult(message: ConsultationMessage) {
    say({ ...message })
    void attempt.stays.save()
  }

  return reactive({
    messages,
    typed,
    waiting: turn.waiting,
    partial: turn.partial,
    guided,
    open,
    send,
    addResult,
  })
}
