/*
 * Reads the course navigation and options and stores a user's choice of scope and focus. Optional
 * filters of the reads pass through `truthy`, so callers can hand over unset values.
 */
import { at, get, put, truthy, type Id } from './call'

export const curriculumAPI = {
  getNav: (
    audience_type?: string,
    profession_type?: string,
    scope_code?: string,
    view?: string,
    medical_system?: string,
  ) =>
    get('/curriculum/nav', {
      audience_type: truthy(audience_type),
      profession_type: truthy(profession_type),
      scope_code: truthy(scope_code),
      view: truthy(view),
      medical_system: truthy(medical_system),
    }),
  saveScope: (scope_code?: string, promotion_level?: string) =>
    put('/curriculum/scope', { scope_code: scope_code || '', promotion_level: promotion_level || '' }),
  // An omitted course goes out as an empty string, but an omitted level passes through `truthy`
  // instead, unlike in `saveScope`, where both become empty strings.
  saveFocus: (course_code?: string, promotion_level?: string) =>
    put('/curriculum/focus', { course_code: course_code || '', promotion_level: truthy(promotion_level) }),
  listCourses: (audience_type?: string, profession_type?: string) =>
    get('/curriculum/options', {
      audience_type: truthy(audience_type),
      profession_type: truthy(profession_type),
    }),
  getCourse: (id: Id) => get(at`/curriculum/courses/${id}`),
}
