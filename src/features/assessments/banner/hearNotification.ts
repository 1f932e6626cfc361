/*
 * Turns a notification about an assessment into a call on the announcement: a cancellation
 * dismisses it, an update shows it again with merged facts, and a schedule or ending notice shows
 * a new one. A record without an assessment id, or of another kind, changes nothing.
 */
import type { NotificationRecord } from '@/store/types'
import type { AssessmentBannerInfo, useAnnouncement } from './useAnnouncement'

type Announcement = Pick<
  ReturnType<typeof useAnnouncement>,
  'mode' | 'currentAssessment' | 'showAssessmentBanner' | 'dismiss'
>

const KINDS = ['assessment_scheduled', 'assessment_ending_soon', 'assessment_updated', 'assessment_cancelled']

/** What a notification about an assessment does to the announcement. */
export function hearNotification(record: NotificationRecord, announcement: Announcement) {
  const extras = (record.extras ?? {}) as Partial<AssessmentBannerInfo> & { type?: string }
  // The record's own type wins if it is one of the four kinds; otherwise the type in the extras
  // decides.
  const kind = KINDS.includes(record.notification_type) ? record.notification_type : extras.type
  const { assessment_id, assessment_name, start_time, end_time } = extras
  if (!assessment_id) return

  if (kind === 'assessment_cancelled') return announcement.dismiss(assessment_id)
  if (kind === 'assessment_updated') {
    const current = announcement.currentAssessment.value
    // Compared as strings, so 7 matches '7'. Updates for an assessment that isn't the current one
    // are ignored.
    if (String(current?.assessment_id) !== String(assessment_id)) return
    const updated: AssessmentBannerInfo = {
      assessment_id,
      assessment_name: assessment_name || current?.assessment_name || '',
      start_time: start_time || current?.start_time,
      end_time: end_time || current?.end_time,
      created_at: current?.created_at,
    }
    // Keeps the present mode, since the default 'upcoming' would be turned down while this
    // assessment is ending soon.
    return announcement.showAssessmentBanner(updated, announcement.mode.value)
  }
  const announced: AssessmentBannerInfo = {
    assessment_id,
    assessment_name: assessment_name || (record.title ?? '').replace('新考核通知: ', ''),
    start_time,
    end_time,
    created_at: record.created_at,
  }
  if (kind === 'assessment_scheduled') return announcement.showAssessmentBanner(announced)
  if (kind === 'assessment_ending_soon') return announcement.showAssessmentBanner(announced, 'ending_soon')
}
