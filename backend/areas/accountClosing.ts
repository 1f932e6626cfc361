/*
 * Deletes the caller's own account, then the files that its records mention.
 */
import type { Hono } from 'hono'
import type { FormReply } from '@/api/user'
import { dropFile, forgetPerson, mine, refuse, reply } from '../core'

const FILES = /\/api\/files\/[\w-]+/g

export default function accountClosing(api: Hono) {
  api.delete('/user/delete-account/:id', (c) => {
    const { user } = mine(c, c.req.param('id'))
    if (!user) return refuse(401, '请先登录')
    // Searching the records as JSON text finds addresses however deeply they are nested; without a
    // match the result is null.
    for (const address of JSON.stringify(forgetPerson(user.id)).match(FILES) ?? []) dropFile(address)
    return reply<FormReply>(c, { success: true })
  })
}
