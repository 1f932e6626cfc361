import { recordOf, refusalOf } from '@/lib/reply'

/** The record in a reply, null when the server doesn't know it. Every other failure stays one. */
export async function foundIn<T>(call: Promise<unknown>, name: string) {
  try {
    return recordOf<T>(await call, name)
  } catch (reason) {
    if (refusalOf(reason).status === 404) return null
    throw reason
  }
}
