/*
 * Runs one deletion from question to refresh: it asks, calls, reports and then lets the owner of
 * the list reload. The whole course holds one lock named "remove", which `busy` reads.
 */
import { limited } from '@/lib/limited'
import { refusalOf, refuseFailed } from '@/lib/reply'
import { platformConfirm } from '@/ui/platformDialog'
import { toast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { describeDeleteError } from './removal'

interface Removal {
  question: string
  call: () => Promise<{ success: boolean; message?: string }>
  done: string
  failed: string
}

/** Deletes something after asking. `changed` follows when it is gone, or was gone before. */
export function useRemoval(changed: () => unknown) {
  const lock = useSubmitLock()
  const page = useRun()
  // Keeps quiet once the page is no longer shown; `changed` runs regardless.
  const say = (kind: 'success' | 'error', text: string) => page.shown() && toast[kind](text)

  return {
    busy: () => lock.busy('remove'),
    remove: ({ question, call, done, failed }: Removal) =>
      lock.run('remove', async () => {
        if (!(await platformConfirm(question))) return
        try {
          refuseFailed(await limited(call))
          say('success', done)
        } catch (error) {
          say('error', describeDeleteError(error, failed))
          // After 403 or 404 the error is shown and the refresh still follows. Any other failure,
          // also one without a status, ends here and leaves the list as it was.
          if (![403, 404].includes(refusalOf(error).status ?? 0)) return
        }
        await changed()
      }),
  }
}
