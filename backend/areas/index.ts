import type { Hono } from 'hono'
import account from './account'
import assessments from './assessments'
import catalogue from './catalogue'
import consultation from './consultation'
import consultationRecords from './consultationRecords'
import coupons from './coupons'
import favoriteDepartments from './favoriteDepartments'
import home from './home'
import membership from './membership'
import news from './news'
import organizations from './organizations'
import points from './points'
import ranks from './ranks'
import notifications from './notifications'
import dev from './dev'
import device from './device'
import security from './security'
import upgrade from './upgrade'

/** Every area's routes; a path without one answers 501. */
export const areas: Array<(api: Hono) => void> = [
  dev,
  device,
  security,
  upgrade,
  assessments,
  notifications,
  account,
  organizations,
  ranks,
  coupons,
  points,
  membership,
  catalogue,
  consultation,
  consultationRecords,
  favoriteDepartments,
  home,
  news,
]
