import { get, post, someOf, trimmed, type Id } from './call'

export const orgChangeAPI = {
  apply: (to_organization_id: Id, to_departments: string[] | null = null, reason = '') =>
    post('/user/org-change/apply', {
      to_organization_id,
      to_departments: someOf(to_departments),
      reason: trimmed(reason),
    }),
  my: () => get('/user/org-change/my'),
}
