import { notificationSocket } from '@/notifications/socket'
import { loginStarts } from '@/store/session'

/** Sends a login. The channel of the session before it closes first, so that its end isn't taken for this one's. */
export async function requestLogin<Result>(send: () => Promise<Result>) {
  if (notificationSocket.isConnected()) notificationSocket.disconnect()
  const answered = loginStarts()
  try {
    return await send()
  } finally {
    answered()
  }
}
