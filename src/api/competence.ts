import { blob, get, none, noVipPrompt, post, seconds, type ApiResult, type FileReply } from './call'

export interface KnowledgePoint {
  key?: string
  label: string
  /** Share of right answers in percent. */
  mastery?: number | null
}

export interface CompetenceProfile {
  /** The weakest first. */
  weak_knowledge_points?: KnowledgePoint[]
}

export const competenceAPI = {
  getProfile: () => get('/competence/profile'),
  getProfileV2: () => get<ApiResult<CompetenceProfile | null>>('/competence/profile/v2', none, noVipPrompt),
  refreshAiAnalysis: () => post('/competence/profile/refresh'),
  exportStudyReport: () => get<FileReply>('/competence/profile/export-word', none, blob, seconds(60)),
  ensureAiAnalysis: () => post('/competence/profile/ensure-ai'),
  getNextSteps: () => get('/competence/next-steps', none, noVipPrompt),
  getPeerReference: () => get('/competence/peer-reference', none, noVipPrompt),
  getWeeklySummary: () => get('/competence/weekly-summary', none, noVipPrompt),
}
