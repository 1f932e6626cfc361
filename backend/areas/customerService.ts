/*
 * Hands out the customer service details and draws the QR code they point to as an SVG on request.
 */
import type { Hono } from 'hono'
import { renderSVG } from 'uqr'
import type { CustomerService } from '@/api/customerService'
import { reply } from '../core'

const ACCOUNT = '云岐舟医学训练'
/**
 * The route is registered without `/api`; the prefix is added just in the address given to the
 * client.
 */
const PICTURE = '/app/customer-service/qr.svg'

export default function area(api: Hono) {
  api.get('/app/customer-service', (c) =>
    reply<{ data: CustomerService }>(c, {
      data: { mp_name: ACCOUNT, mp_qr_url: `/api${PICTURE}`, hours: '工作日 9:00 至 18:00' },
    }),
  )
  api.get(PICTURE, (c) =>
    c.body(
      renderSVG(`https://www.yunqizhou.example/mp?name=${encodeURIComponent(ACCOUNT)}`, { border: 1 }),
      200,
      {
        'Content-Type': 'image/svg+xml',
      },
    ),
  )
}
