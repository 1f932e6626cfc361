import { mount } from '@vue/test-utils'

/** Runs a composable inside a component, for tests; `leave()` ends it. */
export function inSetup<T>(use: () => T) {
  let result!: T
  const wrapper = mount({
    setup() {
      result = use()
      return () => null
    },
  })
  return { result, leave: () => wrapper.unmount() }
}
