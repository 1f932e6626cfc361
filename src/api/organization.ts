/*
 * Lists the organizations and the departments of one of them; the id for getDepartments comes from
 * getList. Either result may be undefined.
 */
import { at, get, type ApiResult, type Id } from './call'

export interface Organization {
  id: string
  name: string
  province_name?: string | null
  city_name?: string | null
  /** Where everybody belongs who names no other. */
  is_default?: boolean
}

/**
 * Has no id, so the name is what identifies a department.
 */
export interface OrganizationDepartment {
  name: string
  icon?: string | null
}

export const organizationAPI = {
  getList: () => get<ApiResult<Organization[] | undefined>>('/organizations/list'),
  getDepartments: (organizationId: Id) =>
    get<ApiResult<OrganizationDepartment[] | undefined>>(at`/organizations/${organizationId}/departments`),
}
