import { at, get, quietNetwork, type Id, type ListPage, type PageQuery } from './call'

export interface AssessmentSummary {
  id: Id
  name?: string
  status?: string
  start_time?: string | null
  end_time?: string | null
  created_at?: string | null
  /** The user's own attempt. */
  user_record?: AssessmentAttempt | null
}

export interface AssessmentAttempt {
  assessment_id: Id
  status: string
}

export const assessmentAPI = {
  /** The user's own attempts. */
  getMyList: (query: PageQuery) =>
    get<{ data?: ListPage<AssessmentAttempt> }>('/assessment/my/list', query, quietNetwork),
  /** Facts for the announcement, which asks unbidden. */
  getSummary: (id: Id) => get<AssessmentSummary>(at`/assessment/${id}`, undefined, quietNetwork),
}
