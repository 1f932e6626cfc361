import type { useRun } from '@/ui/useRun'

const FIRST_PAUSE = 1000
const LONGEST_PAUSE = 10_000

/** Repeats `work` after growing pauses until it answers true or the page has ended. */
export async function insist(page: ReturnType<typeof useRun>, work: () => Promise<boolean | undefined>) {
  for (let pause = FIRST_PAUSE; !(await work()); pause = Math.min(2 * pause, LONGEST_PAUSE))
    await page.wait(pause)
}
