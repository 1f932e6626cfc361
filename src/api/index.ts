import { request } from '@/net/http'
import { adminAPI } from './admin'
import { captchaAPI } from './captcha'
import { communityAPI } from './community'
import { competenceAPI } from './competence'
import { consultationAPI } from './consultation'
import { consultationEvalAPI } from './consultationEval'
import { creditAPI } from './credit'
import { diseaseAPI } from './disease'
import { evaluationTaskAPI } from './evaluationTask'
import { examAPI } from './exam'
import { examEvaluationAPI } from './examEvaluation'
import { expertServiceAPI } from './expertService'
import { feedbackAPI } from './feedback'
import { honorAPI } from './honor'
import { marketAPI } from './market'
import { medicalAPI } from './medical'
import { notificationSettingsAPI } from './notificationSettings'
import { organizationAPI } from './organization'
import { patientWorkspaceAPI } from './patientWorkspace'
import { paymentAPI } from './payment'
import { rankAPI } from './rank'
import { rankingAPI } from './ranking'
import { smsAPI } from './sms'
import { speechAPI } from './speech'
import { trackAPI } from './track'
import { userAPI } from './user'
import { walletAPI } from './wallet'

/** For pages that reach many areas; all others import the clients they need from their own files. */
export const api = {
  competenceAPI,
  userAPI,
  organizationAPI,
  smsAPI,
  captchaAPI,
  diseaseAPI,
  consultationAPI,
  speechAPI,
  feedbackAPI,
  adminAPI,
  medicalAPI,
  consultationEvalAPI,
  examAPI,
  examEvaluationAPI,
  evaluationTaskAPI,
  creditAPI,
  rankAPI,
  rankingAPI,
  honorAPI,
  notificationSettingsAPI,
  expertServiceAPI,
  paymentAPI,
  marketAPI,
  walletAPI,
  communityAPI,
  trackAPI,
  patientWorkspaceAPI,
  request,
}
