/*
 * Serves the patients that members describe for themselves, together with a summary of how their
 * scores developed. A stored row holds what the member asked for, while the patient sent to the
 * client is generated from that row by `shown` whenever it is needed. Creating, listing, opening
 * and the growth curve pass through `member`, which refuses anybody without membership; deleting
 * asks just for a signed-in owner. The growth curve does not read these rows but the evaluated
 * consultations of the person.
 */
import type { Context, Hono } from 'hono'
import type {
  CustomPatient,
  CustomPatientList,
  CustomPatientReply,
  GrowthCurveReply,
} from '@/api/consultation'
import type { ApiResult } from '@/api/call'
import { toEvalDimensionList } from '../../src/lib/scores'
import { isMember, midnight, nextId, now, paged, pause, refuse, reply, signedIn } from '../core'
import { consultationsOf } from '../model/consultations'
import {
  customCase,
  customPatientOf,
  customPatients,
  writtenCase,
  type CustomPatientRow,
} from '../model/customPatients'
import { privilege } from '../model/privileges'
import { wishesIn } from '../seed/cases/general'
import { generatePatient } from '../simulator/people'

const PRIVILEGE = 'custom_patient'
const A_DAY = 20
const MOST_DIMENSIONS = 6

const accessOf = privilege(PRIVILEGE, {
  free: 0,
  member: A_DAY,
  // The day's use is the number of rows the person created since midnight. `removed` is not looked
  // at here.
  used: (id) =>
    customPatients.all().filter((one) => one.user_id === id && Date.parse(one.created_at) >= midnight())
      .length,
})

function member(c: Context) {
  const person = signedIn(c)
  return isMember(person) ? person : refuse.vip('自定义病种训练', PRIVILEGE)
}

/**
 * Wishes found in the free text are spread after the chosen style, so they win for `comm_style`
 * and `emotion`; a wish that was not found spreads nothing and leaves the style as it is. Where no
 * written case bears the disease name, the row's own id serves as `disease_id`.
 */
function shown(row: CustomPatientRow): CustomPatient {
  const file = customCase(row.id) ?? refuse(404, '没有找到这位病人')
  const { comm_style, emotion } = wishesIn(row.extra_requirement)
  const wishes = { ...row.style, ...(comm_style && { comm_style }), ...(emotion && { emotion }) }
  return {
    ...generatePatient(file, row.id, wishes),
    patient_type: 'member_custom',
    disease_id: writtenCase(row.disease_name)?.id ?? row.id,
    disease_name: row.disease_name,
    department: row.department,
    guided_config: row.guided_config,
  }
}

/** A line as it was typed, but its signs in full width: names of illnesses end up in the simulator's patterns. */
const plainLine = (value: unknown, longest: number) =>
  typeof value === 'string'
    ? value
        .trim()
        .slice(0, longest)
        .replace(/[\\^$.*+?()[\]{}|]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) + 0xfee0))
    : ''

/**
 * The fields copied from the request body into `style`. Other fields are ignored, as are values
 * that are not strings, and each value is cut to 20 characters.
 */
const STYLE = [
  'difficulty',
  'typicality',
  'stage',
  'comorbidity',
  'comm_style',
  'emotion',
  'teaching_focus',
] as const

/** Patients that members make for themselves, and how their scores have grown. */
export default function area(api: Hono) {
  const base = '/consultation/member'

  api.post(`${base}/custom-patient`, async (c) => {
    const person = member(c)
    // `refuse.quota` ends the request, which is why no `return` is needed before the row is added
    // further down.
    if (!accessOf(person).allowed) refuse.quota(`每天最多生成 ${A_DAY} 位病人，请明天再来`, PRIVILEGE)
    const body = await c.req.json<Record<string, unknown>>()
    const disease_name = plainLine(body.disease_name, 40)
    const department = plainLine(body.department, 20)
    if (!disease_name) return refuse.invalid('disease_name')
    if (!department) return refuse.invalid('department')
    // The comparison is strict: 6 stays 6, but 3, the string "6" or a missing value becomes 4.
    const rounds = [2, 4, 6].find((one) => one === body.guided_rounds) ?? 4
    const row = customPatients.add({
      id: nextId('custom'),
      user_id: person.id,
      disease_name,
      department,
      extra_requirement: plainLine(body.extra_requirement, 200),
      style: Object.fromEntries(
        STYLE.flatMap((key) => (typeof body[key] === 'string' ? [[key, body[key].slice(0, 20)]] : [])),
      ),
      guided_config: body.guided_enabled === true ? { enabled: true, rounds } : { enabled: false, rounds: 0 },
      created_at: now(),
      removed: false,
    })
    await pause(900)
    return reply<CustomPatientReply>(c, { success: true, patient: shown(row) })
  })

  api.get(`${base}/custom-patients`, (c) => {
    const { id } = member(c)
    const own = customPatients.all().filter((one) => customPatientOf(id, one.id))
    // The page is cut before `shown` runs, so patients are generated just for the rows on that
    // page.
    const { items, ...rest } = paged(c, own.toReversed())
    return reply<CustomPatientList>(c, { success: true, items: items.map(shown), ...rest })
  })

  api.get(`${base}/custom-patient/:id`, (c) => {
    const row = customPatientOf(member(c).id, c.req.param('id')) ?? refuse(404, '没有找到这位病人')
    return reply<CustomPatientReply>(c, { success: true, patient: shown(row) })
  })

  // who is no longer a member may still delete what is his
  api.delete(`${base}/custom-patient/:id`, (c) => {
    const row = customPatientOf(signedIn(c).id, c.req.param('id')) ?? refuse(404, '没有找到这位病人')
    // The row is marked and stays in the table.
    customPatients.change(row.id, (one) => (one.removed = true))
    return reply<ApiResult>(c, { success: true, data: null })
  })

  api.get(`${base}/growth-curve`, (c) => {
    // Talks without an evaluation drop out. The order matters below, because the trend takes the
    // end of this list as the recent part.
    const scored = consultationsOf(member(c).id)
      .toReversed()
      .flatMap(({ evaluation, start_time }) => (evaluation ? [{ evaluation, start_time }] : []))
    const scores = scored.map(({ evaluation }) => evaluation.total_score)
    // An empty list would give NaN through division by zero, so callers check the length first.
    const mean = (all: number[]) => Math.round(all.reduce((sum, one) => sum + one, 0) / all.length)
    // Two stretches of equal length are compared, of at most five scores each. Seven scores give
    // 3, so the last three are set against the three before them; a single score gives 0 and
    // thereby no trend.
    const recent = Math.min(5, Math.floor(scores.length / 2))
    const sides = new Map<string, { label: string; scores: number[] }>()
    for (const { evaluation } of scored)
      for (const { key, title, score } of toEvalDimensionList(evaluation, [])) {
        const side = sides.get(key) ?? { label: title, scores: [] }
        sides.set(key, { ...side, scores: [...side.scores, score] })
      }
    // Dimensions scored most often come first, and ties keep the order in which they first
    // appeared, since the sort is stable.
    const usual = [...sides].sort(([, one], [, other]) => other.scores.length - one.scores.length)
    return reply<GrowthCurveReply>(c, {
      success: true,
      growth: {
        total: scores.length,
        avg_score: scores.length ? mean(scores) : null,
        best_score: scores.length ? Math.max(...scores) : null,
        trend_delta: recent ? mean(scores.slice(-recent)) - mean(scores.slice(-2 * recent, -recent)) : null,
        points: scored.map(({ evaluation, start_time }) => ({
          score: evaluation.total_score,
          date: start_time,
        })),
        dimensions: usual
          .slice(0, MOST_DIMENSIONS)
          .map(([key, { label, scores: all }]) => ({ key, label, avg: mean(all) })),
      },
    })
  })
}
