/*
 * Serves people's notifications and the settings that decide which kinds they get. Choices are
 * stored per user only where somebody has made them, and `typesOf` lays them over the
 * administrator's defaults. The same function answers the settings page and the `wishes.wants`
 * hook set on import, so a saved change holds for the next notification that asks the hook.
 */
import type { Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { NotificationSettingType } from '@/api/notificationSettings'
import {
  markAllRead,
  markRead,
  notificationsOf,
  paged,
  refuse,
  reply,
  seedNotifications,
  signedIn,
  table,
  unreadOf,
  wishes,
} from '../core'
import { firstNotifications } from '../seed/notifications'
import { notificationTypes, typeOfKind } from '../seed/notificationTypes'

type Settings = ApiResult<{ types: NotificationSettingType[] }>

/** What people have chosen, by user and type. */
const choices = table<{ id: string; types: Record<string, boolean> }>('notificationChoices', () => [])

/** The types as a user has set them; whoever hasn't chosen has the administrator's setting. */
const typesOf = (userId: string) =>
  notificationTypes.map((type) => ({
    ...type,
    enabled: choices.get(userId)?.types[type.type_id] ?? type.admin_enabled,
  }))

seedNotifications(firstNotifications)
// A kind that belongs to no known type is wanted, so a new kind isn't silently lost before it is
// assigned to one.
wishes.wants = (userId, kind) =>
  typesOf(userId).find(({ type_id }) => type_id === typeOfKind.get(kind))?.enabled ?? true

export default function area(api: Hono) {
  api.get('/notification/my/list', (c) => {
    const { id } = signedIn(c)
    const unreadOnly = c.req.query('unread_only') === 'true'
    const rows = notificationsOf(id).filter((one) => !unreadOnly || !one.is_read)
    // The count covers all unread notifications of the user, whatever the filter and page.
    return c.json({ success: true, data: { ...paged(c, rows), unread_count: unreadOf(id) } })
  })
  api.put('/notification/my/read-all', (c) => {
    markAllRead(signedIn(c).id)
    return c.json({ success: true })
  })
  api.put('/notification/my/:id/read', (c) =>
    markRead(signedIn(c).id, c.req.param('id'))
      ? c.json({ success: true })
      : refuse(404, '消息不存在或已删除'),
  )

  api.get('/notification-settings/types', (c) => {
    signedIn(c)
    // The bare types with the administrator's setting; the user's own choices come from the route
    // below.
    return c.json({ success: true, data: { types: notificationTypes } })
  })
  api.get('/notification-settings', (c) =>
    reply<Settings>(c, { success: true, data: { types: typesOf(signedIn(c).id) } }),
  )
  api.put('/notification-settings', async (c) => {
    const { id } = signedIn(c)
    const { settings } = await c.req.json<{ settings?: Record<string, { enabled?: unknown }> }>()
    if (!settings) return refuse.invalid('settings')
    const chosen = Object.entries(settings).map(([type, choice]) => [type, choice?.enabled] as const)
    const known = new Set(notificationTypes.map(({ type_id }) => type_id))
    // All or nothing: one unknown type or one `enabled` that isn't a boolean rejects the request
    // before anything is saved.
    if (!chosen.every(([type, enabled]) => known.has(type) && typeof enabled === 'boolean'))
      return refuse(400, '通知设置有误，请刷新后重试')
    // Merged over earlier choices: after {a: false}, sending {b: true} leaves both. Types never
    // sent stay unstored and keep following the administrator.
    choices.put({
      id,
      types: { ...choices.get(id)?.types, ...(Object.fromEntries(chosen) as Record<string, boolean>) },
    })
    return reply<Settings>(c, { success: true, data: { types: typesOf(id) } })
  })
}
