/*
 * Checks what the API modules send: each row pairs a call with the exact request it should
 * produce. The HTTP client is replaced by an axios instance whose adapter records the final config
 * in `network.calls` and answers from `network.answer`, so serialisation runs for real but no
 * request leaves. `sent` turns a recorded config into one line of text for comparison. Before each
 * test the record is emptied, the answer reset and the clock fixed. Further tests cover replies,
 * abort signals, unreadable recordings, upload progress and ids with special characters.
 */
import axios, { type InternalAxiosRequestConfig } from 'axios'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { api } from '.'
import { activityAPI } from './activity'
import { adminIdentityAPI } from './adminIdentity'
import { agentAPI } from './agent'
import { aiAssistantAPI } from './aiAssistant'
import { clinicalRefAPI } from './clinicalRef'
import { couponAPI } from './coupon'
import { curriculumAPI } from './curriculum'
import { demoReplayAPI } from './demoReplay'
import { examPurchaseAPI } from './examPurchase'
import { helpAPI } from './help'
import { helpRequestAPI } from './helpRequest'
import { hospitalAPI } from './hospital'
import { libraryAPI } from './library'
import { libraryCreatorAPI } from './libraryCreator'
import { libraryPurchaseAPI } from './libraryPurchase'
import { medicalQcAPI } from './medicalQc'
import { membershipAPI } from './membership'
import { orgChangeAPI } from './orgChange'
import { pkAPI } from './pk'
import { questionUploadAPI } from './questionUpload'
import { searchAPI } from './search'
import { shareAPI } from './share'

const {
  adminAPI,
  communityAPI,
  competenceAPI,
  consultationAPI,
  evaluationTaskAPI,
  examAPI,
  feedbackAPI,
  marketAPI,
  medicalAPI,
  notificationSettingsAPI,
  organizationAPI,
  patientWorkspaceAPI,
  speechAPI,
  trackAPI,
  userAPI,
  walletAPI,
} = api

/**
 * Mock factories are moved above the imports, so this state must be hoisted too; an ordinary
 * constant would not be initialised when the factory runs. Tests and adapter share this one
 * object.
 */
const network = vi.hoisted(() => ({
  calls: [] as InternalAxiosRequestConfig[],
  answer: (): unknown => ({ success: true }),
}))

// The real serialisation with the client's own defaults; only what follows it is replaced.
vi.mock('@/net/http', async () => {
  const { default: client } = await import('axios')
  const request = client.create({
    baseURL: '/api',
    headers: { 'Content-Type': 'application/json' },
    // Axios calls the adapter last, after merging options and turning the body into a JSON string,
    // so the config recorded here is what a real transport would get.
    adapter: async (config) => {
      // Recorded before the answer is computed, so a request whose answer throws still counts as
      // sent.
      network.calls.push(config)
      return { data: network.answer(), status: 200, statusText: 'OK', headers: {}, config }
    },
  })
  // Callers get the body alone, except for blobs, where the whole reply stays available. An
  // arraybuffer request also resolves to its body, since only 'blob' is tested.
  request.interceptors.response.use((reply) => (reply.config.responseType === 'blob' ? reply : reply.data))
  return { request }
})

const flags = [
  'timeout',
  'responseType',
  '_skipVipGate',
  '_skipAuthErrorHandling',
  '_silentNetworkError',
] as const

/** The call as it would leave: verb, address, body, and the options that differ from the client's own. */
function sent({ method, data, headers, ...config }: InternalAxiosRequestConfig) {
  // The verb is raised to upper case because axios holds it in lower case. `getUri` joins base
  // address, path and encoded parameters, so the rows check the query exactly as it would be sent.
  const parts = [`${method!.toUpperCase()} ${axios.getUri({ ...config, headers })}`]
  // A form is listed part by part, since it has no JSON text. Its content type is shown as well:
  // with the client's default JSON type axios would turn the form into JSON. A blob appears as
  // '[object Blob]', so the rows check that it is there, not its content.
  if (data instanceof FormData)
    parts.push(String(headers['Content-Type']), ...[...data].map(([name, part]) => `${name}=${String(part)}`))
  else if (data !== undefined) parts.push(data)
  // Falsy options are left out, so the default timeout of 0 stays silent and 5000 reads
  // `timeout=5000`.
  const options = flags.filter((flag) => config[flag]).map((flag) => `${flag}=${config[flag]}`)
  return [...parts, ...options].join(' ')
}

const file = new Blob(['x'])
/**
 * The blob has no type, so the recording rows expect the fallback 'audio/webm'. Its five letters
 * give 'aGVsbG8=' in base64.
 */
const sound = new Blob(['hello'])
const calmAndEasy = { emotion: 'calm', difficulty: 'easy' } as const

beforeEach(() => {
  // The rows compare the complete record, so a call left over from an earlier test would fail the
  // next one.
  network.calls.length = 0
  network.answer = () => ({ success: true })
  // Only `Date` is faked, so real timers still run for code that waits. 09:30 at +08:00 is 01:30
  // UTC, which gives the 1777944600000 in the tracking row and puts the start of that day at 16:00
  // UTC on 4 May.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-05-05T09:30:00+08:00') })
})
afterEach(() => vi.useRealTimers())

/**
 * The call is wrapped in a function because it must run inside its test, after the record is
 * cleared and the clock set; called here, it would send while the file loads.
 */
type Row = [call: () => Promise<unknown>, wire: string]

/**
 * Registration keeps null codes and an empty captcha, but drops a display name of two spaces and
 * an empty department list. Login drops both captcha fields, given '' and ' '. The reason ' 调动 '
 * is trimmed to '调动', and the id 'a/b c' becomes 'a%2Fb%20c', one path segment.
 */
const account: Row[] = [
  [
    () => userAPI.register('林', '138', 'pw', null, null, '', '', [], '  '),
    'POST /api/user/register {"name":"林","phone":"138","password":"pw","organization_id":null,"sms_code":null,"captcha_id":"","captcha_code":""}',
  ],
  [
    () => userAPI.login({ phone: '138' }, 'pw', '', ' '),
    'POST /api/user/login {"phone":"138","password":"pw","platform":"web","client_channel":"pc"}',
  ],
  [
    () => userAPI.loginWithOneKey('t'),
    'POST /api/user/login-onekey {"login_token":"t","platform":"app","client_channel":"pc"}',
  ],
  [
    () => userAPI.logoutThisDevice(),
    'POST /api/user/session/logout {} timeout=5000 _skipAuthErrorHandling=true',
  ],
  [() => userAPI.sendPhoneVerifyCode(), 'POST /api/user/phone-verify/send-code'],
  [() => userAPI.updateProfile(7, { name: '林' }), 'PUT /api/user/profile/7 {"name":"林"}'],
  [() => userAPI.deleteAccount(7), 'DELETE /api/user/delete-account/7'],
  [() => orgChangeAPI.apply(7), 'POST /api/user/org-change/apply {"to_organization_id":7}'],
  [
    () => orgChangeAPI.apply(7, ['内科'], ' 调动 '),
    'POST /api/user/org-change/apply {"to_organization_id":7,"to_departments":["内科"],"reason":"调动"}',
  ],
  [() => organizationAPI.getDepartments('a/b c'), 'GET /api/organizations/a%2Fb%20c/departments'],
  [() => adminIdentityAPI.enter(), 'POST /api/user/admin-identity/enter {"client":"mobile"}'],
]

/**
 * A missing diagnosis is sent as null, while an empty last argument is left out. `startStage`
 * fills absent texts with '-' and allows 180 seconds. The option difficulty 'easy' replaces the
 * positional 'hard'. A recording's own type survives with its quotes escaped by JSON, and a null
 * voice is dropped.
 */
const consultations: Row[] = [
  [() => consultationAPI.getScenarios(), 'GET /api/consultation/scenarios'],
  [() => consultationAPI.end(5), 'POST /api/consultation/end {"consultationId":5,"user_diagnosis":null}'],
  [
    () => consultationAPI.end(5, '肺炎', ''),
    'POST /api/consultation/end {"consultationId":5,"user_diagnosis":"肺炎"}',
  ],
  [() => consultationAPI.getEpisode(3), 'GET /api/consultation/episodes/3'],
  [
    () => consultationAPI.getEpisode(3, { withMessages: true, exclude: 9 }),
    'GET /api/consultation/episodes/3?with_messages=true&exclude=9',
  ],
  [
    () => consultationAPI.startStage({ doctorId: 1, continueFrom: 2 }),
    'POST /api/consultation/start {"doctorId":1,"department":"-","symptom":"-","mode":"text","continueFrom":2} timeout=180000',
  ],
  [
    () => consultationAPI.generateAIRandomPatient(1, 's', 'd'),
    'POST /api/consultation/patient/ai-random {"disease_id":1,"symptom":"s","department":"d","difficulty":"normal"}',
  ],
  [
    () => consultationAPI.generateAIRandomPatient(1, 's', 'd', 'hard', calmAndEasy),
    'POST /api/consultation/patient/ai-random {"disease_id":1,"symptom":"s","department":"d","difficulty":"easy","emotion":"calm"}',
  ],
  [() => consultationAPI.getNewStandardPatients(), 'GET /api/consultation/patient/new?days=7&limit=6'],
  // Midnight of the phone's day, eight hours ahead of UTC.
  [
    () => consultationAPI.getTodayOverview(7),
    'GET /api/consultation/today-overview/7?since=2026-05-04T16:00:00.000Z',
  ],
  [
    () => consultationAPI.coach({ consultationId: 5 }),
    'POST /api/consultation/coach {"consultationId":5} _silentNetworkError=true',
  ],
  [
    () => consultationAPI.getMemberDeepReview({ consultation_id: 5 }),
    'POST /api/consultation/member/deep-review {"consultation_id":5} timeout=1200000 _skipVipGate=true',
  ],
  [
    () => consultationAPI.exportRecord(5, 'pdf'),
    'GET /api/consultation/detail/5/export?format=pdf timeout=60000 responseType=blob _skipVipGate=true',
  ],
  [
    () => demoReplayAPI.prepare(5),
    'POST /api/consultation/demo-replay/prepare {"consultation_id":5} _skipVipGate=true',
  ],
  [
    () => speechAPI.recognize(sound),
    'POST /api/speech/recognize {"audio_base64":"aGVsbG8=","mimeType":"audio/webm"} timeout=45000',
  ],
  [
    () => speechAPI.recognize(new Blob(['hello'], { type: 'audio/mp4;codecs="a,b"' }), 5),
    'POST /api/speech/recognize {"audio_base64":"aGVsbG8=","mimeType":"audio/mp4;codecs=\\"a,b\\"","consultationId":5} timeout=45000',
  ],
  [
    () => speechAPI.synthesize('你好', { gender: 'male', voice: null }),
    'POST /api/speech/synthesize {"text":"你好","gender":"male","response_format":"base64"}',
  ],
]

/**
 * Null query values vanish, as with `before`, but an empty search stays as `search=`. The user id
 * '7&admin=1' is encoded to '7%26admin%3D1', so it remains one value and can't add a parameter.
 * `createConversation` sends a missing title as null.
 */
const records: Row[] = [
  [() => aiAssistantAPI.createConversation(), 'POST /api/ai-assistant/conversations {"title":null}'],
  [
    () => aiAssistantAPI.renameConversation(3, '新'),
    'PATCH /api/ai-assistant/conversations/3 {"title":"新"}',
  ],
  [
    () => aiAssistantAPI.listMessages(3, { before: null }),
    'GET /api/ai-assistant/conversations/3/messages?limit=30',
  ],
  [
    () => aiAssistantAPI.uploadImage(file),
    'POST /api/ai-assistant/upload-image multipart/form-data file=[object Blob]',
  ],
  [
    () => feedbackAPI.submit('7&admin=1', { content: '好' }),
    'POST /api/feedback/submit?user_id=7%26admin%3D1 {"content":"好"}',
  ],
  [() => feedbackAPI.getList(7), 'GET /api/feedback/list/7?page=1&pageSize=10'],
  [() => adminAPI.getDiseases(), 'GET /api/admin/diseases'],
  [() => adminAPI.getUsers(), 'GET /api/admin/users?page=1&pageSize=10&search='],
  [() => adminAPI.getAllFeedbacks(), 'GET /api/admin/feedback/all?page=1&pageSize=10'],
  [() => medicalAPI.getDocTypes(), 'GET /api/medical/doc-types'],
  [() => medicalAPI.getDocTypes(null, 'nurse'), 'GET /api/medical/doc-types?profession_type=nurse'],
  [() => medicalQcAPI.startSession(4), 'POST /api/exams/medical-qc/sessions?record_id=4 _skipVipGate=true'],
  [() => evaluationTaskAPI.listDoctorTasks(7), 'GET /api/evaluation-tasks/doctor/7?page=1&page_size=20'],
  [
    () => evaluationTaskAPI.getTaskByTarget('consultation', 5),
    'GET /api/evaluation-tasks/by-target?task_type=consultation&target_id=5 _silentNetworkError=true',
  ],
]

/**
 * The level 'mid' is absent without an exam code and present beside 'doc'. Template ids [1, 2]
 * join to '1,2', and an empty list still sends `template_ids=`. Empty draft ids are filtered, so
 * ['a', '', 'b'] gives 'a,b'. Elapsed times are rounded and kept from going below zero: 12.5
 * becomes 13 and -3.6 becomes 0. A missing time is left out when grading but null when saving
 * progress.
 */
const exams: Row[] = [
  [() => examAPI.getExam(5), 'GET /api/exams/exam/5'],
  [() => examAPI.getExam(5, { withAnswers: true }), 'GET /api/exams/exam/5?with_answers=1'],
  [() => examAPI.getExamCommunityStats(9), 'GET /api/exams/9/community-stats?with_questions=true'],
  [() => examAPI.getExamStats(7), 'GET /api/exams/analytics/stats/7'],
  [() => examAPI.generateShareCode(7, 3), 'POST /api/exams/share-code/7?exam_id=3'],
  [
    () =>
      examAPI.getAvailableExams(7, 1, 20, {
        examLevel: 'mid',
        paperKind: 'mock',
        templateIds: [1, 2],
        curriculumOnly: true,
        withTotal: true,
        filter: '',
      }),
    'GET /api/exams/available?doctor_id=7&page=1&page_size=20&curriculum_only=true&template_ids=1,2&with_total=1',
  ],
  [
    () => examAPI.getAvailableExams(7, 2, 50, { examCode: 'doc', examLevel: 'mid', templateIds: [] }),
    'GET /api/exams/available?doctor_id=7&page=2&page_size=50&template_ids=&exam_code=doc&exam_level=mid',
  ],
  [
    () => examAPI.saveExamGoal({ code: 'doc', level: '' }),
    'PUT /api/exams/goals {"code":"doc","level":null,"date":null,"make_current":true}',
  ],
  [() => examAPI.getTodayPlan(), 'GET /api/exams/question-bank/today-plan'],
  [() => examAPI.getTodayPlan(['a', '', 'b']), 'GET /api/exams/question-bank/today-plan?draft_ids=a,b'],
  [
    () => examAPI.getQuestionBankQuestions({ category_id: 3, tags: '心电图,肺炎' }),
    'GET /api/exams/question-bank/questions?category_id=3&tags=%E5%BF%83%E7%94%B5%E5%9B%BE,%E8%82%BA%E7%82%8E _skipVipGate=true',
  ],
  [
    () => examAPI.getQuestionBankTags(null, { offset: 0, keyword: '' }),
    'GET /api/exams/question-bank/knowledge-points?limit=60',
  ],
  [
    () => examAPI.gradeQuestionBankPractice(7, 1, ['A'], -3.6),
    'POST /api/exams/question-bank/grade {"doctor_id":7,"question_id":1,"answer":["A"],"elapsed_ms":0}',
  ],
  [
    () => examAPI.gradeQuestionBankPractice(7, 1, ['A'], 12.5, 3),
    'POST /api/exams/question-bank/grade {"doctor_id":7,"question_id":1,"answer":["A"],"elapsed_ms":13,"category_id":3}',
  ],
  [
    () => examAPI.gradeQuestionBankPractice(7, 1, 'x'),
    'POST /api/exams/question-bank/grade {"doctor_id":7,"question_id":1,"answer":"x"}',
  ],
  [
    () => examAPI.saveQuestionBankProgress({ doctorId: 7 }),
    'POST /api/exams/question-bank/progress {"doctor_id":7,"category_id":"all","position":0,"question_id":null,"total":null,"elapsed_ms":null}',
  ],
  [
    () => examAPI.practiceWrongQuestion(7, 1, ['B']),
    'POST /api/exams/wrong-questions/7/practice-submit {"question_id":1,"answer":["B"]}',
  ],
  [() => examAPI.deletePersonalExam(4, 7), 'DELETE /api/exams/personal/detail/4?owner_user_id=7'],
  [
    () => questionUploadAPI.upload(file),
    'POST /api/question-uploads multipart/form-data file=[object Blob] timeout=120000',
  ],
  [
    () => questionUploadAPI.upload(file, { title: '卷', folderId: 3 }),
    'POST /api/question-uploads multipart/form-data file=[object Blob] title=卷 folder_id=3 timeout=120000',
  ],
  [
    () => questionUploadAPI.exportSet(3, 'all', false),
    'GET /api/question-uploads/sets/3/export?scope=all&answers=0 timeout=120000 responseType=blob _skipVipGate=true',
  ],
  [
    () => questionUploadAPI.setNote(3, 'a/b#1', '记'),
    'PUT /api/question-uploads/sets/3/items/a%2Fb%231/note {"note":"记"}',
  ],
  [() => questionUploadAPI.listExams(''), 'GET /api/question-uploads/exams'],
]

/**
 * An order for a book or a bundle carries just the id that was given: null and undefined leave
 * `book_id` out when `bundle_id` is 8. Payment steps post no body, whereas a top-up without an
 * amount posts `{}` because its undefined amount drops out of the object. `funnelEvent` keeps an
 * empty feature.
 */
const money: Row[] = [
  [() => couponAPI.mine(), 'GET /api/coupons/mine'],
  [() => couponAPI.mine('available'), 'GET /api/coupons/mine?status=available'],
  [() => couponAPI.newcomerExam(), 'GET /api/coupons/newcomer?kind=exam'],
  [() => examPurchaseAPI.createOrder(5), 'POST /api/exams/purchases {"exam_id":5}'],
  [() => examPurchaseAPI.payAlipay(5), 'POST /api/exams/purchases/5/pay/alipay'],
  [() => marketAPI.queryAlipay(5), 'GET /api/marketplace/orders/5/pay/alipay/status'],
  [() => helpRequestAPI.cancelPayment(5), 'POST /api/help-requests/payments/5/cancel'],
  [() => walletAPI.createAlipayTopupOrder(), 'POST /api/wallet/topup/alipay-create {}'],
  [() => marketAPI.addToCart(5), 'POST /api/marketplace/cart/items {"sku_id":5,"quantity":1}'],
  [() => membershipAPI.access(), 'GET /api/membership/access'],
  [() => membershipAPI.access('emr,qc'), 'GET /api/membership/access?keys=emr,qc'],
  [() => membershipAPI.createOrder(2), 'POST /api/membership/orders {"plan_id":2}'],
  [
    () => membershipAPI.funnelEvent('trigger'),
    'POST /api/membership/funnel-event {"stage":"trigger","feature":""}',
  ],
  [() => libraryPurchaseAPI.createOrder(5), 'POST /api/library/purchases {"book_id":5}'],
  [() => libraryPurchaseAPI.createOrder(null, undefined, 8), 'POST /api/library/purchases {"bundle_id":8}'],
]

/**
 * A match without an invitee omits `invitee_id`, and joining by room code omits the empty match
 * id. The event time comes from the fixed clock.
 */
const progress: Row[] = [
  [() => pkAPI.create(), 'POST /api/pk/matches {"mode":"async","scope":"all","public":true}'],
  [() => pkAPI.join({ roomCode: '88', matchId: '' }), 'POST /api/pk/matches/join {"room_code":"88"}'],
  [() => pkAPI.quickJoin(), 'POST /api/pk/quick/join {"scope":"all","real_only":false}'],
  [() => activityAPI.dailyStats(), 'GET /api/activity/daily/stats'],
  [() => activityAPI.report(), 'GET /api/activity/report?period=year'],
  [() => competenceAPI.getProfileV2(), 'GET /api/competence/profile/v2 _skipVipGate=true'],
  [
    () => notificationSettingsAPI.updateSettings({ exam: { enabled: false } }),
    'PUT /api/notification-settings {"settings":{"exam":{"enabled":false}}} _silentNetworkError=true',
  ],
  [
    () => trackAPI.track({ event: 'app_open' }),
    'POST /api/track {"event":"app_open","ts":1777944600000,"extra":{}} _skipAuthErrorHandling=true',
  ],
]

/**
 * Empty values differ by call: a snapshot keeps `source_id` as '', moving books to '' sends null,
 * `stats` keeps `month=`, and a hospital search drops a limit and offset of 0. The feed's default
 * `caps=study` gives way to the caller's 'x'.
 */
const reading: Row[] = [
  [() => communityAPI.listDiscoverFeed({ page: 2 }), 'GET /api/community/feed?caps=study&page=2'],
  [() => communityAPI.listDiscoverFeed({ caps: 'x' }), 'GET /api/community/feed?caps=x'],
  [() => communityAPI.getAnnouncement(3), 'GET /api/community/announcements/3?caps=study'],
  [
    () => communityAPI.createToolComment('a/b', 3, { content: '好' }),
    'POST /api/community/tools/a%2Fb/3/comments {"content":"好"}',
  ],
  [
    () => {
      const image = new FormData()
      image.append('file', file)
      image.append('folder', '')
      return communityAPI.uploadImage(image)
    },
    'POST /api/community/uploads/image multipart/form-data file=[object Blob] folder= timeout=120000',
  ],
  [() => shareAPI.createSnapshot('news'), 'POST /api/share/snapshots {"kind":"news","source_id":""}'],
  [
    () => libraryAPI.upload(file),
    'POST /api/library/uploads multipart/form-data file=[object Blob] timeout=600000',
  ],
  [
    () => libraryAPI.moveBooks([1], ''),
    'POST /api/library/folders/move-books {"book_ids":[1],"folder_id":null}',
  ],
  [() => libraryAPI.stats(), 'GET /api/library/stats?month='],
  [() => libraryAPI.recite(3, null), 'PUT /api/library/items/3/recite {"status":null}'],
  [() => libraryAPI.file(3), 'GET /api/library/books/3/file timeout=300000 responseType=arraybuffer'],
  [() => libraryCreatorAPI.sync(3), 'POST /api/library/creator/listings/3/sync timeout=300000'],
  [() => helpAPI.getArticle('a/b c'), 'GET /api/help/articles/a%2Fb%20c'],
  [() => clinicalRefAPI.favorites(), 'GET /api/clinical-refs/favorites?kind='],
  [() => searchAPI.search('心衰'), 'GET /api/search?q=%E5%BF%83%E8%A1%B0&limit_per_type=3&caps=study'],
  [() => hospitalAPI.search({ limit: 0, offset: 0 }), 'GET /api/hospitals/search'],
  [() => hospitalAPI.save(), 'PUT /api/hospitals/mine {"hospital_id":"","custom":null}'],
  [() => curriculumAPI.saveScope(), 'PUT /api/curriculum/scope {"scope_code":"","promotion_level":""}'],
  [() => curriculumAPI.saveFocus(), 'PUT /api/curriculum/focus {"course_code":""}'],
]

/**
 * A segment's length is rounded, 812.5 to 813, and is 0 when unknown. Retrying posts `{}`, while
 * the diagnosis hint posts no body. `silent` adds `_skipVipGate`, and `agentAPI.run` carries that
 * flag beside the caller's own timeout of 180000.
 */
const workspace: Row[] = [
  [
    () => patientWorkspaceAPI.createVoiceSession('note'),
    'POST /api/patient-workspace/voice-sessions {"template_key":"note","record":true}',
  ],
  [
    () => patientWorkspaceAPI.uploadSegment(3, 1, sound, 812.5),
    'POST /api/patient-workspace/voice-sessions/3/segments {"seq":1,"audio_base64":"aGVsbG8=","mime_type":"audio/webm","duration_ms":813} timeout=120000',
  ],
  [
    () => patientWorkspaceAPI.uploadSegment(3, 2, sound),
    'POST /api/patient-workspace/voice-sessions/3/segments {"seq":2,"audio_base64":"aGVsbG8=","mime_type":"audio/webm","duration_ms":0} timeout=120000',
  ],
  [
    () => patientWorkspaceAPI.retrySegment(3, 1),
    'POST /api/patient-workspace/voice-sessions/3/segments/1/retry {} timeout=120000',
  ],
  [
    () => patientWorkspaceAPI.generateDiagnosisHint(3),
    'POST /api/patient-workspace/patients/3/diagnosis-hint timeout=120000',
  ],
  [() => patientWorkspaceAPI.featureGate('labs'), 'POST /api/patient-workspace/feature-gate/labs'],
  [
    () => patientWorkspaceAPI.featureGate('labs', { silent: true }),
    'POST /api/patient-workspace/feature-gate/labs _skipVipGate=true',
  ],
  [
    () => agentAPI.run({ agent_code: 'a' }, { timeout: 180_000 }),
    'POST /api/agent/run {"agent_code":"a"} timeout=180000 _skipVipGate=true',
  ],
  [() => agentAPI.listAgents(), 'GET /api/agent/list'],
]

describe('the wire', () => {
  const rows = [account, consultations, records, exams, money, progress, reading, workspace].flat()

  // Rows become objects so that `$wire` can name each test; a failure then shows the expected
  // request in its title.
  it.each(rows.map(([call, wire]) => ({ call, wire })))('$wire', async ({ call, wire }) => {
    await call()
    // Compares the whole list, so a call that sends twice or not at all fails too.
    expect(network.calls.map(sent)).toEqual([wire])
  })

  it('resolves to the body, and to the whole reply for a file', async () => {
    expect(await userAPI.getProfile(7)).toEqual({ success: true })
    expect(await competenceAPI.exportStudyReport()).toMatchObject({ status: 200, data: { success: true } })
  })

  it('hands the abort signal to the request', async () => {
    const { signal } = new AbortController()
    await examAPI.getAvailableExams(7, 1, 20, { signal })
    // `toBe` asks for the very same signal: aborting the controller would not reach a request that
    // held another one.
    expect(network.calls[0]?.signal).toBe(signal)
  })

  it('sends nothing when a recording cannot be read', async () => {
    // Fails every read at once. It is a plain function because `this` must be the reader, and it
    // works only if `onerror` is set before `readAsDataURL` is called.
    vi.spyOn(FileReader.prototype, 'readAsDataURL').mockImplementation(function (this: FileReader) {
      this.onerror?.(new ProgressEvent('error') as ProgressEvent<FileReader>)
    })
    await expect(speechAPI.recognize(sound)).rejects.toThrow('读取音频数据失败')
    await expect(patientWorkspaceAPI.uploadSegment(3, 1, sound)).rejects.toThrow('读取音频数据失败')
    expect(network.calls).toEqual([])
  })

  it('lets no failure of the search log through', async () => {
    // The adapter throws, so the post rejects; `log` turns that into undefined, and the caller
    // can't tell it from a success.
    network.answer = () => {
      throw new Error('down')
    }
    await expect(searchAPI.log({ q: 'x' })).resolves.toBeUndefined()
  })

  // Each upload reports in its own unit. For 101 of 200 bytes the first gives 0.505, the second
  // rounds 50.5 to 51 and the third passes the event on. With no total, the first stays silent,
  // the second reports 0 and the third still passes the event.
  it.each([
    ['fractions', (report: () => void) => questionUploadAPI.upload(file, { onProgress: report }), [[0.505]]],
    ['whole percents', (report: () => void) => libraryAPI.replaceFile(3, file, report), [[51], [0]]],
    [
      'raw events',
      (report: () => void) => helpRequestAPI.upload(file, 'image', report),
      [[{ loaded: 101, total: 200 }], [{ loaded: 101 }]],
    ],
  ])('reports the progress of an upload in %s', async (_, upload, expected) => {
    const report = vi.fn()
    await upload(report)
    // The stub adapter moves no bytes, so the handler is called by hand, first with a known total
    // and then without.
    for (const total of [200, undefined])
      network.calls[0]?.onUploadProgress?.({ loaded: 101, total, bytes: 101, lengthComputable: !!total })
    expect(report.mock.calls).toMatchObject(expected)
  })
})

describe('crafted ids', () => {
  it('stay one segment of the path', async () => {
    // Slashes are encoded, so the dots stay inside one segment and can't climb to another path.
    await consultationAPI.getDetail('../../user/x')
    await marketAPI.getOrder('5?a=1#b')
    // Half of a surrogate pair makes `encodeURIComponent` throw; the call sends U+FFFD in its
    // place, '%EF%BF%BD'.
    await consultationAPI.getDetail('\uD800')
    expect(network.calls.map(sent)).toEqual([
      'GET /api/consultation/detail/..%2F..%2Fuser%2Fx',
      'GET /api/marketplace/orders/5%3Fa%3D1%23b',
      'GET /api/consultation/detail/%EF%BF%BD',
    ])
  })

  // Encoding leaves dots as they are, and URL handling would resolve such a segment, turning the
  // address into another one. These ids are refused instead of encoded.
  it.each(['.', '..'])('refuse "%s" without a request', async (id) => {
    // The calls are made outside any try, so a refusal has to arrive as a rejected promise; an
    // exception thrown at once would fail the test here. `allSettled` waits for each of them
    // instead of stopping at the first rejection.
    const calls = [consultationAPI.delete(id), marketAPI.cancelOrder(id), userAPI.updateAvatar(id, 'x')]
    const settled = await Promise.allSettled(calls)
    expect(settled.map(({ status }) => status)).toEqual(['rejected', 'rejected', 'rejected'])
    expect(network.calls).toEqual([])
  })
})
