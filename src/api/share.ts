/*
 * Reads the sharing settings, records share events, and creates, lists and revokes snapshots,
 * whose id `revokeSnapshot` needs.
 */
import { at, get, post, type Id } from './call'

export type ShareKind = 'news' | 'post' | 'announcement' | 'product' | 'help' | 'study'
export type ShareChannel = 'wechat_h5' | 'app_system' | 'copy' | 'qrcode' | 'poster'

export interface ShareConfig {
  share_base_url?: string
  mp_profile_url?: string
  app_landing_url?: string
  ios_app_store_url?: string
}

export const shareAPI = {
  getConfig: () => get<ShareConfig>('/share/config'),
  trackEvent: (body: { kind: ShareKind; target_id: Id; channel: ShareChannel }) =>
    post('/share/events', body),
  getJssdkSignature: (url: string) => get('/wechat/mp/jssdk-signature', { url }),
  // Without a source the id is sent as an empty string, not left out: 'news' alone gives kind
  // 'news' and source_id ''.
  createSnapshot: (kind: ShareKind, source_id: Id = '') => post('/share/snapshots', { kind, source_id }),
  mySnapshots: () => get('/share/snapshots/mine'),
  revokeSnapshot: (id: Id) => post(at`/share/snapshots/${id}/revoke`),
}
