/*
 * Sorts the client into app, WeChat page or ordinary browser by the shell and the user agent.
 */
import { isNative } from './shell'

export const CHANNEL_PC = 'pc'
export const CHANNEL_WECHAT_H5 = 'wechat_h5'
export const CHANNEL_APP = 'app'
export const CLIENT_CHANNEL_HEADER = 'X-Client-Channel'

export function detectClientEnv() {
  const ua = typeof navigator === 'undefined' ? '' : (navigator.userAgent ?? '')
  return { ua, inWechat: /MicroMessenger/i.test(ua), inNativeShell: isNative() }
}

/** What kind of client the backend is talking to. */
export function getClientChannel() {
  const { inWechat, inNativeShell } = detectClientEnv()
  // The shell goes first, so a user agent that also names MicroMessenger still counts as the app.
  if (inNativeShell) return CHANNEL_APP
  return inWechat ? CHANNEL_WECHAT_H5 : CHANNEL_PC
}
