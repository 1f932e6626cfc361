/*
 * Checks the layers of `AppOverlay` in the real document: which of them answers Escape and taps,
 * what becomes of them when a kept page is left, and where the focus goes. Components are mounted
 * through `open`, which notes them for removal after the test, while dialogs and action sheets put
 * themselves on the page. A layer that is asked to close just calls `onClose`; it goes away when
 * its owner changes `visible`.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h, KeepAlive, nextTick, ref } from 'vue'
import { showActionSheet } from './actionSheet'
import AppOverlay from './AppOverlay.vue'
import { confirmDialog } from './dialog'

const pressEscape = () => window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
const layers = () => [...document.querySelectorAll<HTMLElement>('.layer')]
/**
 * An unknown label gives undefined despite the `!`, so the click that follows throws and fails the
 * test.
 */
const button = (label: string) =>
  [...document.querySelectorAll('button')].find((one) => one.textContent?.trim() === label)!

const mounted: { unmount: () => void }[] = []
/**
 * The component is attached to the body because elements outside the document cannot take the
 * focus. The real transition is used in place of the test library's stub.
 */
function open(component: Parameters<typeof mount>[0], props = {}) {
  const wrapper = mount(component, {
    props,
    attachTo: document.body,
    global: { stubs: { transition: false } },
  })
  mounted.push(wrapper)
  return wrapper
}
// `splice(0)` empties the list while handing it out, so that no wrapper is unmounted again after
// the next test.
afterEach(() => mounted.splice(0).forEach((wrapper) => wrapper.unmount()))

test('Escape closes the dialog and leaves the sheet under it open', async () => {
  const onClose = vi.fn()
  open(AppOverlay, { visible: true, variant: 'sheet', onClose })
  const answer = confirmDialog('放弃这段备注？')
  await vi.waitFor(() => expect(layers()).toHaveLength(2))

  pressEscape()
  expect(await answer).toBe(false)
  expect(onClose).not.toHaveBeenCalled()
  expect(layers()).toHaveLength(1)
  // The sheet is still there because nobody has changed its `visible`. Now that it is the top
  // layer, Escape reaches it.
  pressEscape()
  expect(onClose).toHaveBeenCalledOnce()
})

test('a layer of a kept page is away while the page is left, with all that was typed in it', async () => {
  const onClose = vi.fn()
  const Page = defineComponent(() => () => h(AppOverlay, { visible: true, onClose }, () => h('input')))
  const here = ref(true)
  // Swapping the page for a paragraph deactivates it without unmounting it, as a router with kept
  // pages would.
  open(() => h(KeepAlive, null, [here.value ? h(Page) : h('p')]))
  await nextTick()
  const [layer] = layers()
  // The text is set on the element itself and is held in no state, so it survives only if the
  // layer's content is not rendered anew.
  layer.querySelector('input')!.value = '床旁心电图已做'

  here.value = false
  await vi.waitFor(() => expect(layer.hidden).toBe(true))
  // A hidden layer must not answer keys that are meant for the page now shown.
  pressEscape()
  expect(onClose).not.toHaveBeenCalled()

  here.value = true
  await vi.waitFor(() => expect(layer.hidden).toBe(false))
  expect(layers()).toEqual([layer])
  expect(layer.querySelector('input')!.value).toBe('床旁心电图已做')
  pressEscape()
  expect(onClose).toHaveBeenCalledOnce()
})

test('a layer that a left page opens stays away until the page is back', async () => {
  const late = ref(false)
  const here = ref(true)
  const Sheet = defineComponent(() => () => h(AppOverlay, { visible: true }))
  const Page = defineComponent(() => () => h('main', late.value ? h(Sheet) : undefined))
  open(() => h(KeepAlive, null, [here.value ? h(Page) : h('p')]))
  // The page is left before the sheet exists. The layer is thus created inside a page that is
  // already away, and sees no leaving that could tell it to hide.
  here.value = false
  await nextTick()
  late.value = true
  await vi.waitFor(() => expect(layers()[0].hidden).toBe(true))
  here.value = true
  await vi.waitFor(() => expect(layers()[0].hidden).toBe(false))
})

// Each switch turns off one way of closing and leaves the other alone; the numbers are the calls
// of `onClose` expected from each.
test.each([
  { props: {}, closes: { outside: 1, escape: 1 } },
  { props: { maskClosable: false }, closes: { outside: 0, escape: 1 } },
  { props: { escClosable: false }, closes: { outside: 1, escape: 0 } },
])('closing requests with $props', async ({ props, closes }) => {
  const onClose = vi.fn()
  open(AppOverlay, { visible: true, ...props, onClose })
  await nextTick()
  pressEscape()
  expect(onClose).toHaveBeenCalledTimes(closes.escape)
  layers()[0].click()
  // The calls add up: with `maskClosable: false` there is 1 after Escape and still 1 + 0 after the
  // tap.
  expect(onClose).toHaveBeenCalledTimes(closes.escape + closes.outside)
  expect(layers()).toHaveLength(1)
})

test('selecting text beyond the edge of a panel is no tap outside', async () => {
  const onClose = vi.fn()
  open(AppOverlay, { visible: true, onClose })
  await nextTick()
  const [layer] = layers()
  // When text is dragged beyond the panel, the press begins inside and the click arrives at the
  // layer around it. The click alone looks like a tap outside, so where the press began has to
  // count.
  layer.firstElementChild!.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  layer.click()
  expect(onClose).not.toHaveBeenCalled()
})

test('the focus goes into the layer and back to where it was', async () => {
  const opener = document.body.appendChild(document.createElement('button'))
  // The opener must have the focus before the layer appears, or there would be no place to return
  // to.
  opener.focus()
  const visible = ref(true)
  open(() => h(AppOverlay, { visible: visible.value }))
  await nextTick()
  expect(layers()[0].contains(document.activeElement)).toBe(true)
  visible.value = false
  await nextTick()
  expect(document.activeElement).toBe(opener)
  opener.remove()
})

test('an action sheet gives the chosen key, or null when it is dismissed', async () => {
  const actions = [
    { key: 'edit', label: '编辑' },
    { key: 'delete', label: '删除', danger: true },
  ]
  // Each pair is a way of ending the sheet and its answer; `popstate` is what the browser sends
  // when the person goes back.
  const choices: [() => void, string | null][] = [
    [() => button('删除').click(), 'delete'],
    [() => button('取消').click(), null],
    [() => layers()[0].click(), null],
    [() => window.dispatchEvent(new PopStateEvent('popstate')), null],
  ]
  for (const [choose, key] of choices) {
    const answer = showActionSheet(actions)
    await nextTick()
    choose()
    expect(await answer).toBe(key)
    // The promise is resolved after the sheet has been removed, so nothing may be left as soon as
    // the answer is there.
    expect(layers()).toHaveLength(0)
  }
})
