/*
 * Mounts the composable in a bare component under fake timers, with a mocked profile request whose
 * answers the test releases by user id. The first user's answer arrives after the second has
 * signed in and must leave the store alone; the second user's own answer then sets the flag.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { store } from '@/store'
import { usePhoneBinding } from './usePhoneBinding'

const answers = vi.hoisted(() => ({}) as Record<string, (phone: string | null) => void>)

vi.mock('@/api/user', () => ({
  userAPI: {
    getProfile: (id: string) =>
      new Promise((done) => (answers[id] = (phone) => done({ success: true, data: { phone } }))),
  },
}))

it('belongs to whoever is signed in, also when the answer is late', async () => {
  vi.useFakeTimers()
  store.setUser({ id: 'u1', name: '甲' })
  let binding!: ReturnType<typeof usePhoneBinding>
  mount(
    defineComponent(() => {
      binding = usePhoneBinding()
      return () => null
    }),
  )
  await vi.advanceTimersByTimeAsync(2500)
  store.setUser({ id: 'u2', name: '乙' })
  answers.u1?.('13800000001')
  await flushPromises()
  expect(store.user?.phone).toBeUndefined()

  // No timer has moved since the switch, so u2's request exists because the late answer of u1 made
  // the check run again.
  answers.u2?.(null)
  await flushPromises()
  expect(binding.needsPhoneBinding.value).toBe(true)
  store.setUser({ id: 'u2', name: '乙', phone: '13800000002' })
  await flushPromises()
  expect(binding.needsPhoneBinding.value).toBe(false)
  vi.useRealTimers()
})
