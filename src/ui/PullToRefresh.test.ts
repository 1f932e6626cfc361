/*
 * Moves an imitated finger over `PullToRefresh` and checks when a pull counts, what it shows and
 * how long the refresh stays visible. `pullable` mounts the component and returns `touch`, which
 * sends one event and says whether its default was prevented, and `travel`, which reads how far
 * the list has been moved. Timers are fake, so the holding times can be checked to the
 * millisecond.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import PullToRefresh from './PullToRefresh.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Place = [x: number, y: number]

async function pullable(onRefresh?: () => unknown, props = {}) {
  const wrapper = mount(PullToRefresh, { props: { onRefresh, ...props }, slots: { default: '<p>列表</p>' } })
  await flushPromises()
  const touch = (type: string, ...fingers: Place[]) => {
    // A plain event gets its `touches` by hand. It has to be cancelable, or `defaultPrevented`
    // would stay false whatever the component does.
    const event = new Event(type, { cancelable: true, bubbles: true })
    Object.assign(event, { touches: fingers.map(([clientX, clientY]) => ({ clientX, clientY })) })
    wrapper.find('p').element.dispatchEvent(event)
    return event.defaultPrevented
  }
  // Without a shift in the markup the distance counts as 0.
  const travel = () => Number(/translateY\(([\d.]+)px/.exec(wrapper.html())?.[1] ?? 0)
  return { wrapper, touch, travel }
}

const down = (...travel: number[]): Place[] => travel.map((y) => [0, y])

// A null text means that no pull may begin. The first move sets the direction: a swipe that begins
// sideways or upwards stays no pull even when it ends at 200.
it.each<[string, Place[], string | null, { scrolled?: number; disabled?: boolean }?]>([
  ['a long pull', down(10, 200), '释放立即刷新'],
  ['a short pull', down(10, 40), '下拉可以刷新'],
  ['a sideways swipe that turns down', [[20, 5], ...down(200)], null],
  ['a move up that turns down', down(-8, 200), null],
  ['a pull on a scrolled list', down(10, 200), null, { scrolled: 30 }],
  ['a pull while disabled', down(10, 200), null, { disabled: true }],
  ['a trembling finger', [[2, 5]], null],
])('answers %s', async (_, moves, text, { scrolled = 0, disabled } = {}) => {
  const { wrapper, touch, travel } = await pullable(undefined, { disabled })
  wrapper.element.scrollTop = scrolled
  touch('touchstart', [0, 0])
  const prevented = moves.map((place) => touch('touchmove', place)).at(-1)
  await flushPromises()
  // Scrolling may be prevented just when the list really follows the finger, so both must agree.
  expect([prevented, travel() > 0]).toEqual([text !== null, text !== null])
  expect(wrapper.text()).toContain(text ?? '列表')
})

// A refresh of 100 ms is still shown for 500 ms, so that it does not flash by; one of 800 ms is
// shown until it ends.
it.each([
  [100, 500],
  [800, 800],
])('shows a failing refresh of %i ms for %i ms', async (takes, held) => {
  const refresh = vi.fn(async () => {
    await new Promise((resolve) => setTimeout(resolve, takes))
    throw new Error('offline')
  })
  const { wrapper, touch, travel } = await pullable(refresh)
  touch('touchstart', [0, 0])
  touch('touchmove', [0, 200])
  await flushPromises()
  // The list lags behind the finger: 200 pixels move it by 80. Once released, it rests at 50 while
  // the refresh runs.
  expect(Math.round(travel())).toBe(80)
  touch('touchend')
  await vi.advanceTimersByTimeAsync(held - 1)
  expect([travel(), wrapper.text()]).toEqual([50, '正在刷新...列表'])
  // A second pull during the refresh must neither move the list nor start another refresh.
  touch('touchstart', [0, 0])
  touch('touchmove', [0, 200])
  await vi.advanceTimersByTimeAsync(1)
  expect(travel()).toBe(0)
  expect(refresh).toHaveBeenCalledOnce()
})

it('does nothing when the finger lifts too early', async () => {
  const refresh = vi.fn()
  const { touch, travel } = await pullable(refresh)
  touch('touchstart', [0, 0])
  // 40 pixels are the short pull of the table above, not enough to refresh on release.
  touch('touchmove', [0, 40])
  touch('touchend')
  await flushPromises()
  expect([travel(), refresh.mock.calls.length]).toEqual([0, 0])
})
