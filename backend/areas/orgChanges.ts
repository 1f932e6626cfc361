/*
 * Takes requests to move to another organisation and lists the caller's own. A request is stored
 * through `orgChange` and blocks further ones for as long as it is pending.
 */
import type { Hono } from 'hono'
import type { OrgChanges } from '@/api/orgChange'
import { nextId, now, reply, signedIn, table } from '../core'
import { firstOrgChanges, orgChange, type OrgChange } from '../seed/orgChanges'
import { decline, form, text } from './account'
import { chosenDepartments, organizationById } from './organizations'

/** The oldest first. */
const changes = table<OrgChange>('orgChanges', firstOrgChanges)

/**
 * The table keeps the oldest first, so the reversal puts the newest on top; `pending` is the
 * newest one still open, or null.
 */
const changesOf = (userId: string) => {
  const items = changes
    .all()
    .filter((one) => one.user_id === userId)
    .toReversed()
  return { items, pending: items.find(({ status }) => status === 'pending') ?? null }
}

export default function area(api: Hono) {
  api.get('/user/org-change/my', (c) => reply<OrgChanges>(c, { success: true, ...changesOf(signedIn(c).id) }))

  api.post(
    '/user/org-change/apply',
    form((body, c) => {
      const { id } = signedIn(c)
      if (changesOf(id).pending) decline('您已有一份变更申请正在审核，请耐心等待')
      // `decline` has to throw, since the lines below use the organisation without another check.
      const organization = organizationById(body.to_organization_id) ?? decline('所选机构不存在，请重新选择')
      // Departments that the organisation doesn't have are dropped without an error, and the
      // reason is cut to 200 characters.
      changes.add(
        orgChange({
          id: nextId('oc'),
          user_id: id,
          created_at: now(),
          to_organization_id: organization.id,
          to_organization_name: organization.name,
          to_departments: chosenDepartments(organization, body.to_departments),
          reason: text(body.reason).slice(0, 200),
        }),
      )
      return { message: '申请已提交' }
    }),
  )
}
