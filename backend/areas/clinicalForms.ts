/*
 * Takes filled-in rating scales and medical orders and turns them into system messages of a talk.
 * Both routes first let talkOf find where the result belongs, then check the input, and finally
 * hand a message to answer, which stores and returns it. For an assessment talkOf gives null, so
 * the message is only returned.
 */
import type { Context, Hono } from 'hono'
import type { ActionReply, MedicationOrder, ScaleCatalog } from '@/api/consultation'
import { chosenOf, scaleScore, type ScaleChoice, type ScaleItem } from '../../src/lib/scales'
import { now, pause, refuse, reply } from '../core'
import { consultations, type FormMessage } from '../model/consultations'
import { scales } from '../seed/scales'
import { assessed, running } from './consultation'

type Body = Record<string, unknown>

/** Whose talk the result goes into; an assessment keeps its own. */
function talkOf(c: Context, body: Body) {
  if (body.mode !== 'assessment') return running(c, body.consultationId).id
  assessed(c, body)
  return null
}

async function answer(c: Context, talk: string | null, message: FormMessage) {
  await pause(300)
  // Looked up after the pause, since the talk may have gone meanwhile. A null from talkOf finds
  // nothing either, so an assessment's result is not pushed anywhere.
  if (consultations.get(talk)) consultations.change(talk!, ({ chat_history }) => chat_history.push(message))
  return reply<ActionReply>(c, { success: true, message })
}

function isChoice({ multi, options = [] }: ScaleItem, choice: unknown): choice is ScaleChoice {
  // An item with several choices needs a list and any other item a bare number; the wrong form
  // fails even if the option exists.
  if (Array.isArray(choice) !== Boolean(multi)) return false
  const chosen = [choice].flat()
  // The integer test has to precede the in test, because 'length' in options is true as well. With
  // three options 0 to 2 pass, and 3 or -1 do not; a repeated option would count twice and is
  // refused.
  return (
    chosen.length > 0 &&
    new Set(chosen).size === chosen.length &&
    chosen.every((one) => Number.isInteger(one) && (one as number) in options)
  )
}

const FIELDS = ['name', 'spec', 'dose', 'route', 'frequency', 'days'] as const
const LONGEST = 200
const MOST = 50

/** What is written, trimmed; anything but a text counts as empty. */
function written(text: unknown) {
  const own = typeof text === 'string' ? text.trim() : ''
  return own.length > LONGEST ? refuse(400, `每项医嘱不能超过 ${LONGEST} 个字符`) : own
}

function medicationOf(row: unknown) {
  // Object turns null into an empty object, so a broken row yields six empty fields instead of an
  // exception and is dropped later for want of a name.
  const fields = Object(row) as Body
  return Object.fromEntries(
    FIELDS.map((field) => [field, written(fields[field])]),
  ) as Required<MedicationOrder>
}

/** Drugs that nobody could give as they are written. */
function remarkOn(medications: Required<MedicationOrder>[]) {
  // Spec and days may stay empty; a missing dose, route or frequency is what gets a drug named in
  // the remark.
  const vague = medications.filter(({ dose, route, frequency }) => !dose || !route || !frequency)
  // Relies on the caller having dropped drugs without a name: a lone nameless one would give an
  // empty text here and be reported as complete.
  const names = vague.map(({ name }) => name).join('、')
  return names
    ? `医嘱已记录。${names} 的剂量、途径或频次没有写全，护士无法执行，请补充。`
    : '医嘱已记录并开始执行。'
}

/** Rating scales and orders within a consultation. */
export default function clinicalForms(api: Hono) {
  // Leaves the bands out, so the page learns a label and its advice only with a result.
  api.get('/consultation/scale-catalog', (c) =>
    reply<ScaleCatalog>(c, { success: true, scales: scales.map(({ bands: _bands, ...scale }) => scale) }),
  )

  api.post('/consultation/scale', async (c) => {
    const body = await c.req.json<Body>()
    const talk = talkOf(c, body)
    const { name, items, bands } =
      scales.find(({ id }) => id === body.scale_id) ?? refuse(404, '没有找到这个量表')
    // Anything but a list counts as no answers, which the check of the items then refuses.
    const given: unknown[] = Array.isArray(body.answers) ? body.answers : []
    const choices = items.map((item, index) =>
      isChoice(item, given[index]) ? given[index] : refuse.invalid('answers'),
    )
    const { total, most } = scaleScore(items, choices)
    // Needs the bands in rising order of from. With bands from 0, 4 and 7, a total of 6 passes the
    // first two and takes the one from 4. Below the lowest there is no band, and the payload
    // carries null.
    const band = bands.findLast(({ from }) => total >= from)
    return answer(c, talk, {
      sender: 'system',
      kind: 'scale',
      content: `${name}：${total} 分${band ? `，${band.label}` : ''}`,
      timestamp: now(),
      payload: {
        type: 'scale',
        name,
        total,
        max_total: most,
        band: band ? { label: band.label, advice: band.advice } : null,
        items: items.map((item, index) => ({
          label: item.label,
          answer_label: chosenOf(choices[index])
            .map((option) => item.options?.[option]?.label)
            .join('、'),
          score: scaleScore([item], [choices[index]]).total,
        })),
      },
    })
  })

  api.post('/consultation/orders', async (c) => {
    const body = await c.req.json<Body>()
    const talk = talkOf(c, body)
    const rows = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
    // Counts the rows as sent, blank ones included: 30 drugs and 21 treatments make 51 and are
    // refused before any is read.
    if (rows(body.medications).length + rows(body.treatments).length > MOST)
      return refuse(400, `一次最多开 ${MOST} 项医嘱`)
    const medications = rows(body.medications)
      .map(medicationOf)
      .filter(({ name }) => name)
    const treatments = rows(body.treatments).map(written).filter(Boolean)
    if (!medications.length && !treatments.length) return refuse(400, '请至少填写一项医嘱')
    return answer(c, talk, {
      sender: 'system',
      kind: 'orders',
      content: `医嘱：${[...medications.map(({ name }) => name), ...treatments].join('、')}`,
      timestamp: now(),
      payload: { type: 'orders', medications, treatments, summary: remarkOn(medications) },
    })
  })
}
