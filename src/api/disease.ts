import { at, get, type Id } from './call'

export const diseaseAPI = {
  getList: (department: string) => get('/disease/diseases', { department }),
  getDetail: (id: Id) => get(at`/disease/diseases/${id}`),
  getDepartments: () => get('/disease/departments'),
}
