/*
 * Sends the requests for uploaded question files, the materials and sets, and the folders and
 * exams around them. Uploads go out as forms with a 120-second limit and may report progress; the
 * other methods send JSON or no body. Nothing is kept between calls, so the caller holds the set
 * id and item key that answering, grading, favourites and notes need. Ids in paths go through
 * `at`, which encodes them: key 'a/b#1' becomes 'a%2Fb%231'.
 */
import {
  at,
  blob,
  del,
  filled,
  form,
  get,
  none,
  noVipPrompt,
  patch,
  post,
  progress,
  put,
  seconds,
  upload,
  type FileReply,
  type Id,
} from './call'

export interface UploadOptions {
  title?: string
  /** Receives the fraction sent so far, from 0 to 1, while the total size is known. */
  onProgress?: (fraction: number) => void
}

/**
 * Turns byte counts into a fraction: 101 of 200 bytes reports 0.505. An unknown or zero total is
 * skipped, which also avoids dividing by zero. Without a callback `progress` gets undefined
 * instead of a handler.
 */
const fraction = (report: UploadOptions['onProgress']) =>
  progress(report && (({ loaded, total }) => void (total && report(loaded / total))))

export const questionUploadAPI = {
  quota: () => get('/question-uploads/quota'),
  // Title and folder are optional: without them the form holds the file alone, as the undefined
  // parts are left out.
  upload: (file: Blob, { title, folderId, onProgress }: UploadOptions & { folderId?: Id } = {}) =>
    upload(
      '/question-uploads',
      form({ file, title, folder_id: folderId }),
      seconds(120),
      fraction(onProgress),
    ),

  uploadMaterial: (file: Blob, { title, onProgress }: UploadOptions = {}) =>
    upload('/question-uploads/materials', form({ file, title }), seconds(120), fraction(onProgress)),
  listMaterials: () => get('/question-uploads/materials'),
  getMaterial: (id: Id) => get(at`/question-uploads/materials/${id}`),
  renameMaterial: (id: Id, title: string) => patch(at`/question-uploads/materials/${id}`, { title }),
  deleteMaterial: (id: Id) => del(at`/question-uploads/materials/${id}`),
  materialExam: (id: Id, points: unknown[], count: number) =>
    post(at`/question-uploads/materials/${id}/exam`, { points, count }),

  listSets: () => get('/question-uploads/sets'),
  getSet: (setId: Id) => get(at`/question-uploads/sets/${setId}`),
  updateSet: (setId: Id, body: object) => patch(at`/question-uploads/sets/${setId}`, body),
  renameSet: (setId: Id, title: string) => patch(at`/question-uploads/sets/${setId}`, { title }),
  deleteSet: (setId: Id) => del(at`/question-uploads/sets/${setId}`),
  /** The picture of one page of the uploaded source. */
  sourcePage: (setId: Id, page: number) =>
    get<FileReply>(at`/question-uploads/sets/${setId}/pages/${page}`, none, blob),
  saveProgress: (setId: Id, mode: string, index: number, keys: Id[]) =>
    put(at`/question-uploads/sets/${setId}/progress`, { mode, index, keys }),
  resetProgress: (setId: Id, clear_records = false) =>
    post(at`/question-uploads/sets/${setId}/reset`, { clear_records }),
  startAiFill: (setId: Id) => post(at`/question-uploads/sets/${setId}/ai-fill`),
  // `answers` travels as 1 or 0, so false becomes `answers=0` and stays in the query. The reply
  // comes back whole with its blob, not just the body, and `noVipPrompt` sets the `_skipVipGate`
  // flag on the request.
  exportSet: (setId: Id, scope = 'all', answers = true) =>
    get<FileReply>(
      at`/question-uploads/sets/${setId}/export`,
      { scope, answers: Number(answers) },
      blob,
      seconds(120),
      noVipPrompt,
    ),

  // An omitted `self_judge` is undefined and so absent from the JSON body.
  answer: (setId: Id, key: Id, answer: unknown, self_judge?: unknown) =>
    post(at`/question-uploads/sets/${setId}/answer`, { key, answer, self_judge }),
  aiGrade: (setId: Id, key: Id, answer: unknown) =>
    post(at`/question-uploads/sets/${setId}/ai-grade`, { key, answer }, seconds(90)),
  // Sends the wanted state rather than a toggle, so repeating the call asks for the same result.
  setFavorite: (setId: Id, key: Id, on: boolean) =>
    put(at`/question-uploads/sets/${setId}/items/${key}/favorite`, { on }),
  setNote: (setId: Id, key: Id, note: string) =>
    put(at`/question-uploads/sets/${setId}/items/${key}/note`, { note }),
  removeWrong: (setId: Id, key: Id) => del(at`/question-uploads/sets/${setId}/items/${key}/wrong`),
  reviewItems: () => get('/question-uploads/review'),
  reviewCount: () => get('/question-uploads/review/count'),

  listFolders: () => get('/question-uploads/folders'),
  createFolder: (name: string) => post('/question-uploads/folders', { name }),
  renameFolder: (id: Id, name: string) => patch(at`/question-uploads/folders/${id}`, { name }),
  deleteFolder: (id: Id) => del(at`/question-uploads/folders/${id}`),

  createExam: (body: object) => post('/question-uploads/exams', body),
  // The default '' goes through `filled` and drops out, so the address then has no query.
  listExams: (set_id: Id = '') => get('/question-uploads/exams', { set_id: filled(set_id) }),
  getExam: (id: Id) => get(at`/question-uploads/exams/${id}`),
  saveExamAnswers: (id: Id, answers: unknown) => put(at`/question-uploads/exams/${id}/answers`, { answers }),
  // Carries the answers itself, so it does not lean on an earlier `saveExamAnswers`.
  submitExam: (id: Id, answers: unknown) => post(at`/question-uploads/exams/${id}/submit`, { answers }),
  deleteExam: (id: Id) => del(at`/question-uploads/exams/${id}`),

  updateQuestion: (id: Id, body: object) => put(at`/question-uploads/questions/${id}`, body),
  deleteQuestion: (id: Id) => del(at`/question-uploads/questions/${id}`),
}
