import { get, put, type Id } from './call'

export interface NotificationSettingType {
  type_id: string
  enabled: boolean
  category_id: Id
  category_name: string
  category_icon?: string
}

export const notificationSettingsAPI = {
  getTypes: () => get('/notification-settings/types'),
  getSettings: () => get<{ data: { types: NotificationSettingType[] } }>('/notification-settings'),
  /** Takes every type's choice, not only the changed ones. */
  updateSettings: (settings: Record<string, { enabled: boolean }>) =>
    put('/notification-settings', { settings }),
}
