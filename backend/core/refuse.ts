/*
 * Ends a call by throwing: the helpers put together a status and a detail and pass them to
 * `refuse`, which throws a `Refusal`. Nothing after such a call runs, and the return type `never`
 * tells the type checker so.
 */
import type { ContentfulStatusCode } from 'hono/utils/http-status'

/** A refused call; the reply's body is `{ detail }`. */
export class Refusal extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    readonly detail: unknown,
  ) {
    // An Error's message must be text, so a structured detail becomes JSON there. Its code, such
    // as FORCE_LOGOUT, can then still be found in `message`.
    super(typeof detail === 'string' ? detail : JSON.stringify(detail))
  }
}

export function refuse(status: ContentfulStatusCode, detail: unknown): never {
  throw new Refusal(status, detail)
}

refuse.forceLogout = (): never =>
  refuse(403, {
    code: 'FORCE_LOGOUT',
    message: '您的账号已在其他设备登录',
    hint: '如非本人操作，请尽快修改密码。',
  })

refuse.quota = (message: string, feature: string): never =>
  refuse(403, { code: 'QUOTA_EXCEEDED', message, feature })

refuse.vip = (name: string, key: string, message = `「${name}」为会员专享功能，开通会员即可使用`): never =>
  refuse(403, { code: 'VIP_REQUIRED', privilege_name: name, privilege_key: key, message })

/** A validation list, one entry for each named field. */
refuse.invalid = (...fields: string[]): never =>
  refuse(
    422,
    fields.map((field) => ({ loc: ['body', field], msg: 'field required', type: 'missing' })),
  )

refuse.tooMany = (message = '操作太频繁了，请稍后再试'): never => refuse(429, message)
