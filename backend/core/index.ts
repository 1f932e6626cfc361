export {
  closeSession,
  endSessions,
  loginUser,
  mine,
  openSession,
  personByToken,
  signedIn,
  whoIsCalling,
} from './callers'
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
export { SMS_SETTINGS, captchaFault, newCaptcha, secondsToWait, sendSmsCode, smsCodeFault } from './codes'
export {
  commentCount,
  comments,
  commentsBy,
  commentsLikedBy,
  likesOf,
  seedComments,
  toggleLike,
  type Comment,
} from './comments'
export { controlled, reveal } from './control'
export { evaluateLater, onEvaluated, taskFor } from './evaluations'
export { pageExamples } from './examples'
export { dropFile, keepFile } from './files'
export { paidOrders, wallets, type PaidOrder } from './orders'
export {
  FRESH,
  LIN,
  PHONELESS,
  STUDENT,
  hashPassword,
  isMember,
  newPerson,
  passwordFault,
  people,
  setPassword,
  type Person,
} from './people'
export { refuse } from './refuse'
export { paged, pause, reply, speak, sse, type Send } from './replies'
export { forgetPerson, keep, nextId, table, type Seed, type Table } from './table'
export { after, onDue } from './tasks'
export { DAY, HOUR, MINUTE, midnight, now } from './time'
