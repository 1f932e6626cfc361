import type { Hono } from 'hono'
import assessments from './assessments'

/** Every area's routes; a path without one answers 501. */
export const areas: Array<(api: Hono) => void> = [assessments]
