/*
 * Checks the small decisions behind the paper lists without mounting anything: the wording of a
 * refused deletion, the sorting into lists with their chips, and what counts as a tap.
 */
import { expect, it, vi } from 'vitest'
import { EXAM_LIST_HEROES, listingChips } from './listing'
import { describeDeleteError } from './removal'
import { useTap } from './useTap'

/**
 * Has the shape of a failed HTTP reply, with the server's reason under `data.detail`.
 */
const refused = (status: number, detail?: unknown) => ({ response: { status, data: { detail } } })
const named = (...titles: string[]) => ({ references: titles.map((title) => ({ title })) })

// Four references print three titles and an ellipsis, a message from the server replaces the usual
// text, and 400 has no usual text, so the fallback appears.
it.each([
  [refused(409, { message: '还在使用', ...named('甲', '乙', '丙', '丁') }), '还在使用（甲、乙、丙…）'],
  [refused(409, named('甲')), '试卷正在被考核引用，无法删除（甲）'],
  [refused(409, '先停用考核'), '先停用考核'],
  [refused(404), '记录不存在或已被删除'],
  [refused(502), '服务器繁忙，请稍后重试'],
  [refused(400), '删除试卷失败'],
])('says why something is still there: %#', (error, text) => {
  expect(describeDeleteError(error, '删除试卷失败')).toBe(text)
})

it('sorts papers into lists, and offers the members’ list to members or when it holds something', () => {
  const daily = { id: 1, title: 'AI帮练 · 错题', source: 'member_daily_exam' }
  const papers = [daily, { id: 2, title: '冲刺卷', is_paid_exam: true }, { id: 3, title: '基础卷' }]
  const held = (key: 'free' | 'daily' | 'member') =>
    papers.filter(EXAM_LIST_HEROES[key].holds).map(({ id }) => id)
  // Paper 3 carries no flag at all and counts as free; the member's daily paper is in both daily
  // lists.
  expect([held('free'), held('daily'), held('member')]).toEqual([[3], [1], [1]])
  const chips = (some: typeof papers, member: boolean) => listingChips(some, member).map(({ label }) => label)
  expect(chips(papers.slice(1), false)).toEqual(['付费', '每日', '免费', '收藏'])
  expect(chips(papers, false)).toContain('会员专属')
  expect(chips([], true)).toContain('会员专属')
})

// Both limits are inclusive: 10 px still opens, while 11 px or 701 ms does not.
it.each([
  ['a tap', 10, 100, 1],
  ['a drag', 11, 100, 0],
  ['a long press', 0, 701, 0],
])('tells %s', (_, moved, ms, opened) => {
  const open = vi.fn()
  const { pointerdown, click } = useTap(open)
  const at = (clientY: number, timeStamp: number) => ({ clientX: 0, clientY, timeStamp })
  pointerdown(at(0, 0) as PointerEvent)
  click(at(moved, ms) as MouseEvent)
  expect(open).toHaveBeenCalledTimes(opened)
})
