import { blob, get, none, noVipPrompt, post, seconds, type FileReply } from './call'

export const competenceAPI = {
  getProfile: () => get('/competence/profile'),
  getProfileV2: () => get('/competence/profile/v2', none, noVipPrompt),
  refreshAiAnalysis: () => post('/competence/profile/refresh'),
  exportStudyReport: () => get<FileReply>('/competence/profile/export-word', none, blob, seconds(60)),
  ensureAiAnalysis: () => post('/competence/profile/ensure-ai'),
  getNextSteps: () => get('/competence/next-steps', none, noVipPrompt),
  getPeerReference: () => get('/competence/peer-reference', none, noVipPrompt),
  getWeeklySummary: () => get('/competence/weekly-summary', none, noVipPrompt),
}
