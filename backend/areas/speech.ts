import type { Hono } from 'hono'
import { mine, pause, refuse, reply, whoIsCalling } from '../core'
import { caseOf, consultationById, linesOf, patientOf } from '../model/consultations'
import { inquire } from '../simulator/coverage'
import { isIntake } from '../simulator/scenarios'

/** What somebody dictates into a record. */
const DICTATED = [
  '无明显诱因出现上述症状，呈持续性，逐渐加重。',
  '休息后可稍缓解，夜间明显，影响睡眠。',
  '无畏寒、发热，无恶心、呕吐。',
  '发病以来精神、食欲欠佳，大小便正常，体重无明显变化。',
  '否认高血压、糖尿病、冠心病病史，否认药物过敏史。',
]
/** A clip of a second of silence stays below. */
const SILENCE = 1500
let dictated = 0

/** The next thing that a doctor would ask in this talk. */
function question(id: unknown) {
  const one = consultationById(id) ?? refuse(404, '对话不存在或已删除')
  if (!isIntake(one.scenario_type)) return '我先把病人的情况介绍一下。'
  const { missed, optionalMissed } = inquire(caseOf(one), patientOf(one), linesOf(one))
  return (missed[0] ?? optionalMissed[0])?.ask ?? '您还有什么想问我的吗？'
}

/** Stands in for speech recognition: it hears whether somebody spoke, and knows what they would say here. */
export default function speech(api: Hono) {
  api.post('/speech/recognize', async (c) => {
    const { audio_base64: audio, consultationId } = await c.req.json<Record<string, unknown>>()
    if (typeof audio !== 'string') return refuse.invalid('audio_base64')
    if (consultationId) mine(c, consultationById(consultationId)?.doctor_id)
    else whoIsCalling(c)
    await pause(400)
    const text = consultationId ? question(consultationId) : DICTATED[dictated++ % DICTATED.length]
    return reply<{ success: boolean; text?: string }>(c, {
      success: true,
      text: audio.length < SILENCE ? '' : text,
    })
  })
}
