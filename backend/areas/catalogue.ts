/*
 * Serves the reference data that training starts from: departments, diseases, scenarios,
 * examinations, pictures and patients. It mostly reads seed and simulator data, and shown cuts a
 * case file down to the fields a list may carry. Some routes answer an unknown disease with 404
 * through caseById, while the two expert routes give an empty result instead. Generating a patient
 * is the one route here that looks at the caller.
 */
import type { Hono } from 'hono'
import type { ExamCatalog, GeneratedPatient, ScenarioList, StandardPatients } from '@/api/consultation'
import type { DepartmentList, DiseaseList } from '@/api/disease'
import { nextId, refuse, reply, whoIsCalling } from '../core'
import { cases } from '../seed/cases'
import { departments } from '../seed/departments'
import type { CaseFile } from '../simulator/case'
import { EXAM_CATALOGUE, isExamType } from '../simulator/catalogue'
import { generatePatient, standardPatients } from '../simulator/people'
import { pictureIn } from '../simulator/pictures'
import { SCENARIOS } from '../simulator/scenarios'
import { ensureQuota } from '../model/consultations'

const emojiOf = (name: string) => departments.find((one) => one.name === name)?.emoji ?? '🏥'
/**
 * Builds a new object with four named fields, so the rest of the case file never leaves through
 * the disease routes.
 */
const shown = ({ id, disease, department }: CaseFile) => ({
  id,
  name: disease,
  department,
  emoji: emojiOf(department),
})

const caseById = (id: unknown) => cases.find((file) => file.id === id) ?? refuse(404, '没有找到这个病种')

/** Departments, diseases, scenarios, examinations and the patients to train with. */
export default function catalogue(api: Hono) {
  api.get('/disease/departments', (c) => reply<DepartmentList>(c, { success: true, departments }))
  api.get('/disease/diseases', (c) => {
    const department = c.req.query('department')
    // Without a department, or with an empty one, the full list comes back.
    const listed = cases.filter((file) => !department || file.department === department)
    return reply<DiseaseList>(c, { success: true, diseases: listed.map(shown) })
  })
  api.get('/disease/diseases/:id', (c) =>
    c.json({ success: true, disease: shown(caseById(c.req.param('id'))) }),
  )

  api.get('/consultation/scenarios', (c) => reply<ScenarioList>(c, { success: true, scenarios: SCENARIOS }))
  api.get('/consultation/exam-catalog', (c) => {
    const type = c.req.query('type')
    // Must come before the lookup: isExamType narrows the query text to a key of EXAM_CATALOGUE,
    // so the reply holds exactly one known type.
    if (!isExamType(type)) return refuse.invalid('type')
    return reply<ExamCatalog>(c, { catalog: { [type]: EXAM_CATALOGUE[type] } })
  })
  api.get('/consultation/pictures/:file', (c) => {
    const drawing = pictureIn(c.req.param('file'))
    if (!drawing) return refuse(404, '没有这张图片')
    // The browser may keep a drawing for 86400 seconds, which is one day.
    return c.body(drawing, 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' })
  })

  api.get('/consultation/patient/expert/list', (c) => {
    const file = cases.find((one) => one.id === c.req.query('disease_id'))
    const patients = file ? standardPatients(file) : []
    return reply<StandardPatients>(c, { success: true, patients })
  })
  api.get('/consultation/patient/expert', (c) => {
    const { disease_id, symptom } = c.req.query()
    // Either field is enough, and the first case in list order wins. If the id and the symptom
    // name different cases, the one that stands earlier in cases is used, not necessarily the one
    // with the id.
    const file = cases.find((one) => one.id === disease_id || one.disease === symptom)
    return c.json({ success: Boolean(file), patient: file ? standardPatients(file)[0] : null })
  })
  api.post('/consultation/patient/ai-random', async (c) => {
    const { user } = whoIsCalling(c)
    const wishes = await c.req.json<Record<string, unknown>>()
    // An unknown disease ends here with 404, before the quota is looked at and before an id is
    // drawn.
    const file = caseById(wishes.disease_id)
    // Callers without an account have no quota to check and go straight on.
    if (user) ensureQuota(user)
    return reply<GeneratedPatient>(c, { success: true, patient: generatePatient(file, nextId('p'), wishes) })
  })
}
