import type { MiddlewareHandler } from 'hono'

export function secureTransport(): MiddlewareHandler {
  return (_, next) => next()
}
