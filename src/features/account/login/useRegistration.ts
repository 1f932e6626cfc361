/*
 * Runs the registration form, from the first keystroke to the return to the login view. The fields
 * live in the caller's draft and are changed in place, so the draft holds whatever was typed. A
 * submit goes in a fixed order: clean the fields, check them all, make sure the organisation list
 * is there, find the organisation to join, then send. Once the server accepts, the form is
 * emptied, a short success is shown and the caller is told through onRegistered.
 */
import { reactive, ref, watch } from 'vue'
import type { SmsConfig } from '@/api/sms'
import { userAPI } from '@/api/user'
import { validatePassword } from '@/lib/password'
import { DEFAULT_PROVINCE } from '@/lib/settings'
import { useCaptcha } from '../useCaptcha'
import { useOrganizationChoice } from '../useOrganizationChoice'
import { emptyRegistration, type Draft } from './draft'
import {
  captchaError,
  cleanFields,
  forgetWhenChanged,
  isPhone,
  isUsername,
  showErrors,
  USERNAME_RULE,
  WRONG,
  type Errors,
} from './rules'
import type { FormPage } from './useFormPage'
import { useFormSms } from './useFormSms'

/** The organisation that everybody joins who names no other. */
export const DEFAULT_ORGANIZATION_NAME = '云岐舟'

/**
 * Province, city and organisation share the one key "organization", since only the first of them
 * that is missing gets a message.
 */
type Field =
  'username' | 'phone' | 'organization' | 'smsCode' | 'password' | 'confirmation' | 'captcha' | 'agreed'

export function useRegistration(
  draft: Draft,
  page: FormPage,
  smsConfig: SmsConfig,
  onRegistered: () => void,
) {
  const form = draft.register
  const errors = reactive<Errors<Field>>({})
  const captcha = useCaptcha()
  const organization = useOrganizationChoice(draft.organization)
  /** The short word of success before the login view returns. */
  const confirmed = ref(false)

  forgetWhenChanged(errors, {
    username: () => form.username,
    phone: () => form.phone,
    // The spread reads every field of the choice and gives a new object each time, so a change to
    // any one of them shows.
    organization: () => ({ ...organization.choice }),
    smsCode: () => form.smsCode,
    password: () => form.password,
    // A mismatch can be mended in either password field, so both count as a change here.
    confirmation: () => [form.password, form.confirmation],
    captcha: () => captcha.code,
    agreed: () => draft.agreed,
  })

  const sms = useFormSms(page, form, errors, 'register')

  function chooseDefaultProvince() {
    // Before the list has come this is undefined, and nothing is chosen. A province that the draft
    // already holds is kept.
    const known = organization.organizations.value?.some((one) => one.province_name === DEFAULT_PROVINCE)
    if (known && !organization.choice.province) organization.chooseProvince(DEFAULT_PROVINCE)
  }

  watch(() => organization.organizations.value, chooseDefaultProvince)

  // Tapping the current kind again must return early, or the city and organisation already chosen
  // would be lost. Clearing the province also clears city, organisation and departments.
  function switchUserKind(kind: typeof form.kind) {
    if (form.kind === kind) return
    form.kind = kind
    errors.organization = ''
    if (kind === 'normal') organization.chooseProvince('')
    else chooseDefaultProvince()
  }

  function organizationError() {
    const { province, city, organizationId } = organization.choice
    if (form.kind === 'normal') return false
    if (!province) return '请选择所属省份'
    if (!city) return '请选择所属地级市'
    return !organizationId && '请选择所属机构'
  }

  function usernameError() {
    if (!form.username) return '请输入用户名'
    return !isUsername(form.username) && `用户名${USERNAME_RULE}`
  }

  // Every rule is worked out before any is shown, so the user sees all the errors at once and not
  // one per attempt.
  function validateRegisterForm() {
    page.hush()
    const { valid, message } = validatePassword(form.password)
    return showErrors<Field>(errors, {
      username: usernameError(),
      phone: !isPhone(form.phone) && WRONG.phone,
      organization: organizationError(),
      smsCode: smsConfig.register_required && !form.smsCode && '请输入验证码',
      password: !valid && message,
      confirmation: form.password !== form.confirmation && WRONG.confirmation,
      captcha: captchaError(captcha),
      agreed: !draft.agreed && WRONG.agreement,
    })
  }

  async function submitRegister() {
    // While the success is shown the form is already empty, so a further tap must not submit it.
    if (page.busy.value || confirmed.value) return
    // Cleaning comes before the checks, so that the values checked are the very ones sent.
    cleanFields(form, ['username', 'phone', 'password', 'confirmation', 'smsCode'])
    cleanFields(captcha, ['code'])
    if (!validateRegisterForm()) return
    const alive = page.run.begin()
    const { organizations } = organization
    // A normal user needs the list too, because the default organisation's id is looked up in it
    // by name.
    if (!organizations.value) await page.hold('注册', organizations.fetch)
    // The fetch may outlast this run of the page; nothing may be said or sent after that.
    if (!alive()) return
    if (!organizations.value) return page.say('error', '机构列表加载失败，请检查网络后重试')
    const { organizationId, departments } = organization.choice
    // With kind "org" this is the chosen id, which validation has already required. Otherwise a
    // list holding { id: 'x', name: '云岐舟' } gives 'x', and a list without that name stops the
    // submit below.
    const joins =
      form.kind === 'org'
        ? organizationId
        : organizations.value.find(({ name }) => name === DEFAULT_ORGANIZATION_NAME)?.id
    if (!joins) {
      return page.say('error', `系统未找到默认机构「${DEFAULT_ORGANIZATION_NAME}」，请稍后重试或联系管理员`)
    }
    await page.submit({
      action: '注册',
      refused: '注册失败，请重试',
      captcha,
      send: () =>
        userAPI.register(
          form.username,
          form.phone,
          form.password,
          joins,
          smsConfig.register_required ? form.smsCode : null,
          captcha.id,
          captcha.code,
          form.kind === 'org' ? departments : null,
          form.displayName,
        ),
      // Nothing is handed back to wait for, so the submit doesn't stay open during the 1.5 seconds
      // of success.
      accepted: () => void welcome(),
    })
  }

  async function welcome() {
    // The phone must be carried over to the login form before the next line empties this one.
    draft.login.phone = form.phone
    // Assigning into the same object keeps the draft and the view bound to it; the kind of user
    // survives the reset.
    Object.assign(form, emptyRegistration(), { kind: form.kind })
    organization.choice.departments = []
    void captcha.refresh()
    confirmed.value = true
    await page.run.wait(1500)
    confirmed.value = false
    onRegistered()
  }

  return {
    form,
    errors,
    captcha,
    sms,
    smsConfig,
    organization,
    confirmed,
    switchUserKind,
    submitRegister,
  }
}
