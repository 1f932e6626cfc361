/*
 * Starts a consultation by chance as one long step: it draws a case from the departments open to
 * blind mode, writes it to the store, has a patient generated and moves on to the next page.
 * prepare reports by its return value, where a text tells what went wrong and an empty string
 * means finished or given up. status names the stage that is running.
 */
import { onDeactivated, ref } from 'vue'
import { useRouter } from 'vue-router'
import { consultationAPI } from '@/api/consultation'
import { diseaseAPI } from '@/api/disease'
import { limited, PATIENCE } from '@/lib/limited'
import { store } from '@/store'
import { GUEST_LIMITS, isGuestConsultationLimitReached, openDepartments } from '@/store/guestLimits'
import { platformAlert } from '@/ui/platformDialog'
import { departmentModesOf } from '../model/departmentModes'
import { draw } from '../model/draw'
import { BLIND_SCENARIO_TYPES } from '../model/scenarios'
import { useLongStep } from '../useLongStep'
import { drawBlindCase } from './drawBlindCase'

export const BLIND_BOX_DIFFICULTIES = ['easy', 'normal', 'hard'] as const

/** The quick start: department, disease, scenario and difficulty by chance, then straight to the dialogue. */
export function useBlindBox() {
  const router = useRouter()
  const status = ref('')
  const { busy, take, stop } = useLongStep('盲盒模式启动失败，请重试', () => (status.value = ''))

  /** Prepares the store for the dialogue; the result is what went wrong, if anything did. */
  async function prepare(alive: () => boolean) {
    status.value = '正在加载科室…'
    const { success, departments = [] } = await limited(diseaseAPI.getDepartments)
    // This check follows each wait for data, so a run stopped meanwhile writes nothing more to the
    // store and doesn't navigate.
    if (!alive()) return ''
    // Only an enable_blind_mode of exactly false shuts a department out; an absent flag counts as
    // open.
    const open = openDepartments(success ? departments : []).filter(
      (department) => departmentModesOf(department)?.blind,
    )
    if (!open.length) return '暂无可用于盲盒模式的科室'

    status.value = '正在随机抽取科室与病种…'
    const drawn = await drawBlindCase(open, alive)
    // Has to come before the test of drawn: drawBlindCase also returns null when the run was
    // stopped, and that must not be reported as a lack of diseases.
    if (!alive()) return ''
    if (!drawn) return '暂无可用病种，请稍后再试或手动选择科室'
    const { department, disease } = drawn
    store.setScenarioType(draw(BLIND_SCENARIO_TYPES))
    store.setSelectedDepartment(department.name)
    store.setSelectedDepartmentModes(departmentModesOf(department))
    store.setDiseaseMode('blind')
    store.setBlindRandomDept(true)
    store.setSelectedSymptom(disease)

    status.value = '正在生成智能病人…'
    const { patient, ...reply } = await limited(
      () =>
        consultationAPI.generateAIRandomPatient(
          disease.id,
          disease.name,
          department.name,
          draw(BLIND_BOX_DIFFICULTIES),
        ),
      PATIENCE.ai,
    )
    if (!alive()) return ''
    if (!reply.success || !patient) return '生成病人失败，请重试'
    store.setSelectedPatientType('ai_random')
    // The drawn department is set after the spread, so it replaces whatever department the
    // generated patient brings.
    store.setSelectedPatientInfo({ ...patient, department: department.name })
    await router.push('/mode')
    return ''
  }

  const startBlindBox = () =>
    isGuestConsultationLimitReached()
      ? platformAlert(`体验模式最多 ${GUEST_LIMITS.MAX_CONSULTATIONS} 次对话，请注册登录后继续`)
      : take(prepare)

  // whoever goes elsewhere has given the box back
  onDeactivated(stop)

  return { busy, status, startBlindBox }
}
