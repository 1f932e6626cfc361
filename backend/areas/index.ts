import type { Hono } from 'hono'

/** Every area's routes; a path without one answers 501. */
export const areas: Array<(api: Hono) => void> = []
