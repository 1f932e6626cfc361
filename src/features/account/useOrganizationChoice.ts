/*
 * Keeps a caller's choice of organisation consistent while it is narrowed down step by step. The
 * option lists are computed from the loaded organisations and the current choice. Choosing at one
 * level clears all levels below it and reloads the departments, so a choice never mixes parts of
 * two places.
 */
import { computed, reactive, watch } from 'vue'
import { organizationAPI, type Organization, type OrganizationDepartment } from '@/api/organization'
import { itemsOf, refuseFailed } from '@/lib/reply'
import { useLoaded } from '@/ui/useLoaded'

/**
 * The caller owns this object and it is changed in place. It should be reactive if the option
 * lists are to follow it.
 */
export interface OrganizationChoice {
  province: string
  city: string
  organizationId: string
  /** Names, in the order in which they were ticked. */
  departments: string[]
}

/**
 * Empty names are dropped and the order of first appearance is kept: ['b', '', 'a', 'b'] gives
 * ['b', 'a'].
 */
const distinct = (names: Array<string | null | undefined>) => [
  ...new Set(names.filter((name): name is string => Boolean(name))),
]

interface ChoiceOptions {
  /** Offers every organisation until province and city are chosen. */
  whole?: boolean
  /** The departments that are ticked at first, as far as the organisation has them. */
  tickedIn?: (organizationId: string) => string[]
}

/** Province, city, organisation and departments, each narrowing what the next one offers. */
export function useOrganizationChoice(
  choice: OrganizationChoice,
  { whole = false, tickedIn = () => [] }: ChoiceOptions = {},
) {
  const organizations = useLoaded(
    async () => itemsOf<Organization>(refuseFailed(await organizationAPI.getList())),
    { immediate: false },
  )
  const departments = useLoaded(
    async () => {
      // Read when the load starts, so the id must be set before restart. An empty id gives an
      // empty list without asking the server.
      const id = choice.organizationId
      if (!id) return []
      return itemsOf<OrganizationDepartment>(refuseFailed(await organizationAPI.getDepartments(id)))
    },
    { immediate: Boolean(choice.organizationId) },
  )

  const selectableOrganizations = computed(() =>
    (organizations.value ?? []).filter((one) => !one.is_default && one.province_name),
  )
  const inProvince = computed(() =>
    selectableOrganizations.value.filter((one) => one.province_name === choice.province),
  )
  const provinceOptions = computed(() =>
    distinct(selectableOrganizations.value.map((one) => one.province_name)),
  )
  const cityOptions = computed(() => distinct(inProvince.value.map((one) => one.city_name)))
  const organizationOptions = computed(() => {
    // Filtering within the province keeps cities of the same name in different provinces apart.
    if (choice.city) return inProvince.value.filter((one) => one.city_name === choice.city)
    // The whole list includes the default organisation, which the narrowed one leaves out.
    return (whole && organizations.value) || []
  })

  watch(
    () => departments.value,
    (offered) => {
      const ticked = tickedIn(choice.organizationId).filter((name) =>
        offered?.some((one) => one.name === name),
      )
      // Nothing is written when no tick applies, so departments that a draft brought along survive
      // the first load.
      if (ticked.length) choice.departments = ticked
    },
  )

  function chooseOrganization(organizationId: string) {
    Object.assign(choice, { organizationId, departments: [] })
    return departments.restart()
  }
  function chooseCity(city: string) {
    choice.city = city
    void chooseOrganization('')
  }
  // The calls run downwards: province, then city '', then organisation '', which empties the
  // departments and restarts their load once.
  function chooseProvince(province: string) {
    choice.province = province
    chooseCity('')
  }

  function toggleDepartment(name: string) {
    const ticked = choice.departments
    // A new array is set each time. Unticking 'a' in ['a', 'b'] and ticking it again gives ['b',
    // 'a'].
    choice.departments = ticked.includes(name) ? ticked.filter((one) => one !== name) : [...ticked, name]
  }

  return reactive({
    choice,
    organizations,
    departments,
    provinceOptions,
    cityOptions,
    organizationOptions,
    chooseProvince,
    chooseCity,
    chooseOrganization,
    toggleDepartment,
  })
}

export type OrganizationChoosing = ReturnType<typeof useOrganizationChoice>
