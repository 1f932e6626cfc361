import { refusalOf } from '@/lib/reply'

/** Whether the server says, in a reply or a refusal, that another device has the attempt. */
export const isTaken = (answer: unknown) =>
  ((answer ?? {}) as { code?: string }).code === 'SESSION_TAKEN' || refusalOf(answer).code === 'SESSION_TAKEN'
