import type { AttemptReply } from '@/api/assessment'
import { refusalOf } from '@/lib/reply'

const CODE = 'SESSION_TAKEN'

/** Whether the server says, in a reply or a refusal, that another device has the attempt. */
export const isTaken = (answer: unknown) =>
  ((answer ?? {}) as { code?: string }).code === CODE || refusalOf(answer).code === CODE

/** Makes a reply of the refusal that says so; throws any other failure again. */
export function takenReply(error: unknown): AttemptReply {
  if (!isTaken(error)) throw error
  return { success: false, code: CODE }
}
