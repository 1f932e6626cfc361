import { reactive } from 'vue'
import { smsAPI, type SmsConfig } from '@/api/sms'
import { refusalOf } from '@/lib/reply'
import { inTime } from '../inTime'

/** Where the server asks for texted codes; until it says so, as most do. */
export function useSmsConfig() {
  const smsConfig = reactive<SmsConfig>({
    register_required: false,
    login_enabled: true,
    code_length: 6,
    expire_seconds: 300,
  })

  /** True when the server has answered. */
  async function loadSmsConfig() {
    try {
      const { success, data } = await inTime(smsAPI.getConfig(), 15)
      if (success) Object.assign(smsConfig, data)
      return success
    } catch (error) {
      const { status, message } = refusalOf(error)
      console.warn('加载短信配置失败:', status ?? '', message ?? '')
      return false
    }
  }

  return { smsConfig, loadSmsConfig }
}
