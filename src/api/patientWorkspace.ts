/*
 * Backs the workspace for patients, voice sessions, documents, to-dos, laboratory results and ward
 * rounds. A voice session is created, receives its audio as numbered segments and a transcript,
 * and is then finished or abandoned. A document can name that session and a patient, and to-dos
 * can be extracted from it. The methods keep no state; whatever links two calls is an id that the
 * caller passes on.
 */
import {
  addedOptions,
  at,
  audioPart,
  del,
  filled,
  get,
  none,
  noVipPrompt,
  post,
  put,
  seconds,
  withOptions,
  type Id,
  type PageQuery,
} from './call'

export type PatientQuery = PageQuery & {
  q?: string
  gender?: string
  admission_status?: string
  sort?: string
  date_from?: string
}

export interface DocumentBody {
  template_key: string
  title: string
  /**
   * May be null or absent, so a document can be saved first and given its patient later through
   * attachDocPatient.
   */
  patient_id?: Id | null
  session_id?: Id | null
  transcript?: string
  /**
   * Keyed by section, with each text wrapped in an object under content.
   */
  sections: Record<string, { content: string }>
}

export interface SegmentReply {
  /**
   * A request that succeeds can still carry a failed recognition, so look at asr_status and error,
   * not only at whether the promise resolved.
   */
  data: { asr_status: string; text?: string; error?: string }
}

export const patientWorkspaceAPI = {
  // Patients
  listPatients: (query: PatientQuery = {}) => get('/patient-workspace/patients', query),
  createPatient: (body: object) => post('/patient-workspace/patients', body),
  createQuickOutpatient: () => post('/patient-workspace/patients/quick-outpatient'),
  getPatient: (id: Id) => get(at`/patient-workspace/patients/${id}`),
  updatePatient: (id: Id, body: object) => put(at`/patient-workspace/patients/${id}`, body),
  deletePatient: (id: Id) => del(at`/patient-workspace/patients/${id}`),
  batchDeletePatients: (ids: Id[]) => post('/patient-workspace/patients/batch-delete', { ids }),
  batchDischargePatients: (ids: Id[]) => post('/patient-workspace/patients/batch-discharge', { ids }),
  // Here none stands in for the body. The test of limited relies on these 120 seconds, so change
  // both together.
  generateDiagnosisHint: (id: Id) =>
    post(at`/patient-workspace/patients/${id}/diagnosis-hint`, none, seconds(120)),
  listPatientDocs: (id: Id, query: PageQuery = {}) => get(at`/patient-workspace/patients/${id}/docs`, query),
  getHistoryPreview: (id: Id, template_key: string) =>
    get(at`/patient-workspace/patients/${id}/history-preview`, { template_key }),

  // What the user may use
  getFeatures: () => get('/patient-workspace/features'),
  getQuota: () => get('/patient-workspace/quota'),
  // By default the empty object adds no option; silent: true passes noVipPrompt instead. The
  // default {} lets callers leave out the second argument.
  featureGate: (feature: string, { silent = false } = {}) =>
    post(at`/patient-workspace/feature-gate/${feature}`, none, silent ? noVipPrompt : {}),
  voiceRecordGate: () => post('/patient-workspace/voice-sessions/record-gate'),

  // Voice sessions
  createVoiceSession: (template_key: string, patient_id: Id | null = null, { record = true } = {}) =>
    post('/patient-workspace/voice-sessions', { template_key, patient_id: filled(patient_id), record }),
  getVoiceSession: (id: Id) => get(at`/patient-workspace/voice-sessions/${id}`),
  listUnfinishedSessions: () => get('/patient-workspace/voice-sessions/unfinished'),
  // The sequence number identifies the segment within its session, and retrySegment and
  // getSegmentAudio use it again. The duration is rounded to whole milliseconds: 1234.6 becomes
  // 1235, and a missing one becomes 0.
  uploadSegment: async (id: Id, seq: number, audio: Blob, duration_ms?: number) => {
    // Must run before the first await. The options added by a surrounding caller, such as limited,
    // are picked up here and put back around the post by withOptions; read after the await, they
    // could be gone.
    const added = addedOptions()
    // Reading the audio is asynchronous, so the request goes out later than the call to this
    // method.
    const { base64, type } = await audioPart(audio)
    return withOptions(added, () =>
      post<SegmentReply>(
        at`/patient-workspace/voice-sessions/${id}/segments`,
        { seq, audio_base64: base64, mime_type: type, duration_ms: Math.round(duration_ms || 0) },
        seconds(120),
      ),
    )
  },
  // Sends no audio, just the session and the number, so a segment that never arrived has to go
  // through uploadSegment again.
  retrySegment: (id: Id, seq: number) =>
    post<SegmentReply>(at`/patient-workspace/voice-sessions/${id}/segments/${seq}/retry`, {}, seconds(120)),
  getSegmentAudio: (id: Id, seq: number) =>
    get(at`/patient-workspace/voice-sessions/${id}/segments/${seq}/audio`, none, seconds(60)),
  saveTranscript: (id: Id, transcript: string) =>
    put(at`/patient-workspace/voice-sessions/${id}/transcript`, { transcript }),
  // Serves sessions that were created without a patient, which createVoiceSession allows.
  bindSessionPatient: (id: Id, patient_id: Id) =>
    put(at`/patient-workspace/voice-sessions/${id}/patient`, { patient_id }),
  // Carries no text, so store the latest transcript with saveTranscript first.
  finishVoiceSession: (id: Id) => post(at`/patient-workspace/voice-sessions/${id}/finish`),
  abandonVoiceSession: (id: Id) => post(at`/patient-workspace/voice-sessions/${id}/abandon`),

  // Templates and writing styles
  getTemplates: () => get('/patient-workspace/templates'),
  getFrequentTemplates: () => get('/patient-workspace/templates/frequent'),
  listStyles: () => get('/patient-workspace/styles'),
  getStyleSuggestions: () => get('/patient-workspace/styles/suggestions'),
  learnStyle: (body: object) => post('/patient-workspace/styles/learn', body, seconds(120)),
  createStyle: (body: object) => post('/patient-workspace/styles', body),
  updateStyle: (id: Id, body: object) => put(at`/patient-workspace/styles/${id}`, body),
  deleteStyle: (id: Id) => del(at`/patient-workspace/styles/${id}`),

  // Documents
  saveDoc: (body: DocumentBody) => post('/patient-workspace/docs', body),
  listDocs: (query: PageQuery = {}) => get('/patient-workspace/docs', query),
  getDoc: (id: Id) => get(at`/patient-workspace/docs/${id}`),
  // Partial lets a caller send just the fields that changed; those left undefined drop out of the
  // JSON.
  updateDoc: (id: Id, body: Partial<DocumentBody>) => put(at`/patient-workspace/docs/${id}`, body),
  deleteDoc: (id: Id) => del(at`/patient-workspace/docs/${id}`),
  attachDocPatient: (id: Id, patient_id: Id) =>
    put(at`/patient-workspace/docs/${id}/patient`, { patient_id }),
  listDocRevisions: (id: Id) => get(at`/patient-workspace/docs/${id}/revisions`),
  guidelineReview: (body: object) =>
    post('/patient-workspace/docs/guideline-review', body, seconds(90), noVipPrompt),
  regenerateSection: (body: object) => post('/patient-workspace/docs/regenerate-section', body, seconds(120)),
  // Called with an id alone it sends transferred: true and via: 'ble'. Pass false to take the mark
  // back.
  markDocTransferred: (id: Id, transferred = true, via = 'ble') =>
    put(at`/patient-workspace/docs/${id}/transfer`, { transferred, via }),
  // Can only set the mark, not take it back, and its default for via differs from that of
  // markDocTransferred.
  batchMarkTransferred: (ids: Id[], via = 'manual') =>
    post('/patient-workspace/docs/batch-transfer', { ids, via }),
  listPendingTransfer: (days = 3) => get('/patient-workspace/docs/pending-transfer', { days }),

  // To-dos
  listAllTodos: () => get('/patient-workspace/todos'),
  listPatientTodos: (id: Id) => get(at`/patient-workspace/patients/${id}/todos`),
  // Takes a list, so even a single to-do has to be wrapped in an array.
  createTodos: (id: Id, todos: unknown[]) => post(at`/patient-workspace/patients/${id}/todos`, { todos }),
  // Addressed by the to-do's own id, without the patient, as is deleteTodo.
  updateTodo: (id: Id, body: object) => put(at`/patient-workspace/todos/${id}`, body),
  deleteTodo: (id: Id) => del(at`/patient-workspace/todos/${id}`),
  extractTodos: (id: Id) => post(at`/patient-workspace/docs/${id}/extract-todos`, {}, seconds(120)),

  // Laboratory results and photos
  listLabs: (id: Id) => get(at`/patient-workspace/patients/${id}/labs`),
  createLab: (id: Id, body: object) => post(at`/patient-workspace/patients/${id}/labs`, body),
  // Needs both ids, the patient's first. Both have the type Id, so the compiler won't notice if
  // they are swapped.
  updateLab: (id: Id, labId: Id, body: object) =>
    put(at`/patient-workspace/patients/${id}/labs/${labId}`, body),
  interpretLab: (id: Id, body: object) =>
    post(at`/patient-workspace/patients/${id}/labs/interpret`, body, seconds(60)),
  // Takes the laboratory entry's id, not the patient's as the neighbouring methods do.
  deleteLab: (id: Id) => del(at`/patient-workspace/labs/${id}`),
  // The three recognize methods send the same body of images and wait up to 120 seconds; only the
  // endpoint differs.
  recognizeLabs: (images: string[]) => post('/patient-workspace/labs/recognize', { images }, seconds(120)),
  recognizePhotoNotes: (images: string[]) =>
    post('/patient-workspace/photo-notes/recognize', { images }, seconds(120)),
  recognizeClinicalPhotos: (images: string[]) =>
    post('/patient-workspace/photos/recognize', { images }, seconds(120)),

  // Ward rounds and handovers
  getRoundChecklist: () => get('/patient-workspace/round-checklist'),
  saveRoundChecklist: (body: object) => put('/patient-workspace/round-checklist', body),
  joinRoundChecklist: (code: string) => post('/patient-workspace/round-checklist/join', { code }),
  // Names no checklist, so the server has to know which one the user joined.
  leaveRoundChecklist: () => post('/patient-workspace/round-checklist/leave'),
  roundAssist: (patient_id: Id, notes: string) =>
    post('/patient-workspace/round-assist', { patient_id, notes }, seconds(90)),
  // Has the longest limit in this client, 300 seconds.
  generateHandover: (body: object) => post('/patient-workspace/handovers', body, seconds(300)),
  listHandovers: () => get('/patient-workspace/handovers'),
  getHandover: (id: Id) => get(at`/patient-workspace/handovers/${id}`),
  updateHandover: (id: Id, items: unknown[]) => put(at`/patient-workspace/handovers/${id}`, { items }),
  deleteHandover: (id: Id) => del(at`/patient-workspace/handovers/${id}`),
}
