import type { Hono } from 'hono'
import type { AssessmentAttempt, AssessmentSummary } from '@/api/assessment'
import type { ApiResult, ListPage } from '@/api/call'
import { pageExamples, paged, refuse, reply, signedIn, table } from '../core'
import { assessmentIds, assessmentRecordIds } from '../seed/ids'
import { seedAssessmentRecords, seedAssessments } from '../seed/assessments'

const assessments = table('assessments', seedAssessments)
const records = table('assessmentRecords', seedAssessmentRecords)

pageExamples({
  AssessmentTake: { id: assessmentIds[0]! },
  AssessmentResult: { id: assessmentRecordIds[0]! },
})

export default function area(api: Hono) {
  /** The caller's own attempts. */
  api.get('/assessment/my/list', (c) => {
    const person = signedIn(c)
    const own = records
      .all()
      .filter((record) => record.user_id === person.id)
      .map((record) => ({
        ...record,
        assessment_name: assessments.get(record.assessment_id)?.name,
      }))
    return reply<ApiResult<ListPage<AssessmentAttempt>>>(c, { success: true, data: paged(c, own) })
  })

  api.get('/assessment/:id', (c) => {
    const person = signedIn(c)
    const assessment = assessments.get(c.req.param('id'))
    if (!assessment) return refuse(404, '考核不存在')
    if (assessment.organization_id !== person.organization_id) return refuse(403, '该考核没有分配给您')
    const own = records.all().find((one) => one.assessment_id === assessment.id && one.user_id === person.id)
    return reply<AssessmentSummary>(c, { ...assessment, user_record: own ?? null })
  })
}
