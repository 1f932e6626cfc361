/*
 * Files a user's request to move to another organization and reads back the pending and earlier
 * requests.
 */
import { get, post, someOf, trimmed, type Id } from './call'
import type { FormReply } from './user'

export interface OrgChangeRequest {
  status: string
  to_organization_name: string
  /** The administrator's reason. */
  review_note?: string | null
}

export interface OrgChanges {
  success: boolean
  /**
   * One request at most, and it may be null as well as absent.
   */
  pending?: OrgChangeRequest | null
  /** The newest first. */
  items?: OrgChangeRequest[]
}

export const orgChangeAPI = {
  // Departments are given by name, not by id.
  apply: (to_organization_id: Id, to_departments: string[] | null = null, reason = '') =>
    post<FormReply>('/user/org-change/apply', {
      to_organization_id,
      to_departments: someOf(to_departments),
      reason: trimmed(reason),
    }),
  my: () => get<OrgChanges>('/user/org-change/my'),
}
