/*
 * Chooses a badge and a sentence from the user's access, or null when there is nothing to say. The
 * branches run from the most specific state to the general refusal, and the first that matches
 * wins.
 */
import { formatQuotaText, freeTimeLeftText, type PrivilegeAccess } from '@/lib/memberAccess'

export interface AccessBanner {
  badge: string
  text: string
  /** Leads to the membership centre. */
  offers?: boolean
}

/**
 * Empty parts drop out, so a missing quota leaves no lone comma.
 */
const joined = (...parts: string[]) => parts.filter(Boolean).join('，')

/** What the list says about the right to practise; nothing for whoever may without limit. */
export function accessBanner(access: PrivilegeAccess): AccessBanner | null {
  const { allowed, source, free_now, free_label, free_note, free_remaining_seconds } = access
  const quota = formatQuotaText(access)
  const free = free_label || '限免'
  // A free period counts only while access is allowed; once used up, it falls through to the
  // exhausted cases.
  if (free_now && allowed) {
    const note = free_note || '会员权益限时免费开放中'
    return { badge: free, text: joined(note, quota, freeTimeLeftText(free_remaining_seconds)) }
  }
  if (source === 'free_exhausted')
    return {
      badge: free,
      text: `${joined(quota, '明天零点重置')}；开通会员即可无限次练`,
      offers: true,
    }
  if (source === 'member_exhausted') return { badge: '会员', text: joined(quota, '明天零点重置后可继续练') }
  if (allowed) return quota ? { badge: '会员', text: joined(quota, '明天零点重置') } : null
  return { badge: 'VIP', text: '病历质控为会员专享，开通后全部病案无限次练 + AI 讲评', offers: true }
}
