/*
 * Checks both answers to the membership dialog, with a guest who declines and a signed-in user who
 * accepts, and what each sets off in the router and the funnel report.
 */
import { expect, it, vi } from 'vitest'
import { store } from '@/store'
import { confirmDialog } from '@/ui/dialog'
import { memberGateDialog } from './memberGate'

const { push, funnelEvent } = vi.hoisted(() => ({ push: vi.fn(), funnelEvent: vi.fn() }))
vi.mock('@/ui/dialog', () => ({ confirmDialog: vi.fn() }))
vi.mock('@/app/router', () => ({ router: { push } }))
vi.mock('@/api/membership', () => ({ membershipAPI: { funnelEvent } }))

/**
 * Navigation and report run after the dialog has returned and load their modules first, so wait
 * for the imports and then one more timer turn.
 */
const settled = () => vi.dynamicImportSettled().then(() => new Promise((done) => setTimeout(done)))

it('leads to the membership only when asked to, and reports signed-in users only', async () => {
  const title = '会'.repeat(50)
  store.loginAsGuest()
  vi.mocked(confirmDialog).mockResolvedValueOnce(false)
  expect(await memberGateDialog({ title })).toBe(false)
  await settled()
  expect([push, funnelEvent].map((call) => call.mock.calls.length)).toEqual([0, 0])

  store.setUser({ id: 'u1', name: '魏然' })
  vi.mocked(confirmDialog).mockResolvedValueOnce(true)
  expect(await memberGateDialog({ title })).toBe('member')
  await settled()
  // Without a `feature` the title is the source, cut from 50 to 40 characters.
  const from = '会'.repeat(40)
  expect(push).toHaveBeenCalledWith({ path: '/membership', query: { from } })
  expect(funnelEvent).toHaveBeenCalledWith('trigger', from)
})
