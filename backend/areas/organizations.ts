import type { Hono } from 'hono'
import { refuse, table } from '../core'
import { organizations as seeded } from '../seed/organizations'

export const organizations = table('organizations', () => seeded)
export const organizationById = (id: unknown) => organizations.get(id)

export default function area(api: Hono) {
  api.get('/organizations/list', (c) => {
    const data = organizations.all().map(({ id, name, province_name, city_name, is_default }) => ({
      id,
      name,
      province_name,
      city_name,
      is_default,
    }))
    return c.json({ success: true, data })
  })
  api.get('/organizations/:id/departments', (c) => {
    const organization = organizationById(c.req.param('id')) ?? refuse(404, '机构不存在')
    return c.json({ success: true, data: organization.departments })
  })
}
