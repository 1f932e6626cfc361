/*
 * Lists a person's honours, won and still open, and issues numbered certificates for the won ones.
 * Which honours are won is worked out from the credits on every call; the certificate table is
 * written when a number is first asked for. Both routes build the honour's id with idOf, so an id
 * from the list can be sent back to get the certificate.
 */
import type { Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { UserHonors } from '@/api/honor'
import { mine, now, refuse, reply, signedIn, table } from '../core'
import { creditsOf } from '../model/credits'
import { honoursOf } from '../model/standing'

const certificates = table<{ id: string; user_id: string; number: string; created_at: string }>(
  'honorCertificates',
  () => [],
)

const idOf = (userId: string, code: string) => `${userId}.${code}`

/** Honours are worked out from the ledger; what is stored are their certificates. */
export default function area(api: Hono) {
  api.get('/honors/my/:id', (c) => {
    const userId = c.req.param('id')
    mine(c, userId)
    // One list is split in two by obtained_at: with a date the honour is won and gets an id,
    // without one it is open and shows its percentage as progress.
    const all = honoursOf(creditsOf(userId))
    return reply<ApiResult<UserHonors>>(c, {
      success: true,
      data: {
        obtained_honors: all
          .flatMap(({ obtained_at, percentage: _done, ...honour }) =>
            obtained_at ? { id: idOf(userId, honour.honor_code), ...honour, obtained_at } : [],
          )
          .toSorted((one, other) => (one.obtained_at < other.obtained_at ? 1 : -1)),
        available_honors: all
          .filter(({ obtained_at }) => !obtained_at)
          .map(({ obtained_at: _never, percentage, ...honour }) => ({ ...honour, progress: { percentage } })),
      },
    })
  })

  api.post('/honors/certificate/generate/:id', (c) => {
    const { id: userId } = signedIn(c)
    // The search runs through the caller's own honours, so another person's id matches nothing and
    // ends in the 404. Both the bare code and the full id are accepted.
    const won = honoursOf(creditsOf(userId)).find(
      ({ honor_code, obtained_at }) =>
        obtained_at && [honor_code, idOf(userId, honor_code)].includes(c.req.param('id')),
    )
    if (!won) return refuse(404, '荣誉记录不存在')
    const id = idOf(userId, won.honor_code)
    const created_at = now()
    // Asking again returns the stored number, so a certificate keeps it for good. A new one joins
    // the day and the count of rows plus one: with 4 rows stored, 2030-01-02 gives
    // YQZ-H20300102-5. The numbers stay distinct because rows are just added here.
    const { number } =
      certificates.get(id) ??
      certificates.add({
        id,
        user_id: userId,
        number: `YQZ-H${created_at.slice(0, 10).replaceAll('-', '')}-${certificates.all().length + 1}`,
        created_at,
      })
    return reply<ApiResult<{ certificate_number: string }>>(c, {
      success: true,
      data: { certificate_number: number },
    })
  })
}
