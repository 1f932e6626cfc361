/*
 * Checks the chain from province to departments against a mocked API: what each step offers, what
 * a change further up clears, and which reply wins when two overlap. The last test covers the
 * options for offering the whole list and for ticking departments beforehand.
 */
import { expect, it, vi } from 'vitest'
import { reactive } from 'vue'
import { organizationAPI } from '@/api/organization'
import { inSetup } from '@/ui/testing'
import { useOrganizationChoice } from './useOrganizationChoice'

type Reply = Awaited<ReturnType<typeof organizationAPI.getDepartments>>

/**
 * The choice is a plain object here, so a computed list doesn't notice when it changes. That works
 * only because each list is first read after the choice it depends on; a test that reads one list
 * twice needs a reactive choice.
 */
const choosing = () =>
  inSetup(() => useOrganizationChoice({ province: '', city: '', organizationId: '', departments: [] })).result

it('takes the departments of the organisation that is chosen, whichever reply comes last', async () => {
  // Resolvers are kept by organisation id, so the test decides the order of the replies.
  const replies = new Map<unknown, (reply: Reply) => void>()
  vi.spyOn(organizationAPI, 'getDepartments').mockImplementation(
    (id) => new Promise((resolve) => replies.set(id, resolve)),
  )
  const organization = choosing()
  const first = organization.chooseOrganization('a')
  const second = organization.chooseOrganization('b')
  replies.get('b')?.({ success: true, data: [{ name: '儿科' }] })
  await second
  // The reply for "a" comes last although "b" is chosen; it must not replace b's departments.
  replies.get('a')?.({ success: true, data: [{ name: '骨科' }] })
  await first
  expect(organization.departments.value).toEqual([{ name: '儿科' }])
  expect(organization.departments.loading).toBe(false)
})

it('offers cities and organisations step by step and forgets what no longer fits', async () => {
  const place = (id: string, province_name: string, city_name: string) => ({
    id,
    name: id,
    province_name,
    city_name,
  })
  // "default" is left out for its flag although it has a province, and "nowhere" for having none.
  // Three entries share 山西省, which must be offered once.
  vi.spyOn(organizationAPI, 'getList').mockResolvedValue({
    success: true,
    data: [
      { ...place('default', '山西省', '太原市'), is_default: true },
      place('a', '山西省', '太原市'),
      place('b', '河南省', '洛阳市'),
      place('c', '山西省', '大同市'),
      place('nowhere', '', ''),
    ],
  })
  vi.spyOn(organizationAPI, 'getDepartments').mockResolvedValue({ success: true, data: [{ name: '儿科' }] })
  const organization = choosing()
  await organization.organizations.reload()
  expect(organization.provinceOptions).toEqual(['山西省', '河南省'])
  organization.chooseProvince('山西省')
  expect(organization.cityOptions).toEqual(['太原市', '大同市'])
  organization.chooseCity('太原市')
  expect(organization.organizationOptions.map(({ id }) => id)).toEqual(['a'])
  await organization.chooseOrganization('a')
  organization.toggleDepartment('儿科')
  organization.chooseProvince('河南省')
  expect(organization.choice).toEqual({ province: '河南省', city: '', organizationId: '', departments: [] })
  // chooseProvince returns no promise, so the test has to wait until the departments for the empty
  // id have become [].
  await vi.waitFor(() => expect(organization.departments.value).toEqual([]))
})

it('offers the whole list until a city is chosen, and ticks what is ticked already', async () => {
  const data = [
    { id: 'default', name: '云岐舟', is_default: true },
    { id: 'a', name: 'a', province_name: '山西省', city_name: '太原市' },
  ]
  vi.spyOn(organizationAPI, 'getList').mockResolvedValue({ success: true, data })
  const offered = { success: true, data: [{ name: '儿科' }, { name: '骨科' }] }
  vi.spyOn(organizationAPI, 'getDepartments').mockResolvedValue(offered)
  const { result: organization } = inSetup(() =>
    useOrganizationChoice(reactive({ province: '', city: '', organizationId: '', departments: [] }), {
      whole: true,
      // 眼科 isn't among the departments offered, so only 骨科 may end up ticked.
      tickedIn: (id) => (id === 'a' ? ['骨科', '眼科'] : []),
    }),
  )
  await organization.organizations.reload()
  const ids = () => organization.organizationOptions.map(({ id }) => id)
  organization.chooseProvince('山西省')
  // A province alone doesn't narrow the list; even the default organisation is offered until a
  // city is chosen.
  expect(ids()).toEqual(['default', 'a'])
  organization.chooseCity('太原市')
  expect(ids()).toEqual(['a'])
  await organization.chooseOrganization('a')
  expect(organization.choice.departments).toEqual(['骨科'])
  await organization.chooseOrganization('default')
  expect(organization.choice.departments).toEqual([])
})
