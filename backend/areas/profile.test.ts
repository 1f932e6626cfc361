/*
 * Exercises the profile routes through the test backend, signed in as one seeded person whose own
 * path is kept in own. The tests mix refused and accepted requests and then read the profile
 * again, so they check what was stored as well as what was answered. Some refusals are HTTP
 * statuses, others are replies with success false, and the expectations keep the two apart.
 */
import { expect, it } from 'vitest'
import { backend } from '../testing'
import { LIN, STUDENT } from '../core'

const { call, send, signIn } = backend()
const own = `/user/profile/${LIN}`

it('takes no name or number that signs somebody else in', async () => {
  await signIn('13800000001')
  const save = (fields: object) => send(own, fields, 'PUT')
  // Name and phone here belong to the same other account, which gets a 409; the loop below sends
  // each alone and expects a plain success false.
  expect((await save({ name: 'zhouxiaohe', phone: '13800000002' })).status).toBe(409)
  for (const taken of [{ name: 'zhouxiaohe' }, { phone: '13800000002' }, { phone: '123' }, { name: 'x' }])
    expect(await (await save(taken)).json()).toMatchObject({ success: false })
  expect((await send(`/user/profile/${STUDENT}`, { name: 'another1' }, 'PUT')).status).toBe(403)
  // Reading the profile back shows that none of the refused saves left a partial change behind.
  expect(await call(own)).toMatchObject({ data: { name: 'linzhiyuan', phone: '13800000001' } })

  expect(await call('/user/phone-verify/status')).toMatchObject({ verified: true })
  // The spaces around the display name are there to be trimmed. The new phone number also has to
  // cost the account its verified state, checked two lines on.
  await save({ phone: '13912345678', display_name: ' 林远 ' })
  expect(await call(own)).toMatchObject({ data: { phone: '13912345678', display_name: '林远' } })
  expect(await call('/user/phone-verify/status')).toMatchObject({ verified: false })
})

it('changes a password only for whoever knows the old one, and keeps the session', async () => {
  await signIn('13800000001')
  const change = (old_password: string) =>
    call(`/user/change-password/${LIN}`, { old_password, new_password: 'Another1' })
  expect(await change('Wrong123')).toEqual({ success: false, message: '原密码不正确' })
  expect(await change('Yqz2026demo')).toMatchObject({ success: true })
  // The same old password worked a moment ago; failing now proves that the new one has replaced
  // it.
  expect(await change('Yqz2026demo')).toMatchObject({ success: false })
  expect(await call(own)).toMatchObject({ success: true })
})

it('keeps one avatar of each person, and only pictures', async () => {
  await signIn('13800000001')
  const upload = (avatar: string) => call(`/user/avatar/${LIN}`, { avatar }, 'PUT')
  // The stored avatar address starts with /api, which send doesn't expect in its paths, so it is
  // cut off.
  const shown = async () => (await call<{ data: { avatar: string } }>(own)).data.avatar.replace('/api', '')
  expect(await upload('data:image/svg+xml;base64,PHN2Zz4=')).toMatchObject({ success: false })
  await upload('data:image/jpeg;base64,/9j/')
  const first = await shown()
  expect((await send(first)).headers.get('content-type')).toBe('image/jpeg')
  await upload('data:image/jpeg;base64,/9j/')
  // Even an identical picture gets a new address, and the file under the first one is gone.
  expect([(await send(first)).status, (await send(await shown())).status]).toEqual([404, 200])
})

it('takes one organisation request at a time', async () => {
  await signIn('13800000001')
  const apply = () =>
    call('/user/org-change/apply', { to_organization_id: 'org2', to_departments: ['儿科', '魔法科'] })
  // The second department isn't expected back in the pending request below: unknown ones are
  // dropped without failing the application.
  expect(await apply()).toMatchObject({ success: true })
  expect(await apply()).toMatchObject({ success: false, message: expect.stringContaining('正在审核') })
  // The new request comes before an older, rejected one, so that one doesn't block applying again.
  expect(await call('/user/org-change/my')).toMatchObject({
    pending: { to_organization_name: '汾河第一人民医院', to_departments: ['儿科'] },
    items: [{ status: 'pending' }, { status: 'rejected' }],
  })
})
