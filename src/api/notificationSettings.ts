import { get, put, quietNetwork, type ApiResult, type Id } from './call'

export interface NotificationSettingType {
  type_id: string
  name: string
  description?: string
  /** The user's own choice, which goes before the administrator's. */
  enabled: boolean
  admin_enabled?: boolean
  category_id: Id
  category_name: string
  category_icon?: string
}

export const notificationSettingsAPI = {
  getTypes: () => get('/notification-settings/types'),
  getSettings: () => get<{ data: { types: NotificationSettingType[] } }>('/notification-settings'),
  /** Takes every type's choice, not only the changed ones. */
  updateSettings: (settings: Record<string, { enabled: boolean }>) =>
    put<ApiResult>('/notification-settings', { settings }, quietNetwork),
}
