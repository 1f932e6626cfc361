import type { Hono } from 'hono'
import assessments from './assessments'
import notifications from './notifications'
import dev from './dev'
import device from './device'
import security from './security'

/** Every area's routes; a path without one answers 501. */
export const areas: Array<(api: Hono) => void> = [dev, device, security, assessments, notifications]
