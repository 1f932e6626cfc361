import { GUEST_LIMITS } from '@/store/guestLimits'

/** What a guest reads where the trial ends. */
export const GUEST_PROMPTS = {
  voice: {
    title: '注册解锁语音对话',
    subtitle: '体验模式仅支持文字对话',
    icon: '🎤',
    features: ['语音输入与语音播报', '49种智能音色', '沉浸式对话体验', '完整语音记录保存'],
  },
  limit: {
    title: '体验次数已用完',
    subtitle: `体验模式最多${GUEST_LIMITS.MAX_CONSULTATIONS}次对话`,
    icon: '🔒',
    features: ['无限次场景对话', '全部23个临床科室', '完整对话记录保存', '标准病人模式', '人工评价'],
  },
}
