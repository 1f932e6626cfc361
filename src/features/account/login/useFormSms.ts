import { smsAPI, type SmsPurpose } from '@/api/sms'
import { useSmsSender } from '../useSmsSender'
import { isPhone, WRONG, type Errors } from './rules'
import type { FormPage } from './useFormPage'

/** Texts a code to the phone of one form and reports on the page. */
export const useFormSms = (
  page: FormPage,
  form: { phone: string },
  errors: Errors<'phone'>,
  purpose: SmsPurpose,
) =>
  useSmsSender({
    purpose,
    phone() {
      errors.phone = isPhone(form.phone) ? '' : WRONG.phone
      return errors.phone ? null : form.phone
    },
    send: (phone) => smsAPI.sendCode(phone, purpose),
    onSent: () => page.say('success', '验证码已发送，请查收短信', { quiet: true }),
    onRefused: (reason) => page.say('error', reason),
  })
