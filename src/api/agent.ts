/*
 * Lists agents, runs them and takes the pictures they work on. An `Agent` describes its own input
 * through `input_schema` and carries what the user may do with it in `access`. A run sends an
 * `AgentRunBody` and answers with an `AgentRunReply`; the quality review has its own run, upload
 * and options calls.
 */
import { at, filled, form, get, noVipPrompt, post, seconds, upload, type CallOptions, type Id } from './call'

export interface Agent {
  code: string
  name: string
  emoji?: string
  description?: string
  category_ids?: string[]
  /** Absent for agents open to all. */
  privilege_key?: string
  access?: AgentAccess
  /** "form", "chat" or "qc_review"; anything else is used as a form. */
  render_type: string
  supports_images?: boolean
  max_images?: number
  input_schema?: AgentInputField[]
  submit_text?: string
  output_format?: string
  disclaimer?: string
  chat_opening?: string
}

export interface AgentAccess {
  allowed: boolean
  source?: string
  free_now?: boolean
  free_label?: string
  free_note?: string
  free_remaining_seconds?: number
  exists?: boolean
  available?: boolean
  daily_limit?: number | null
  remaining?: number | null
  is_vip?: boolean
}

export interface AgentCategory {
  code: string
  name: string
  emoji?: string
}

export interface AgentInputField {
  key: string
  label?: string
  type?: string
  /**
   * A choice is either a bare value or a pair, so 3 and { value: 3, label: 'Three' } are both
   * valid and readers must handle the two shapes.
   */
  options?: (Id | { value: Id; label?: string })[]
  required?: boolean
  rows?: number
  placeholder?: string
  hint?: string
  default?: Id
  /** A photo can carry this field's content. */
  image_alt?: boolean
}

export interface AgentRunBody {
  agent_code: string
  inputs?: Record<string, unknown>
  message?: string
  run_id?: Id
}

export interface AgentRunReply {
  output?: string
  reply?: string
  run_id?: Id
}

export const agentAPI = {
  listCategories: () => get<{ categories?: AgentCategory[] }>('/agent/categories'),
  listAgents: (category?: string) => get<{ agents?: Agent[] }>('/agent/list', { category: filled(category) }),
  getAgent: (code: string) => get<{ agent?: Agent }>(at`/agent/detail/${code}`),
  // The caller's options are merged after `noVipPrompt`: a timeout is added beside its flag, but
  // the same flag given by the caller would win.
  run: (body: AgentRunBody, options: CallOptions = {}) =>
    post<AgentRunReply>('/agent/run', body, noVipPrompt, options),
  // The address may come under `data` or at the top level, so callers have to look in both places.
  uploadImage: (file: Blob) =>
    upload<{ data?: { url?: string }; url?: string }>('/agent/upload-image', form({ file }), seconds(120)),
  qcReview: (body: object) => post('/agent/qc-review', body, seconds(180), noVipPrompt),
  uploadQcImage: (file: Blob) => upload('/agent/qc-review/upload', form({ file }), seconds(120)),
  qcReviewOptions: () => get('/agent/qc-review/options'),
  listRuns: (query?: { page?: number; page_size?: number }) => get('/agent/runs', query),
  getRun: (id: Id) => get(at`/agent/runs/${id}`),
}
