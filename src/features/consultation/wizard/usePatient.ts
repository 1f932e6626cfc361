import { computed, ref } from 'vue'
import { useRouter } from 'vue-router'
import { consultationAPI, type CaseStyle } from '@/api/consultation'
import { limited, PATIENCE } from '@/lib/limited'
import { store } from '@/store'
import type { Disease, PatientProfile } from '@/store/types'
import type { Difficulty } from '../model/caseStyle'
import { useLongStep } from '../useLongStep'
import { useStepProgress } from '../useStepProgress'

export type PatientType = 'ai_random' | 'expert'

/** What is said from which percentage on while a patient is generated. */
const STATUS: [from: number, text: string][] = [
  [100, '病人信息生成完成！'],
  [60, '正在完善病人信息...'],
  [40, 'AI正在构建病人档案...'],
  [0, '正在生成智能病人...'],
]

/** Finds the patient of the consultation, keeps them in the store and goes on to their card. */
export function usePatient(disease: Disease | null, department: string) {
  const router = useRouter()
  const { percent, ...progress } = useStepProgress(3000, 80, 20)
  /** Whom the page is waiting for. */
  const finding = ref<PatientType>()
  const status = computed(() =>
    finding.value === 'expert'
      ? '正在获取标准病人...'
      : (STATUS.find(([from]) => percent.value >= from)?.[1] ?? ''),
  )
  const step = useLongStep('选择患者失败，请重试', () => {
    finding.value = undefined
    progress.reset()
  })

  /** The result is what went wrong, if anything did. */
  async function generate(difficulty: Difficulty, style: CaseStyle, alive: () => boolean) {
    const { id, name = '' } = disease ?? {}
    const reply = await limited(
      () => consultationAPI.generateAIRandomPatient(id, name, department, difficulty, { ...style }),
      PATIENCE.ai,
    )
    if (!alive()) return ''
    if (!reply.success) return '生成智能病人失败，请重试'
    return reply.patient ? goOnWith(reply.patient) : '未获取到患者信息，请重试'
  }

  async function goOnWith(patient: PatientProfile) {
    progress.finish()
    // the full bar is seen
    await step.wait(300)
    store.setSelectedPatientType(finding.value ?? null)
    store.setSelectedPatientInfo({ ...patient, department })
    await router.push('/patient-info')
    return ''
  }

  const find = (type: PatientType, search: (alive: () => boolean) => Promise<string>) =>
    step.take((alive) => {
      finding.value = type
      progress.start()
      return search(alive)
    })

  return {
    finding,
    percent,
    status,
    generatePatient: (difficulty: Difficulty, style: CaseStyle) =>
      find('ai_random', (alive) => generate(difficulty, style, alive)),
    takePatient: (patient: PatientProfile) => find('expert', () => goOnWith(patient)),
  }
}
