import type { Id } from '@/api/call'
import { local, session } from '@/lib/storage'
import { newDeviceId } from '@/net/identity'
import { bridge, plugin } from '@/native/shell'

const DEVICE = 'yunqizhouDeviceId'
const LONGEST_QUESTION = 1000

interface ExamSession {
  assessmentId: string
  recordId: Id
  token: string
  startedAt: number
}

/** Every call of this tab says from now on which attempt it belongs to; null ends that. */
export function setExamSession(value: ExamSession | null) {
  if (value) session.write('examSession', value)
  else session.remove('examSession')
}
export const clearExamSession = () => setExamSession(null)

const usable = (id: unknown): id is string => typeof id === 'string' && id.length >= 8

function bridgeId() {
  try {
    const id = bridge<{ getDeviceId?: () => unknown }>('AndroidAntiCheat')?.getDeviceId?.()
    return usable(id) ? `android-${id}` : ''
  } catch {
    return ''
  }
}

async function pluginId() {
  try {
    const answer = await plugin<{ getDeviceId?: () => Promise<{ deviceId?: unknown }> }>(
      'AntiCheat',
    )?.getDeviceId?.()
    return usable(answer?.deviceId) ? `ios-${answer.deviceId}` : ''
  } catch {
    return ''
  }
}

/**
 * Sees to it that calls name this device, by the shell's own id where there is one. Waits for that one a second at
 * most: an id that changes after the join looks like another device.
 */
export async function ensureExamDeviceId() {
  const id = local.get(DEVICE) || bridgeId() || newDeviceId()
  local.set(DEVICE, id)
  if (/^(ios|android)-/.test(id)) return
  const asked = pluginId().then((native) => native && local.set(DEVICE, native))
  await Promise.race([asked, new Promise((done) => setTimeout(done, LONGEST_QUESTION))])
}
