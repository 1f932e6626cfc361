import { consultationAPI, type Scenario } from '@/api/consultation'
import { useChoices } from './useChoices'

export const useScenarios = () =>
  useChoices<Scenario>('scenarios', async () => {
    const { success, scenarios } = await consultationAPI.getScenarios()
    return success ? scenarios : null
  })
