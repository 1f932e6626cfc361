/*
 * Lists the organisations and their departments, and gives other areas the lookups they need to
 * check somebody's choice against them.
 */
import type { Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { Organization, OrganizationDepartment } from '@/api/organization'
import { refuse, reply, table } from '../core'
import { organizations as seeded, type Organization as SeededOrganization } from '../seed/organizations'

export const organizations = table('organizations', () => seeded)
export const organizationById = (id: unknown) => organizations.get(id)

/** Those of the chosen departments that the organisation has. */
export function chosenDepartments({ departments }: SeededOrganization, chosen: unknown) {
  // Anything but a list counts as no choice. Filtering the organisation's own names fixes order
  // and duplicates: with A, B and C on offer, [C, X, A, A] gives [A, C].
  const names = Array.isArray(chosen) ? chosen : []
  return departments.map(({ name }) => name).filter((name) => names.includes(name))
}

export default function area(api: Hono) {
  api.get('/organizations/list', (c) => {
    // Departments are left out here and fetched per organisation through the route below.
    const data = organizations.all().map(({ id, name, province_name, city_name, is_default }) => ({
      id,
      name,
      province_name,
      city_name,
      is_default,
    }))
    return reply<ApiResult<Organization[]>>(c, { success: true, data })
  })
  api.get('/organizations/:id/departments', (c) => {
    const organization = organizationById(c.req.param('id')) ?? refuse(404, '机构不存在')
    return reply<ApiResult<OrganizationDepartment[]>>(c, { success: true, data: organization.departments })
  })
}
