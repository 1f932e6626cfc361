import type { Hono } from 'hono'
import { refuse, slice } from '../core'
import { organizations as seeded } from '../seed/organizations'

export const organizations = slice('organizations', () => structuredClone(seeded))
export const organizationById = (id: unknown) => organizations().find((one) => one.id === id)

export default function area(api: Hono) {
  api.get('/organizations/list', (c) => {
    const data = organizations().map(({ id, name, province_name, city_name, is_default }) => ({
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
