export { closeSession, loginUser, mine, openSession, personByToken, signedIn, whoIsCalling } from './callers'
export {
  kick,
  markAllRead,
  markRead,
  notifications,
  notificationsOf,
  notify,
  seedNotifications,
  unreadOf,
  wishes,
  type NewNotification,
  type Notification,
} from './channel'
export { SMS_SETTINGS, captchaFault, newCaptcha, sendSmsCode, smsCodeFault } from './codes'
export { commentCount, comments, seedComments, type Comment } from './comments'
export { controlled, reveal } from './control'
export { evaluateLater, onEvaluated, taskFor } from './evaluations'
export { paidOrders, wallets, type PaidOrder } from './orders'
export {
  FRESH,
  LIN,
  PHONELESS,
  STUDENT,
  hashPassword,
  isMember,
  newPerson,
  passwordFits,
  people,
  personById,
  type Person,
} from './people'
export { refuse } from './refuse'
export { paged, pause, speak, sse, type Send } from './replies'
export { after, onDue } from './tasks'
export { keep, midnight, nextId, saveWorld, slice, type Seed } from './world'
