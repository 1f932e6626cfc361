import { computed, reactive, ref } from 'vue'
import { organizationAPI, type Organization } from '@/api/organization'
import { refusalOf } from '@/lib/reply'
import { inTime } from './inTime'

export interface OrganizationChoice {
  province: string
  city: string
  organizationId: string
  /** Names, in the order in which they were ticked. */
  departments: string[]
}

const distinct = (names: Array<string | null | undefined>) => [
  ...new Set(names.filter((name): name is string => Boolean(name))),
]

const warn = (text: string, error: unknown) => {
  const { status, message } = refusalOf(error)
  console.warn(text, status ?? '', message ?? '')
}

/** Province, city, organisation and departments, each narrowing what the next one offers. */
export function useOrganizationChoice(choice: OrganizationChoice) {
  const organizations = ref<Organization[]>([])
  const departments = ref<Array<{ name: string; icon: string }>>([])
  const loadingDepartments = ref(false)
  /** What couldn't be loaded, which isn't the same as having none. */
  const missing = reactive({ organizations: false, departments: false })

  const selectableOrganizations = computed(() =>
    organizations.value.filter((one) => !one.is_default && one.province_name),
  )
  const inProvince = computed(() =>
    selectableOrganizations.value.filter((one) => one.province_name === choice.province),
  )
  const provinceOptions = computed(() =>
    distinct(selectableOrganizations.value.map((one) => one.province_name)),
  )
  const cityOptions = computed(() => distinct(inProvince.value.map((one) => one.city_name)))
  const organizationOptions = computed(() =>
    choice.city ? inProvince.value.filter((one) => one.city_name === choice.city) : [],
  )

  /** True when the list has come. */
  async function loadOrganizations() {
    try {
      const { success, data } = await inTime(organizationAPI.getList(), 15)
      if (success) organizations.value = data ?? []
      missing.organizations = !success
    } catch (error) {
      warn('加载机构列表失败:', error)
      missing.organizations = true
    }
    return !missing.organizations
  }

  async function loadDepartments() {
    const id = choice.organizationId
    departments.value = []
    loadingDepartments.value = Boolean(id)
    missing.departments = false
    if (!id) return
    let offered: typeof departments.value = []
    let failed = false
    try {
      const { success, data } = await inTime(organizationAPI.getDepartments(id), 15)
      if (success) offered = (data ?? []).map(({ name, icon }) => ({ name, icon: icon ?? '' }))
    } catch (error) {
      warn('加载科室列表失败:', error)
      failed = true
    }
    // another organisation may have been chosen since
    if (id !== choice.organizationId) return
    departments.value = offered
    missing.departments = failed
    loadingDepartments.value = false
  }

  function chooseOrganization(organizationId: string) {
    Object.assign(choice, { organizationId, departments: [] })
    return loadDepartments()
  }
  function chooseCity(city: string) {
    choice.city = city
    void chooseOrganization('')
  }
  function chooseProvince(province: string) {
    choice.province = province
    chooseCity('')
  }

  function toggleDepartment(name: string) {
    const ticked = choice.departments
    choice.departments = ticked.includes(name) ? ticked.filter((one) => one !== name) : [...ticked, name]
  }

  return reactive({
    choice,
    organizations,
    departments,
    loadingDepartments,
    missing,
    provinceOptions,
    cityOptions,
    organizationOptions,
    loadOrganizations,
    loadDepartments,
    chooseProvince,
    chooseCity,
    chooseOrganization,
    toggleDepartment,
  })
}

export type OrganizationChoosing = ReturnType<typeof useOrganizationChoice>
