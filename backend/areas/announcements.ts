/*
 * Lists announcements, shows one and notes who has read it. `concerns` decides who may see what,
 * for the list as well as for `find`, which the other two paths share. Signing in is needed only
 * to mark one as read. `shown` turns a stored announcement into what a reader is told.
 */
import type { Context, Hono } from 'hono'
import type { ListPage } from '@/api/call'
import type { Announcement as ToldAnnouncement, AnnouncementReply, Done } from '@/api/community'
import { pageExamples, paged, refuse, reply, signedIn, table, whoIsCalling, type Person } from '../core'
import { seedAnnouncements, type Announcement } from '../seed/community/announcements'
import { announcementIds } from '../seed/ids'

const BASE = '/community/announcements'

const announcements = table<Announcement>('announcements', seedAnnouncements)

pageExamples({ AnnouncementDetail: { id: announcementIds[0]! } })

/**
 * The scope 'role' compares the audience with the reader's role, any other scope but 'all' with
 * their organisation. A reader who isn't signed in has neither.
 */
const concerns = ({ scope, audience }: Announcement, reader: Person | null | undefined) =>
  scope === 'all' || audience === (scope === 'role' ? reader?.role : reader?.organization_id)

function find(c: Context) {
  const found = announcements.get(c.req.param('id'))
  // Gives the same 404 for an announcement meant for others as for a missing one, so its existence
  // isn't revealed.
  return found && concerns(found, whoIsCalling(c).user) ? found : refuse(404, '公告不存在或已过期')
}

function shown(announcement: Announcement, reader: string | undefined): ToldAnnouncement {
  // Takes out the ids of the readers, which are told only as a number: 120 early readers and 2 in
  // the list make a `read_count` of 122.
  const { early_readers, readers, audience: _audience, ...fields } = announcement
  return {
    ...fields,
    created_at: fields.published_at,
    read_count: early_readers + readers.length,
    is_read: Boolean(reader && readers.includes(reader)),
  }
}

/** What the house has to say. */
export default function area(api: Hono) {
  api.get(`${BASE}/list`, (c) => {
    const { user } = whoIsCalling(c)
    const { category } = c.req.query()
    const found = announcements
      .all()
      .filter((one) => concerns(one, user) && (!category || one.category === category))
      .toSorted((one, other) => other.published_at.localeCompare(one.published_at))
    // Cuts the page first, so only its own items are converted.
    const { items, ...page } = paged(c, found, 30)
    return reply<ListPage<ToldAnnouncement>>(c, { ...page, items: items.map((one) => shown(one, user?.id)) })
  })
  api.get(`${BASE}/:id`, (c) =>
    reply<AnnouncementReply>(c, { success: true, announcement: shown(find(c), whoIsCalling(c).user?.id) }),
  )
  api.post(`${BASE}/:id/read`, (c) => {
    const { id } = signedIn(c)
    const announcement = find(c)
    // Keeps each reader in the list once; otherwise opening an announcement again would raise its
    // count.
    if (!announcement.readers.includes(id))
      announcements.change(announcement.id, (one) => void one.readers.push(id))
    return reply<Done>(c, { success: true })
  })
}
