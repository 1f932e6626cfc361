/*
 * Wraps the server's library: reading, uploads, folders, notes, study, speech, reviews and
 * bundles. Each method builds one request and hands back its promise; no state is kept here. Ids
 * go into the path through at, queries or bodies come second, and options such as a time limit
 * follow them.
 */
import {
  at,
  bytes,
  del,
  filled,
  form,
  get,
  none,
  patch,
  post,
  progress,
  put,
  quietNetwork,
  seconds,
  upload,
  type Id,
  type PageQuery,
} from './call'

/** Where a reader stands, in the terms of the item, PDF or EPUB reader. */
export type ReadingProgress = { percent: number; label: string } & (
  { chapter_id: Id; seq: number } | { page: number } | { cfi: string }
)

export type AnnotationKind = 'highlight' | 'note' | 'bookmark'

export interface AnnotationBody {
  book_id: Id
  kind: AnnotationKind
  /**
   * Typed as a bare object, so the compiler doesn't check its shape.
   */
  anchor: object
  quote?: string
  note?: string
  color?: string
}

/**
 * A null status is sent as null, because JSON keeps null but drops undefined.
 */
export type ReciteStatus = 'known' | 'fuzzy' | 'unknown' | null

/** Receives whole percents, 0 while the total is unknown. */
type OnPercent = (percent: number) => void

/**
 * Turns byte counts into the percents that OnPercent expects: 1 of 3 bytes gives 33. The check on
 * total also avoids a division by zero or undefined. Without a report function no handler is
 * built.
 */
const percent = (report?: OnPercent) =>
  progress(report && (({ loaded, total }) => report(total ? Math.round((loaded / total) * 100) : 0)))

export const libraryAPI = {
  home: () => get('/library/home'),
  books: (query: object = {}) => get('/library/books', query),
  guidelines: (query: object = {}) => get('/library/guidelines', query),
  guideline: (id: Id) => get(at`/library/guidelines/${id}`),
  shelf: () => get('/library/shelf'),
  addToShelf: (id: Id) => post(at`/library/shelf/${id}`),
  removeFromShelf: (id: Id) => del(at`/library/shelf/${id}`),
  quota: () => get('/library/quota'),

  detail: (id: Id) => get(at`/library/books/${id}`),
  chapter: (id: Id, chapter_id: Id) => get(at`/library/books/${id}/chapters/${chapter_id}`),
  search: (id: Id, q: string) => get(at`/library/books/${id}/search`, { q }),
  // Asks for raw bytes, not JSON, and allows 300 seconds, since a whole book can be large.
  file: (id: Id) => get<ArrayBuffer>(at`/library/books/${id}/file`, none, bytes, seconds(300)),
  offline: (id: Id) => get(at`/library/books/${id}/offline`, none, seconds(120)),
  saveProgress: (id: Id, body: ReadingProgress) => put(at`/library/books/${id}/progress`, body),

  // The inner upload is the imported helper, not this member, because an object's keys are not in
  // scope inside its functions. To set a folder without watching progress, pass undefined for
  // onProgress.
  upload: (file: Blob, title = '', onProgress?: OnPercent, folder_id: Id = '') =>
    upload('/library/uploads', form({ file, title, folder_id }), seconds(600), percent(onProgress)),
  // Sends the file alone; title and folder are not part of this request.
  replaceFile: (id: Id, file: Blob, onProgress?: OnPercent) =>
    upload(at`/library/books/${id}/replace`, form({ file }), seconds(600), percent(onProgress)),
  rename: (id: Id, body: object) => patch(at`/library/books/${id}`, body),
  remove: (id: Id) => del(at`/library/books/${id}`),
  folders: (id: Id) => get(at`/library/folders/${id}`),
  createFolder: (body: object) => post('/library/folders', body),
  updateFolder: (id: Id, body: object) => patch(at`/library/folders/${id}`, body),
  removeFolder: (id: Id) => del(at`/library/folders/${id}`),
  /** Without a folder the books move to the top level. */
  moveBooks: (book_ids: Id[], folder_id?: Id | null) =>
    post('/library/folders/move-books', { book_ids, folder_id: filled(folder_id) ?? null }),

  annotations: (query: PageQuery & { book_id?: Id; kind?: AnnotationKind } = {}) =>
    get('/library/annotations', query),
  notesSummary: () => get('/library/annotations/summary'),
  exportNotes: (book_id: Id) => get('/library/annotations/export', { book_id }),
  createAnnotation: (body: AnnotationBody) => post('/library/annotations', body),
  // The type admits note and color alone, so a mark that moves to another anchor has to be deleted
  // and created again.
  updateAnnotation: (id: Id, changes: { note?: string; color?: string }) =>
    put(at`/library/annotations/${id}`, changes),
  deleteAnnotation: (id: Id) => del(at`/library/annotations/${id}`),
  // The id goes under /library/items, so a book id doesn't fit here.
  recite: (id: Id, status: ReciteStatus) => put(at`/library/items/${id}/recite`, { status }),

  // The parameter seconds hides the imported helper of that name; rename it before giving this
  // call a time limit.
  heartbeat: (book_id: Id, seconds: number) => post('/library/heartbeat', { book_id, seconds }, quietNetwork),
  today: () => get('/library/today'),
  stats: (month = '') => get('/library/stats', { month }),
  review: () => get('/library/review'),
  reviewItems: (book_id: Id = '', limit = 50) => get('/library/review/items', { book_id, limit }),

  ttsVoices: () => get('/library/tts/voices'),
  ttsPlan: (id: Id, chapter_id: Id) => get(at`/library/books/${id}/chapters/${chapter_id}/tts-plan`),
  // Names a stored item and a part of it, while ttsText sends the text itself. An omitted voice
  // drops out of the JSON body.
  ttsItem: (item_id: Id, part: number, voice?: string) =>
    post('/library/tts/item', { item_id, part, voice }, seconds(60)),
  ttsText: (book_id: Id, text: string, voice?: string) =>
    post('/library/tts/text', { book_id, text, voice }, seconds(60)),

  reviewSummary: (id: Id) => get(at`/library/books/${id}/reviews/summary`),
  reviews: (id: Id, query: PageQuery = {}) => get(at`/library/books/${id}/reviews`, query),
  // Takes the book's id, as deleteReview does; reportReview takes the review's own id.
  saveReview: (id: Id, rating: number, content: string) =>
    put(at`/library/books/${id}/reviews/mine`, { rating, content }),
  deleteReview: (id: Id) => del(at`/library/books/${id}/reviews/mine`),
  reportReview: (id: Id, reason: string, detail = '') =>
    post(at`/library/reviews/${id}/report`, { reason, detail }),

  bundles: () => get('/library/bundles'),
  bundle: (id: Id) => get(at`/library/bundles/${id}`),
}
