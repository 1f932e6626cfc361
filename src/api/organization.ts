import { at, get, type Id } from './call'

export const organizationAPI = {
  getList: () => get('/organizations/list'),
  getDepartments: (organizationId: Id) => get(at`/organizations/${organizationId}/departments`),
}
