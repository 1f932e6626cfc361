/*
 * Keeps a list of favourite departments for a person and serves it under one path, GET to read and
 * PUT to replace. Both check with mine that the id in the path belongs to the caller before they
 * touch the table, whose rows carry that same id.
 */
import type { Hono } from 'hono'
import type { FavoriteDepartments } from '@/api/user'
import { LIN, mine, refuse, reply, table } from '../core'
import { isDepartment } from '../seed/departments'

const favorites = table<{ id: string; names: string[] }>('favoriteDepartments', () => [
  { id: LIN, names: ['内科', '心内科', '急诊科'] },
])

/** The departments that somebody marked with a star, in the order of the stars. */
export default function area(api: Hono) {
  const path = '/user/favorite-departments/:id'
  api.get(path, (c) => {
    const id = c.req.param('id')
    mine(c, id)
    // Somebody who has never saved a list has no row and gets an empty list, not a 404.
    return reply<FavoriteDepartments>(c, { success: true, departments: favorites.get(id)?.names ?? [] })
  })
  api.put(path, async (c) => {
    const id = c.req.param('id')
    mine(c, id)
    const { departments: names } = await c.req.json<{ departments?: unknown }>()
    if (!Array.isArray(names)) return refuse.invalid('departments')
    // The list sent replaces the old one whole. Names that are no department are dropped silently
    // and repeats keep their first place: 内科, 急诊科, 内科 becomes 内科, 急诊科. An empty list is valid and
    // clears the stars.
    favorites.put({ id, names: [...new Set(names.filter(isDepartment))] })
    return c.json({ success: true })
  })
}
