/*
 * Pins down the small decisions of the consultation model, mostly as tables that pair an input
 * with the exact text or flags it must give. The cases run from ages, durations and labels to
 * disease modes, case styles, the continuing of a consultation and the offer at a used-up quota.
 * Several of them write to the one shared store or stub a global, so both are put back after each
 * test.
 */
import { afterEach, describe, expect, it, test, vi } from 'vitest'
import { store } from '@/store'
import { continueConsultation } from './continueConsultation'
import { departmentModesOf, offeredModes } from './departmentModes'
import { aiEvaluationOf, expertFieldsOf } from './evaluation'
import { formatAge, formatPatientAge } from './patientAge'
import { handleQuotaExceeded } from './quota'
import {
  consultationStatusLabel,
  formatDetailDuration,
  formatHistoryDuration,
  formatRecordDuration,
  recordStatusLabel,
} from './record'
import { scenarioCounterpartIsPatient, scenarioCounterpartName, scenarioIcon } from './scenarios'
import { useCaseStyle } from './useCaseStyle'

afterEach(() => {
  // The quota cases replace `confirm` and the continuing test fills the store; either would leak
  // into the next test.
  vi.unstubAllGlobals()
  store.$reset()
})

// Months are capped at 11 and left out at zero, fractions are cut (7.9 gives 7) and -3 counts as
// 0. Numeric strings are read as numbers, and when neither part yields anything the text means no
// age limit.
test.each([
  [45, undefined, '45岁'],
  [0, 5, '0岁5个月'],
  [2, 14, '2岁11个月'],
  [7.9, 0, '7岁'],
  [-3, 2, '0岁2个月'],
  [' 35 ', '3', '35岁3个月'],
  [0, 0, '年龄不限'],
  ['六岁', null, '年龄不限'],
])('the age of %s years and %s months', (years, months, text) => {
  expect(formatAge(years, months)).toBe(text)
})

test('somebody without a patient card gets the fallback', () => {
  expect(formatPatientAge(null, '年龄未知')).toBe('年龄未知')
})

// seconds, hub, detail, history
test.each([
  [undefined, '0分钟', '-', '-'],
  [45, '0分钟', '45秒', '45秒'],
  [60, '1分钟', '1分0秒', '1分钟'],
  [125, '2分钟', '2分5秒', '2分钟'],
  [3600, '1小时0分钟', '1小时0分', '1小时'],
  [3725, '1小时2分钟', '1小时2分', '1小时'],
])('%s seconds on the hub, the detail page and in the history', (seconds, hub, detail, history) => {
  // One duration is worded in three ways. 125 seconds lose their remainder on the hub and in the
  // history, while the detail page keeps the 5 seconds; from an hour on it drops seconds too, so
  // 3725 reads 1小时2分.
  expect([
    formatRecordDuration(seconds),
    formatDetailDuration(seconds),
    formatHistoryDuration(seconds),
  ]).toEqual([hub, detail, history])
})

// The two label functions differ: 'completed' has a text on the record pages but comes out raw on
// the hub, as a status unknown to both, such as 'archived', does everywhere.
test.each([
  ['in_progress', '进行中', '进行中'],
  ['ended', '已结束', '已完成'],
  ['completed', '已结束', 'completed'],
  ['auto_ended', '已自动结束', '自动结束'],
  ['archived', 'archived', 'archived'],
])('the status %s on the record pages and the hub', (status, record, hub) => {
  expect([consultationStatusLabel(status), recordStatusLabel(status)]).toEqual([record, hub])
})

describe('evaluation', () => {
  it('reads the newer name first and nothing from a refusal', () => {
    // Two distinct objects, so that toBe can tell which one was handed back; a null under the
    // newer name counts as absent.
    const [newer, older] = [{ symptom: '新' }, { symptom: '旧' }]
    expect(aiEvaluationOf({ success: true, ai_evaluation: newer, evaluation: older })).toBe(newer)
    expect(aiEvaluationOf({ success: true, ai_evaluation: null, evaluation: older })).toBe(older)
    expect(aiEvaluationOf({ success: false, evaluation: older })).toBeNull()
  })

  it('lays only what the expert gave over the record', () => {
    const reply = (manual_evaluation: object | null) => expertFieldsOf({ success: true, manual_evaluation })
    // A score of 0 is a grade and counts as given, while an empty comment or a null score does not
    // and must not cover what the record holds.
    expect(reply({ score: 0, comment: '' })).toEqual({ manual_score: 0 })
    expect(reply({ score: null, comment: '思路清楚' })).toEqual({ manual_comment: '思路清楚' })
    expect(reply(null)).toEqual({})
  })
})

test('a department closes a mode only by saying so', () => {
  const department = { name: '眼科', description: '' }
  expect(departmentModesOf(department)).toEqual({ blind: true, specified: true })
  expect(departmentModesOf({ ...department, enable_blind_mode: false })).toEqual({
    blind: false,
    specified: true,
  })
  // No department gives null rather than two open modes, and offeredModes takes that null as no
  // restriction.
  expect(departmentModesOf(undefined)).toBeNull()
})

// scenario, what the department allows, offered blind and specified, the subtitle's special part
test.each([
  ['outpatient_visit', null, true, true, '选择训练方式'],
  ['outpatient_visit', { blind: false, specified: false }, true, true, '选择训练方式'],
  ['admission_intake', { blind: true, specified: false }, true, false, '本科室仅开放：盲盒'],
  ['outpatient_visit', { blind: false, specified: true }, false, true, '本科室仅开放：指定'],
  ['ward_round', { blind: true, specified: false }, false, true, '教学查房场景 · 指定'],
  ['telephone', null, false, true, '当前场景场景 · 指定'],
])('the disease modes of %s in a department with %o', (scenario, modes, blind, specified, subtitle) => {
  // The department's limits count only where a blind mode exists: ward_round offers the specified
  // mode although its department allows just the blind one. A department that closes both is
  // treated as closing none, so there is still something to choose.
  expect(offeredModes(scenario, modes)).toEqual({
    blind,
    specified,
    subtitle: expect.stringContaining(subtitle) as string,
  })
})

test('a scenario that is missing or new is played with the patient', () => {
  expect([scenarioCounterpartName(undefined), scenarioCounterpartIsPatient('telephone')]).toEqual([
    '患者',
    true,
  ])
  // A missing type gets the icon of the default visit, but a new one gets the mask, although its
  // counterpart is still the patient.
  expect([scenarioIcon(undefined), scenarioIcon('telephone')]).toEqual(['🩺', '🎭'])
})

test('a difficulty brings its own style and takes hand-made changes back', () => {
  const { style, customized, applyDifficulty } = useCaseStyle()
  expect([style.value.emotion, customized.value]).toEqual(['anxious', 0])
  applyDifficulty('hard')
  // The style is a copy of the preset, so this change stays in the ref. Were the preset itself
  // handed out, the count would remain 0 and the second 'hard' could not bring 'anxious' back.
  style.value.emotion = 'calm'
  expect(customized.value).toBe(1)
  applyDifficulty('hard')
  expect([style.value.emotion, customized.value]).toEqual(['anxious', 0])
})

test('continuing replaces everything of the consultation before', () => {
  // Leftovers of an earlier patient, each of which must be overwritten or cleared by the call
  // below.
  store.$patch({
    diseaseMode: 'specified',
    selectedPatientInfo: { gender: '男' },
    guidedState: { active: true, rounds_total: 4, rounds_done: 1 },
    chatHistory: [{ sender: 'doctor', content: '上一位病人' }],
  })
  const history = [{ sender: 'patient' as const, content: '医生，我肚子疼。' }]
  const record = { id: 'c2', status: 'in_progress', symptom: '急性阑尾炎', department: '外科' }
  continueConsultation({
    ...record,
    disease_mode: 'blind',
    disease_info: { gender: '女' },
    chat_history: history,
  })
  // The record names no scenario, so the default visit is stored, and the guided state becomes
  // null instead of staying at round 1 of 4.
  expect(store).toMatchObject({
    consultationId: 'c2',
    selectedDepartment: '外科',
    selectedSymptom: { name: '急性阑尾炎', department: '外科' },
    diseaseMode: 'blind',
    scenarioType: 'outpatient_visit',
    selectedPatientInfo: { gender: '女' },
    guidedState: null,
    chatHistory: history,
  })
  // The bare record has no mode, patient or history; these fall back to defaults and don't keep
  // the values of the first call.
  continueConsultation(record)
  expect(store).toMatchObject({ diseaseMode: 'specified', selectedPatientInfo: null, chatHistory: [] })
})

describe('the used-up quota', () => {
  // Shaped like a failed request, with the code under response.data.detail; `marks` sets flags on
  // the error itself.
  const refusal = (detail: unknown, marks = {}) => ({ response: { status: 403, data: { detail } }, ...marks })
  const quota = { code: 'QUOTA_EXCEEDED', message: '今天练够了' }

  test.each([
    ['another refusal', refusal({ code: 'VIP_REQUIRED' }), false, 0],
    ['a lost network', new Error('Network Error'), false, 0],
    ['an offer that was made', refusal(quota, { _quotaHandled: true }), true, 0],
    ['an offer still to make', refusal(quota), true, 1],
  ])('%s', async (_, error, exceeded, offers) => {
    // The user declines, yet a used-up quota still gives true: the result tells that the error was
    // one of quota, not that the offer was accepted.
    const confirm = vi.fn(() => false)
    vi.stubGlobal('confirm', confirm)
    expect(await handleQuotaExceeded(error)).toBe(exceeded)
    expect(confirm).toHaveBeenCalledTimes(offers)
    if (offers) expect(confirm).toHaveBeenCalledWith('今天练够了\n\n是否前往开通会员？')
  })
})
