/*
 * Runs the login form on top of the shared form page. An attempt cleans the fields, validates them
 * and hands the request to page.submit, which deals with refusals and the captcha. An accepted
 * reply starts the session before the home page opens. Errors disappear as soon as the value they
 * concern changes.
 */
import { reactive } from 'vue'
import type { SmsConfig } from '@/api/sms'
import { userAPI } from '@/api/user'
import { shellPlatform } from '@/native/shell'
import { store } from '@/store'
import { beginSession } from '@/store/session'
import { go } from '@/ui/smartBack'
import { useCaptcha } from '../useCaptcha'
import type { Draft } from './draft'
import {
  captchaError,
  cleanFields,
  forgetWhenChanged,
  isPhone,
  showErrors,
  WRONG,
  type Errors,
} from './rules'
import { requestLogin } from './signIn'
import type { FormPage } from './useFormPage'
import { useFormSms } from './useFormSms'

type Field = 'username' | 'phone' | 'password' | 'smsCode' | 'captcha' | 'agreed'

/** Signing in by user name or phone, with a password or a texted code. */
export function useLogin(draft: Draft, page: FormPage, smsConfig: SmsConfig) {
  const form = draft.login
  const errors = reactive<Errors<Field>>({})
  const captcha = useCaptcha()

  forgetWhenChanged(errors, {
    username: () => form.username,
    phone: () => form.phone,
    password: () => form.password,
    smsCode: () => form.smsCode,
    captcha: () => captcha.code,
    agreed: () => draft.agreed,
  })

  const sms = useFormSms(page, form, errors, 'login')

  // The credential counts only for phone logins: when it is still 'sms' after a switch to the user
  // name, the password is required.
  const bySms = () => form.method === 'phone' && form.credential === 'sms'

  function validateLoginForm() {
    page.hush()
    const byPhone = form.method === 'phone'
    // All six fields are written on each attempt, so errors of the method not in use vanish. By
    // phone with a texted code, for instance, username and password get false.
    return showErrors<Field>(errors, {
      username: !byPhone && !form.username && '请输入用户名',
      phone: byPhone && !isPhone(form.phone) && WRONG.phone,
      password: !bySms() && !form.password && '请输入密码',
      smsCode: bySms() && !form.smsCode && '请输入验证码',
      captcha: captchaError(captcha),
      agreed: !draft.agreed && WRONG.agreement,
    })
  }

  function send() {
    // Read at the moment of sending, because a refused attempt is followed by a fresh captcha.
    const proof = [captcha.id, captcha.code, shellPlatform()] as const
    if (bySms()) return userAPI.loginWithSms(form.phone, form.smsCode, ...proof)
    const who = form.method === 'phone' ? { phone: form.phone } : { name: form.username }
    return userAPI.login(who, form.password, ...proof)
  }

  const openHome = () => go({ name: 'HomeDashboard' })

  async function submitLogin() {
    // page.submit has the same guard, but this one also keeps a second tap from cleaning fields
    // and rewriting errors during a running request.
    if (page.busy.value) return
    // signed in, but the next page didn't load
    if (store.isRealUser) return openHome()
    // Cleaning comes before validation: a changed field clears its error at once and would wipe
    // one just written.
    cleanFields(form, ['username', 'phone', 'password', 'smsCode'])
    cleanFields(captcha, ['code'])
    if (!validateLoginForm()) return
    await page.submit({
      action: '登录',
      refused: '登录失败，请重试',
      captcha,
      send: () => requestLogin(send),
      // other reasons may join these two
      kindOf: ({ status }) => (status === 'pending' || status === 'rejected' ? status : 'error'),
      // page.submit awaits the returned value, so the form stays busy until the way home has
      // settled.
      accepted(reply) {
        beginSession(reply)
        return openHome()
      },
    })
  }

  return { form, errors, captcha, sms, smsConfig, submitLogin }
}
