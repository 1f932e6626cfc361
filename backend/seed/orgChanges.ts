/*
 * Makes requests to move a user to another organization, and the single rejected one that the
 * world starts with.
 */
import { LIN, type Seed } from '../core'
import type { OrgChangeRequest } from '@/api/orgChange'

export interface OrgChange extends OrgChangeRequest {
  id: string
  user_id: string
  created_at: string
  status: 'pending' | 'approved' | 'rejected'
  to_organization_id: string
  to_departments: string[]
  reason: string
}

/**
 * The target's id and name are separate defaults that belong together, so a caller who overrides
 * one must override the other.
 */
export const orgChange = (fields: Partial<OrgChange> = {}): OrgChange => ({
  id: 'oc1',
  user_id: LIN,
  created_at: new Date().toISOString(),
  status: 'pending',
  to_organization_id: 'org2',
  to_organization_name: '汾河第一人民医院',
  to_departments: [],
  reason: '',
  review_note: null,
  ...fields,
})

/**
 * Names no target and so asks for org2, which does have the department 内科.
 */
export const firstOrgChanges = (seed: Seed) => [
  orgChange({
    id: 'oc101',
    created_at: seed.ago({ days: 12, hours: 5 }),
    status: 'rejected',
    to_departments: ['内科'],
    reason: '下月起到该院进修',
    review_note: '进修期间不变更所属机构，请在正式调动后再申请。',
  }),
]
