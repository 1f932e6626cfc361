import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { consultationAPI, type Scenario } from '@/api/consultation'
import { limited, PATIENCE } from '@/lib/limited'
import { store } from '@/store'
import { DEFAULT_SCENARIO, scenarioIcon } from './model/scenarios'
import { useLongStep } from './useLongStep'
import { useStepProgress } from './useStepProgress'

/** What is made at the start: most scenarios come with papers to read. */
export function buildStartSteps(scenario: Scenario | undefined) {
  const papers = scenario?.briefingSections ?? []
  if (!papers.length) return ['准备病人档案', '初始化 AI 标准病人']
  return ['准备病人档案', ...papers.map((name) => `AI 撰写病历资料 · ${name}`), '初始化 AI 对话对手']
}

/** The one way into a new consultation: everything chosen is in the store. `overlay` is for `BusyOverlay`. */
export function useConsultationStart(scenario: () => Scenario | undefined) {
  const router = useRouter()
  const steps = computed(() => buildStartSteps(scenario()))
  const { percent, stepOf, ...progress } = useStepProgress(() => (steps.value.length > 2 ? 12_000 : 2500), 95)
  const step = useLongStep('网络错误，请稍后重试', progress.reset)
  const starting = step.busy

  const overlay = computed(() => ({
    visible: starting.value,
    icon: scenarioIcon(store.scenarioType),
    title: `正在创建「${scenario()?.name ?? '场景对话'}」`,
    hint: 'AI 正在为你构建训练情境，请稍候',
    percent: percent.value,
    steps: steps.value,
    step: stepOf(steps.value.length),
  }))

  /** The result is what went wrong, if anything did. */
  async function create(mode: 'text' | 'voice', alive: () => boolean) {
    const guest = store.isGuest
    const choices = {
      doctorId: store.userId ?? '',
      department: store.selectedDepartment ?? '',
      symptom: store.selectedSymptom?.name ?? '',
      mode,
      diseaseMode: store.diseaseMode || 'specified',
      blindRandomDept: store.blindRandomDept,
      patientInfo: store.selectedPatientInfo,
      scenarioType: store.scenarioType || DEFAULT_SCENARIO,
    }
    const reply = await limited(() => consultationAPI.start(choices), PATIENCE.ai)
    if (reply.success && guest) store.incrementGuestConsultation()
    if (!alive()) {
      // it exists all the same, and the records show it
      if (reply.success) store.triggerRefresh('consultations')
      return ''
    }
    if (!reply.success) return reply.message || '创建对话记录失败，请重试'
    progress.finish()
    store.setConsultationId(reply.consultationId)
    store.setChatHistory(Array.isArray(reply.chatHistory) ? reply.chatHistory : [])
    store.setGuidedState(reply.guidedState)
    store.setScenarioBriefing(reply.scenarioBriefing)
    // the last tick is seen
    await step.wait(400)
    await router.push(mode === 'voice' ? '/voice-chat' : '/text-chat')
    return ''
  }

  const start = (mode: 'text' | 'voice') =>
    step.take((alive) => {
      progress.start()
      return create(mode, alive)
    })

  return { starting, start, overlay }
}
