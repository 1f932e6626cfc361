/*
 * Checks the order of steps in requestLogin by collecting them in one list. The request itself
 * records loginAge(), so 'running' proves that the login was marked before send was called.
 */
import { expect, it, vi } from 'vitest'
import { notificationSocket } from '@/notifications/socket'
import { loginAge } from '@/store/session'
import { requestLogin } from './signIn'

it('closes the channel and marks the login before it asks', async () => {
  const steps: string[] = []
  vi.spyOn(notificationSocket, 'isConnected').mockReturnValue(true)
  vi.spyOn(notificationSocket, 'disconnect').mockImplementation(() => void steps.push('channel closed'))
  await requestLogin(async () => steps.push(loginAge()))
  expect(steps).toEqual(['channel closed', 'running'])
})
