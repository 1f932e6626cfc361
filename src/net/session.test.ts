/*
 * Checks that simultaneous notices of an ended login lead on only once, and that a later notice
 * does so again.
 */
import { expect, it, vi } from 'vitest'
import { alertDialog } from '@/ui/dialog'
import { showAuthErrorModal } from './session'

vi.mock('@/ui/dialog', () => ({ alertDialog: vi.fn<typeof alertDialog>() }))

it('leads to the login once, also when the dialog could not be shown', async () => {
  const next = vi.fn<() => void>()
  // A dialog that fails must still let `next` run.
  vi.mocked(alertDialog).mockRejectedValueOnce(new Error('no dialog'))
  await Promise.all([showAuthErrorModal('登录已过期', next), showAuthErrorModal('登录已过期', next)])
  expect(next).toHaveBeenCalledOnce()
  await showAuthErrorModal('登录已过期', next)
  expect(next).toHaveBeenCalledTimes(2)
})
