/*
 * Runs the form for a new password and moves between it and the login view, both kept in the same
 * draft. Submitting follows the path of the login form: clean, validate, then page.submit. Success
 * carries the phone over to the login form, so the user has only the new password and the captcha
 * left to enter.
 */
import { reactive } from 'vue'
import { userAPI } from '@/api/user'
import { validatePassword } from '@/lib/password'
import { useCaptcha, type Captcha } from '../useCaptcha'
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
import type { FormPage } from './useFormPage'
import { useFormSms } from './useFormSms'

type Field = 'phone' | 'smsCode' | 'password' | 'confirmation' | 'captcha'

/** A new password for whoever holds the account's phone. */
export function usePasswordReset(draft: Draft, page: FormPage, loginCaptcha: Captcha) {
  const form = draft.reset
  const errors = reactive<Errors<Field>>({})
  const captcha = useCaptcha()

  forgetWhenChanged(errors, {
    phone: () => form.phone,
    smsCode: () => form.smsCode,
    password: () => form.password,
    // A mismatch concerns both fields, so a change to either clears it. The getter builds a new
    // array on each run, which the watcher takes as a change.
    confirmation: () => [form.password, form.confirmation],
    captcha: () => captcha.code,
  })

  const sms = useFormSms(page, form, errors, 'reset_password')

  function openResetView() {
    draft.view = 'forgot'
    page.hush()
    // A phone typed for the login is taken along; otherwise the one entered here earlier stays.
    if (draft.login.method === 'phone' && draft.login.phone) form.phone = draft.login.phone
    // Empty texts clear the errors of an earlier visit.
    showErrors<Field>(errors, { phone: '', smsCode: '', password: '', confirmation: '', captcha: '' })
    // Only a captcha already on show is renewed. Without an image, captchaError asks the user to
    // fetch one.
    if (captcha.image) void captcha.refresh()
  }

  function backToLogin() {
    draft.view = 'login'
    page.hush()
  }

  function validateResetForm() {
    page.hush()
    const { valid, message } = validatePassword(form.password)
    return showErrors<Field>(errors, {
      phone: !isPhone(form.phone) && WRONG.phone,
      smsCode: !form.smsCode && '请输入短信验证码',
      password: !valid && message,
      confirmation: form.password !== form.confirmation && WRONG.confirmation,
      captcha: captchaError(captcha),
    })
  }

  async function submitPasswordReset() {
    if (page.busy.value) return
    cleanFields(form, ['phone', 'smsCode', 'password', 'confirmation'])
    cleanFields(captcha, ['code'])
    if (!validateResetForm()) return
    await page.submit({
      action: '重置',
      refused: '重置失败，请重试',
      captcha,
      send: () => userAPI.resetPassword(form.phone, form.smsCode, form.password, captcha.id, captcha.code),
      async accepted() {
        // The phone is read before the form is emptied below, and a password typed earlier in the
        // login form is dropped.
        const { phone } = form
        Object.assign(draft.login, { method: 'phone', credential: 'password', phone, password: '' })
        // The login view has its own captcha. The switch waits until that is renewed or the
        // longest wait is over, so the success message doesn't appear above an outdated image for
        // longer than needed.
        await page.refreshed(loginCaptcha)
        Object.assign(form, { phone: '', smsCode: '', password: '', confirmation: '' })
        draft.view = 'login'
        page.say('success', '密码重置成功，请使用新密码登录')
      },
    })
  }

  return { form, errors, captcha, sms, openResetView, backToLogin, submitPasswordReset }
}
