/*
 * Looks up clinical references by kind, department, disease or search text, and keeps the user's
 * favourites.
 */
import { at, get, post, type Id } from './call'

/** Every reference belongs to a collection, its kind. */
export const clinicalRefAPI = {
  kinds: () => get('/clinical-refs/kinds'),
  departments: (kind: string) => get('/clinical-refs/departments', { kind }),
  diseases: (kind: string, department: string) => get('/clinical-refs/diseases', { kind, department }),
  search: (kind: string, q: string) => get('/clinical-refs/search', { kind, q }),
  // The kind is part of the path beside the id, so a caller must keep both to open a reference
  // again.
  detail: (kind: string, id: Id) => get(at`/clinical-refs/${kind}/${id}`),
  outline: (kind: string, disease_name: string, department = '') =>
    get('/clinical-refs/outline', { kind, disease_name, department }),
  favorites: (kind = '') => get('/clinical-refs/favorites', { kind }),
  toggleFavorite: (kind: string, disease_id: Id) =>
    post('/clinical-refs/favorites/toggle', { kind, disease_id }),
}
