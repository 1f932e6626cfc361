/*
 * Tests the address, the gate and the opening of papers in the hub, with the router and the exam
 * API mocked. The tests share one reactive route: `go` changes it and waits for the watchers, and
 * `beforeEach` puts it back to `/exam`. Each composable runs inside `inSetup`, and its end is kept
 * in `leave` for `afterEach`, so that the watchers of one test don't react to the next.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import type { ExamPaper } from '@/api/exam'
import { store } from '@/store'
import { inSetup } from '@/ui/testing'
import { useExamGate } from './useExamGate'
import { useHubAddress } from './useHubAddress'
import { useOpenPaper } from './useOpenPaper'

/**
 * Vitest lifts `vi.mock` above the imports, so what the factories use has to be made in
 * `vi.hoisted`, which runs earlier still.
 */
const { route, push, replace, getExam } = vi.hoisted(() => ({
  route: {} as { path: string; query: Record<string, string>; meta: object },
  push: vi.fn(),
  replace: vi.fn(),
  getExam: vi.fn(),
}))
vi.mock('vue-router', async () => {
  const { reactive } = await import('vue')
  // Watchers see only changes made through this proxy, which is why `go` assigns to what
  // `useRoute()` returns and not to `route`.
  const shared = reactive(route)
  return { useRoute: () => shared, useRouter: () => ({ push, replace }) }
})
vi.mock('@/api/exam', () => ({ examAPI: { getExam } }))
// Without a loader, `panelNamed(TAKING)?.()` is undefined, and opening a paper waits for `getExam`
// alone.
vi.mock('./panels', () => ({ panelNamed: () => undefined, TAKING: '' }))
const { useRoute } = await import('vue-router')

const go = async (path: string, query = {}) => {
  Object.assign(useRoute(), { path, query, meta: {} })
  await nextTick()
}

beforeEach(async () => {
  store.$patch({ user: { id: 'u1', name: '魏然', type: 'user' } })
  replace.mockReset()
  getExam.mockReset()
  // Has to come before the composable is set up, because `useHubAddress` notes its path and meta
  // just once, at that moment.
  await go('/exam')
})
let leave = () => {}
afterEach(() => leave())

function hub() {
  const held = ref(false)
  const { result, leave: end } = inSetup(() => useHubAddress(() => held.value))
  leave = end
  return { ...result, held }
}

it('follows its own address and leaves those of other pages alone', async () => {
  const { tab } = hub()
  await go('/exam', { tab: 'notes' })
  expect(tab.value).toBe('notes')
  await go('/medical-case', { tab: 'history' })
  expect([tab.value, replace.mock.calls]).toEqual(['notes', []])
  await go('/exam')
  expect(tab.value).toBe('bank')
  // A question id goes before the tab that is named beside it. The ids are then taken out of the
  // address.
  await go('/exam', { tab: 'bank', questionId: '42', commentId: '7' })
  expect(tab.value).toBe('my-comments')
  expect(replace).toHaveBeenLastCalledWith({ path: '/exam', query: { tab: 'my-comments' } })
})

it('keeps the tab while something is held open, and does then what the address asked for', async () => {
  const { tab, held } = hub()
  await go('/exam', { tab: 'wrong' })
  held.value = true
  await go('/home')
  // The return is passed over while something is held. Once `held` falls, the watcher reads the
  // address as it stands by then, so `likes` wins over `wrong`.
  await go('/exam', { tab: 'likes' })
  expect(tab.value).toBe('wrong')
  held.value = false
  await nextTick()
  expect(tab.value).toBe('likes')
})

const paper = (fields: Partial<ExamPaper> = {}): ExamPaper => ({ id: 'p1', title: '冲刺卷', ...fields })

// The last column is `isPaid`, `canPurchase` and `price`. First, nobody mentions `can_purchase`,
// so a paid paper counts as purchasable. Second, the false of the reply beats the true of the
// paper. Third, neither side says paid, and that alone rules a purchase out.
it.each([
  ['the paper alone', { is_paid_exam: true, price_cny: 6 }, undefined, [true, true, 6]],
  [
    'the server first',
    { is_paid_exam: true, can_purchase: true },
    { can_purchase: false },
    [true, false, undefined],
  ],
  ['no purchase of what is for members', {}, { can_purchase: true }, [false, false, undefined]],
])('offers what is said of a paper: %s', (_, fields, detail, offered) => {
  const { result: gate, leave: end } = inSetup(useExamGate)
  leave = end
  gate.open(paper(fields), detail)
  const { isPaid, canPurchase, price } = gate.state
  expect([isPaid, canPurchase, price]).toEqual(offered)
})

it('opens one paper at a time and asks at the gate where the server refuses', async () => {
  const { result, leave: end } = inSetup(() => {
    const gate = useExamGate()
    return { gate, taking: useOpenPaper(gate) }
  })
  leave = end
  const { gate, taking } = result
  const detail = { code: 'MEMBER_EXAM_REQUIRED', is_paid_exam: true, price_cny: 9.9 }
  getExam.mockRejectedValueOnce({ response: { status: 403, data: { detail } } })
  await taking.open(paper())
  expect([taking.paper, gate.state.visible, gate.state.price]).toEqual([null, true, 9.9])

  getExam.mockResolvedValue({ success: true, exam: paper({ questions: [{ id: 1 }] }) })
  // The first call sets `opening` before it waits, so `p2` is turned away without a request. With
  // the refused attempt above that makes two calls.
  await Promise.all([taking.open(paper()), taking.open(paper({ id: 'p2' }))])
  expect(getExam).toHaveBeenCalledTimes(2)
  expect(taking.paper?.total_questions).toBe(1)
  expect(taking.begin(paper({ id: 'generated' }))).toBe(false)
})
