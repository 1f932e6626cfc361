/*
 * Shows what somebody has earned and exchanges it for continuing-education credits. The ledger
 * from creditsOf is the source for balance, rank and progress; the exchanges table keeps what was
 * bought and feeds the yearly limits. An exchange writes to both: a negative ledger line for the
 * price and a row for the purchase. Its checks and writes have to run without a pause in between,
 * or two calls could spend the same balance.
 */
import type { Context, Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type {
  CreditExchangeOption,
  CreditExchangeRecord,
  CreditProgress,
  CreditRecordPage,
  CreditSummary,
} from '@/api/credit'
import { mine, nextId, now, paged, refuse, reply, signedIn, table } from '../core'
import { creditsOf, enter } from '../model/credits'
import type { CreditModule } from '../model/earning'
import { earnedSince, standingOf, thisMonth, thisWeek, totalOf } from '../model/standing'
import { seedExchanges, type Exchange } from '../seed/credits'
import { exchangeOptions, type ExchangeOption } from '../seed/ranks'

const exchanges = table<Exchange>('creditExchanges', seedExchanges)
/**
 * Rows are added at the end of the table, so reversing puts the latest exchange first.
 */
const exchangesOf = (userId: string) =>
  exchanges
    .all()
    .filter((one) => one.user_id === userId)
    .toReversed()

const isThisYear = (time: string) => new Date(time).getFullYear() === new Date().getFullYear()
/** What somebody may still get of an option this year. */
function roomFor(userId: string, { type, max_exchange }: ExchangeOption) {
  // Without a yearly limit, Infinity lets the caller's comparison pass for any number of units.
  if (max_exchange === null) return Infinity
  // Sums the credits obtained, not the number of exchanges. The year is that of the server's local
  // time, so the room is full again from 1 January.
  const got = exchangesOf(userId).filter((one) => one.exchange_type === type && isThisYear(one.created_at))
  return max_exchange - got.reduce((sum, { target_credits }) => sum + target_credits, 0)
}

/**
 * A rank opens the options of its own level and of those below.
 */
const optionsFor = (userId: string) => {
  const { rank } = standingOf(creditsOf(userId))
  return exchangeOptions.filter(({ level }) => level <= rank.rank_level)
}

const MODULES: CreditModule[] = ['consultation', 'medical_record', 'exam', 'other']

function own(c: Context) {
  const id = c.req.param('id') ?? ''
  mine(c, id)
  return id
}

/** Credits: what was earned, and what it can be exchanged for. */
export default function credits(api: Hono) {
  api.get('/credits/summary/:id', (c) => {
    const records = creditsOf(own(c))
    const sources = MODULES.map((module) => [
      module,
      earnedSince(records.filter((one) => one.module === module)),
    ])
    // Modules that brought nothing are left out of the breakdown, and with no next rank the
    // missing credits become null.
    return reply<ApiResult<CreditSummary>>(c, {
      success: true,
      data: {
        total_credits: totalOf(records),
        weekly_credits: earnedSince(records, thisWeek()),
        monthly_credits: earnedSince(records, thisMonth()),
        credits_to_next_rank: standingOf(records).missing ?? null,
        module_breakdown: Object.fromEntries(sources.filter(([, credits]) => credits)),
      },
    })
  })

  api.get('/credits/progress/:id', (c) => {
    const { rank, next, missing, percentage } = standingOf(creditsOf(own(c)))
    return reply<ApiResult<CreditProgress>>(c, {
      success: true,
      data: {
        current_rank: rank.rank_code,
        current_rank_name: rank.rank_name,
        rank_min: rank.credit_range.min,
        rank_max: rank.credit_range.max,
        progress_percentage: percentage,
        next_rank: next?.rank_code ?? null,
        next_rank_name: next?.rank_name ?? null,
        credits_to_next: missing ?? null,
      },
    })
  })

  api.get('/credits/records/:id', (c) => {
    const module = c.req.query('module')
    const rows = creditsOf(own(c)).filter((one) => !module || one.module === module)
    // Reversed before paging, so the first page holds the latest entries; the filter comes first,
    // so the total fits the chosen module.
    const { items, ...page } = paged(c, rows.toReversed())
    const records = items.map(({ id, module, credit_type, description, amount, created_at }) => ({
      id,
      module,
      credit_type,
      description,
      amount,
      created_at,
    }))
    return reply<ApiResult<CreditRecordPage>>(c, { success: true, data: { records, ...page } })
  })

  // At a price of 50 and a limit of 5 the ratio reads '50 学分 : 1 继教学分，每年最多 5 个'. Without a limit
  // the second half is dropped.
  api.get('/credits/exchange/options/:id', (c) =>
    reply<ApiResult<{ exchange_options: CreditExchangeOption[] }>>(c, {
      success: true,
      data: {
        exchange_options: optionsFor(own(c)).map(({ type, name, system_credits_per_unit, max_exchange }) => ({
          type,
          name,
          ratio: `${system_credits_per_unit} 学分 : 1 继教学分${max_exchange ? `，每年最多 ${max_exchange} 个` : ''}`,
          system_credits_per_unit,
          max_exchange,
          unlimited: max_exchange === null,
        })),
      },
    }),
  )
  api.get('/credits/exchange/records/:id', (c) => {
    const { items, ...page } = paged(c, exchangesOf(own(c)))
    return reply<ApiResult<{ records: CreditExchangeRecord[] }>>(c, {
      success: true,
      data: { records: items, ...page },
    })
  })

  api.post('/credits/exchange', async (c) => {
    const person = signedIn(c)
    const body = await c.req.json<Record<string, unknown>>()
    // The body must name the caller; from here on person.id is used.
    mine(c, String(body.user_id))
    // This is past the last await of the handler, so no other request can come between the balance
    // check and the entry that lowers the balance.
    const amount = Number(body.amount)
    const decline = (message: string) =>
      reply<{ success: boolean; message: string }>(c, { success: false, message })

    const option =
      optionsFor(person.id).find(({ type }) => type === body.exchange_type) ??
      refuse(400, '当前段位还不能兑换这种学分')
    const { type, name, system_credits_per_unit: price } = option
    // Turns away NaN and infinite amounts, and guarantees at least one unit below.
    if (!Number.isFinite(amount) || amount < price) return decline(`至少需要 ${price} 学分`)
    if (amount > totalOf(creditsOf(person.id))) return decline('学分余额不足')
    // only whole credits are paid for
    const units = Math.floor(amount / price)
    const room = roomFor(person.id, option)
    // A room of 0 is falsy and gives the message that the year's limit is used up.
    if (units > room) return decline(room ? `今年还可兑换 ${room} 个${name}` : `今年的${name}已经兑满`)

    // One time for the ledger line and the exchange, which also dates the certificate number.
    const created_at = now()
    const [line] = enter(person.id, [
      {
        module: 'other',
        credit_type: 'exchange',
        amount: -units * price,
        description: `兑换 ${units} 个${name}`,
        created_at,
      },
    ])
    const id = nextId('ce')
    // The ledger amount is negative, so it is turned round: a line of -100 is stored as 100
    // credits spent. The certificate number joins the date without dashes to the id without its
    // first two characters.
    exchanges.add({
      id,
      user_id: person.id,
      exchange_type: type,
      target_credits: units,
      system_credits: -line!.amount,
      created_at,
      status: 'completed',
      certificate_number: `YQZ${created_at.slice(0, 10).replaceAll('-', '')}${id.slice(2)}`,
    })
    return reply<ApiResult<{ target_credits_obtained: number }>>(c, {
      success: true,
      data: { target_credits_obtained: units },
    })
  })
}
