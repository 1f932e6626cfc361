import { onDeactivated, ref } from 'vue'
import { useRouter } from 'vue-router'
import { consultationAPI } from '@/api/consultation'
import { diseaseAPI } from '@/api/disease'
import { refusalOf } from '@/lib/reply'
import { store } from '@/store'
import { platformAlert } from '@/ui/platformDialog'
import { useReloadHold } from '@/ui/useReloadHold'
import { useRun } from '@/ui/useRun'
import { departmentModesOf } from '../model/departmentModes'
import { GUEST_LIMITS, isGuestConsultationLimitReached, openDepartments } from '../model/guestLimits'
import { handleQuotaExceeded } from '../model/quota'
import { BLIND_SCENARIO_TYPES } from '../model/scenarios'
import { draw, drawBlindCase } from './drawBlindCase'

export const BLIND_BOX_DIFFICULTIES = ['easy', 'normal', 'hard'] as const

/** The quick start: department, disease, scenario and difficulty by chance, then straight to the dialogue. */
export function useBlindBox() {
  const router = useRouter()
  const run = useRun()
  const busy = ref(false)
  const status = ref('')

  function end() {
    run.begin()
    busy.value = false
    status.value = ''
  }

  /** Prepares the store for the dialogue; the result is what went wrong, if anything did. */
  async function prepare(alive: () => boolean) {
    status.value = '正在加载科室…'
    const { success, departments = [] } = await diseaseAPI.getDepartments()
    if (!alive()) return ''
    const open = openDepartments(success ? departments : []).filter(
      (department) => departmentModesOf(department)?.blind,
    )
    if (!open.length) return '暂无可用于盲盒模式的科室'

    status.value = '正在随机抽取科室与病种…'
    const drawn = await drawBlindCase(open, alive)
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
    const { patient, ...reply } = await consultationAPI.generateAIRandomPatient(
      disease.id,
      disease.name,
      department.name,
      draw(BLIND_BOX_DIFFICULTIES),
    )
    if (!alive()) return ''
    if (!reply.success || !patient) return '生成病人失败，请重试'
    store.setSelectedPatientType('ai_random')
    store.setSelectedPatientInfo({ ...patient, department: department.name })
    await router.push('/mode')
    return ''
  }

  async function startBlindBox() {
    if (busy.value) return
    if (isGuestConsultationLimitReached())
      return platformAlert(`体验模式最多 ${GUEST_LIMITS.MAX_CONSULTATIONS} 次对话，请注册登录后继续`)
    const alive = run.begin()
    busy.value = true
    let fault = ''
    try {
      fault = await prepare(alive)
    } catch (error) {
      if (!alive()) return
      console.error('盲盒模式启动失败:', refusalOf(error).status ?? '')
      fault = (await handleQuotaExceeded(error)) ? '' : '盲盒模式启动失败，请重试'
    }
    if (!alive()) return
    end()
    if (fault) await platformAlert(fault)
  }

  // whoever goes elsewhere has given the box back
  onDeactivated(end)
  useReloadHold(busy)

  return { busy, status, startBlindBox }
}
