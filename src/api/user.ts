/*
 * Sends the account requests: registration, sign-in by password, SMS code, one key or OAuth,
 * linked identities, devices, profile and phone verification. Each sign-in adds `from`, which
 * names the platform and the client channel, and the password and SMS ones also add the cleaned
 * `captcha` fields. The replies go straight to the caller; no session is stored here.
 * `bindOauthAndLogin` needs a `bind_token` the caller already holds.
 */
import { getClientChannel } from '@/native/channel'
import type { AcceptedLogin } from '@/store/session'
import {
  at,
  del,
  get,
  none,
  noSessionPrompt,
  notBlank,
  post,
  put,
  seconds,
  someOf,
  trimmed,
  type ApiResult,
  type CallOptions,
  type Id,
} from './call'

/** The reply to a form: accepted, or refused with a reason. */
export interface FormReply {
  success: boolean
  message?: string
}

/**
 * A refusal and a success share this type, so check `success` before using the login fields.
 */
export interface LoginResult extends FormReply, AcceptedLogin {
  /** Why an account can't sign in yet, or any more. */
  status?: 'pending' | 'rejected'
}

export interface PhoneVerifyStatus {
  has_phone: boolean
  masked_phone?: string
  verified: boolean
  verified_at?: string | null
  method?: string | null
}

/**
 * `error` explains a refusal here, where a form reply uses `message`.
 */
export interface PhoneCodeReply {
  success: boolean
  masked_phone?: string
  error?: string
  /** How long until another code may be asked for. */
  wait_seconds?: number
}

export interface PhoneProofReply {
  success: boolean
  error?: string
  verified_at?: string
}

/** What isn't known is null or missing. */
export type UserProfile = Partial<{
  name: string | null
  display_name: string | null
  phone: string | null
  avatar: string | null
  organization_id: string | null
  organization_name: string | null
  departments: string[] | null
  department: string | null
  secretary_ids: string[] | null
  secretary_names: string[] | null
  secretary_name: string | null
  ad_enabled: boolean | null
  apk_force: boolean | null
  ios_force: boolean | null
}>

export interface FavoriteDepartments {
  success: boolean
  departments?: string[]
}

export interface ProfileUpdate {
  name?: string
  display_name?: string
  phone?: string
}

/**
 * `method` decides which field goes along: a token for 'jverification', a code for 'sms'.
 */
export type PhoneProof = { method: 'jverification'; token: string } | { method: 'sms'; code: string }

/** Where a login comes from, read at the moment of the call. */
const from = (platform: string) => ({ platform, client_channel: getClientChannel() })

/**
 * Empty or blank captcha values become undefined and vanish from the JSON: '' and ' ' both leave
 * the login body without captcha fields. `register` doesn't use this and sends its captcha
 * unchanged.
 */
const captcha = (captcha_id?: string | null, captcha_code?: string | null) => ({
  captcha_id: notBlank(captcha_id),
  captcha_code: notBlank(captcha_code),
})

export const userAPI = {
  getMyCapturePolicy: () => get('/security/my-capture-policy'),

  /** No organisation and no code travel as null; the captcha as it stands, even when empty. */
  register: (
    name: string,
    phone: string,
    password: string,
    organization_id: Id | null = null,
    sms_code: string | null = null,
    captcha_id?: string,
    captcha_code?: string,
    departments: string[] | null = null,
    display_name: string | null = null,
  ) =>
    post<FormReply>('/user/register', {
      name,
      phone,
      password,
      display_name: trimmed(display_name),
      organization_id,
      sms_code,
      captcha_id,
      captcha_code,
      departments: someOf(departments),
    }),

  // `fields` carries either a name or a phone, and its key goes into the body as it stands: {
  // phone: '138' } sends `phone`.
  login: (
    fields: { name: string } | { phone: string },
    password: string,
    captcha_id?: string,
    captcha_code?: string,
    platform = 'web',
  ) =>
    post<LoginResult>('/user/login', {
      ...fields,
      password,
      ...captcha(captcha_id, captcha_code),
      ...from(platform),
    }),
  loginWithSms: (
    phone: string,
    sms_code: string,
    captcha_id?: string,
    captcha_code?: string,
    platform = 'web',
  ) =>
    post<LoginResult>('/user/login-sms', {
      phone,
      sms_code,
      ...captcha(captcha_id, captcha_code),
      ...from(platform),
    }),
  // The platform defaults to 'app' here, while the password and SMS logins default to 'web'.
  loginWithOneKey: (login_token: string, platform = 'app') =>
    post('/user/login-onekey', { login_token, ...from(platform) }),
  getOauthAuthInfo: (provider = 'alipay') => get(at`/user/oauth/${provider}/auth-info`),
  // The order of the spreads matters: `fields` can replace `provider`, but `platform` and
  // `client_channel` come last and win over entries of the same name.
  loginWithOauth: (provider = 'alipay', fields: object = {}, platform = 'app') =>
    post('/user/login-oauth', { provider, ...fields, ...from(platform) }),
  bindOauthAndLogin: (bind_token: string, phone: string, sms_code: string, platform = 'app') =>
    post('/user/bind-oauth', { bind_token, phone, sms_code, ...from(platform) }),

  getMyIdentities: () => get('/user/identities'),
  // The path uses the `provider` argument, while the same key in `fields` would replace it in the
  // body.
  bindIdentity: (provider: string, fields: object = {}) =>
    post(at`/user/identities/${provider}/bind`, { provider, ...fields }),
  unbindIdentity: (id: Id) => del(at`/user/identities/${id}`),

  getLoginDevices: () => get('/user/session/devices'),
  kickLoginDevice: (channel: string, slot: Id) => post('/user/session/devices/kick', { channel, slot }),
  // The short limit ends a hanging sign-out after five seconds, and `noSessionPrompt` sets
  // `_skipAuthErrorHandling` for this request.
  logoutThisDevice: () => post('/user/session/logout', {}, seconds(5), noSessionPrompt),

  // `none` fills the query's place so that `options` lands in the slot for call options.
  getProfile: (userId: Id, options: CallOptions = {}) =>
    get<ApiResult<UserProfile | null>>(at`/user/profile/${userId}`, none, options),
  // Fields left undefined drop out of the body: { name: '林' } sends the name alone.
  updateProfile: (userId: Id, profile: ProfileUpdate) => put<FormReply>(at`/user/profile/${userId}`, profile),
  getAudience: (userId: Id) => get(at`/user/audience/${userId}`),
  setAudience: (userId: Id, audience_type: string) => post(at`/user/audience/${userId}`, { audience_type }),
  getProfession: (userId: Id) => get(at`/user/profession/${userId}`),
  setProfession: (userId: Id, profession_type: string) =>
    post(at`/user/profession/${userId}`, { profession_type }),
  getMedicalSystem: (userId: Id) => get(at`/user/medical-system/${userId}`),
  setMedicalSystem: (userId: Id, medical_system: string) =>
    post(at`/user/medical-system/${userId}`, { medical_system }),
  getIdentity: (userId: Id) => get(at`/user/identity/${userId}`),
  setIdentity: (userId: Id, profession_type: string, audience_type: string) =>
    post(at`/user/identity/${userId}`, { profession_type, audience_type }),

  // Asks for the old password and a user id; `resetPassword` works from the phone and an SMS code
  // instead.
  changePassword: (userId: Id, old_password: string, new_password: string) =>
    post<FormReply>(at`/user/change-password/${userId}`, { old_password, new_password }),
  resetPassword: (
    phone: string,
    sms_code: string,
    new_password: string,
    captcha_id?: string,
    captcha_code?: string,
  ) =>
    post<FormReply>('/user/reset-password', {
      phone,
      sms_code,
      new_password,
      ...captcha(captcha_id, captcha_code),
    }),
  updateAvatar: (userId: Id, avatar: string) => put<FormReply>(at`/user/avatar/${userId}`, { avatar }),
  getDataSummary: (userId: Id) => get(at`/user/data-summary/${userId}`),
  deleteAccount: (userId: Id) => del<FormReply>(at`/user/delete-account/${userId}`),

  getFavoriteDepartments: (userId: Id) => get<FavoriteDepartments>(at`/user/favorite-departments/${userId}`),
  updateFavoriteDepartments: (userId: Id, departments: string[]) =>
    put(at`/user/favorite-departments/${userId}`, { departments }),

  getPhoneVerifyStatus: () => get<PhoneVerifyStatus>('/user/phone-verify/status'),
  // Takes no phone number; the reply may show a masked one. The code received then goes to
  // `verifyPhone` as an 'sms' proof.
  sendPhoneVerifyCode: () => post<PhoneCodeReply>('/user/phone-verify/send-code'),
  verifyPhone: (proof: PhoneProof) => post<PhoneProofReply>('/user/phone-verify', proof),
}
