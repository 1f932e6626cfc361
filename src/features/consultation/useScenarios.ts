/*
 * Loads the scenarios into the remembered entry 'scenarios'; refuseFailed screens the reply, and a
 * missing list becomes empty.
 */
import { consultationAPI, type Scenario } from '@/api/consultation'
import { refuseFailed } from '@/lib/reply'
import { remembered } from '@/store/remembered'
import { useLoaded } from '@/ui/useLoaded'

export const useScenarios = () =>
  useLoaded<Scenario[]>(async () => refuseFailed(await consultationAPI.getScenarios()).scenarios ?? [], {
    into: remembered('scenarios'),
  })
