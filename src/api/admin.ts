/*
 * Administration calls for login, statistics, users, diseases, consultations and feedback. Lists
 * take page and filters as a query, while single records are addressed by an id that `at` encodes
 * into the path.
 */
import { at, blob, del, get, post, put, type FileReply, type Id } from './call'

export const adminAPI = {
  login: (username: string, password: string) => post('/admin/login', { username, password }),
  init: () => post('/admin/init'),
  getStats: () => get('/admin/stats'),
  getUsers: (page = 1, pageSize = 10, search = '') => get('/admin/users', { page, pageSize, search }),
  deleteUser: (userId: Id) => del(at`/admin/users/${userId}`),
  // A null department is dropped from the query, so the list is then requested without that
  // filter.
  getDiseases: (department: string | null = null) => get('/admin/diseases', { department }),
  createDisease: (body: object) => post('/admin/diseases', body),
  updateDisease: (id: Id, body: object) => put(at`/admin/diseases/${id}`, body),
  deleteDisease: (id: Id) => del(at`/admin/diseases/${id}`),
  // The filters are spread last: a `page` or `pageSize` among them replaces the argument.
  getConsultations: (page = 1, pageSize = 10, filters: object = {}) =>
    get('/admin/consultations', { page, pageSize, ...filters }),
  getConsultationDetail: (id: Id) => get(at`/admin/consultations/${id}`),
  deleteConsultation: (id: Id) => del(at`/admin/consultations/${id}`),
  exportConsultations: (query: object = {}) => get<FileReply>('/admin/consultations/export', query, blob),
  getAllFeedbacks: (page = 1, pageSize = 10, status: string | null = null) =>
    get('/admin/feedback/all', { page, pageSize, status }),
  processFeedback: (id: Id, body: object) => put(at`/admin/feedback/process/${id}`, body),
}
