/*
 * Provides custom patients for the seed through a factory whose defaults describe one ordinary,
 * unguided case.
 */
import { LIN, type Seed } from '../core'
import type { CustomPatientRow } from '../model/customPatients'

export const newCustomPatient = (fields: Partial<CustomPatientRow>): CustomPatientRow => ({
  id: '',
  user_id: LIN,
  disease_name: '急性胰腺炎',
  department: '消化内科',
  extra_requirement: '',
  style: { difficulty: 'normal' },
  guided_config: { enabled: false, rounds: 0 },
  created_at: new Date().toISOString(),
  removed: false,
  ...fields,
})

/**
 * The first row keeps the default disease and department. Overrides replace nested objects whole,
 * so a new style or guided_config must list every setting it needs.
 */
export const seedCustomPatients = (seed: Seed) => [
  newCustomPatient({
    id: 'custom101',
    extra_requirement: '中年男性，饮酒',
    guided_config: { enabled: true, rounds: 4 },
    created_at: seed.at(-6, '20:18'),
  }),
  newCustomPatient({
    id: 'custom102',
    disease_name: '急性阑尾炎',
    department: '外科',
    extra_requirement: '合并糖尿病',
    style: { difficulty: 'hard' },
    created_at: seed.at(-2, '12:46'),
  }),
]
