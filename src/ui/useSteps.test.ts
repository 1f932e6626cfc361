/*
 * Checks how many items `useSteps` still holds back as the length of a list changes.
 */
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { inSetup } from './testing'
import { useSteps } from './useSteps'

it('draws a long list in steps once, and later changes at once', async () => {
  const count = ref(0)
  const { result: missing } = inSetup(() => useSteps(() => count.value, { first: 10, step: 20 }))
  count.value = 45
  // 45 items less the first 10 leave 35, which then shrink by 20 to 15 and to 0.
  expect(missing.value).toBe(35)
  await vi.waitFor(() => expect(missing.value).toBe(0))
  count.value = 145
  expect(missing.value).toBe(0)
  // another list
  count.value = 0
  // Growing from zero counts as a new list, so 12 items hold back 2 again.
  count.value = 12
  expect(missing.value).toBe(2)
  count.value = 1
  expect(missing.value).toBe(0)
})
