export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

export const now = () => new Date().toISOString()

/** When today began, in milliseconds. */
export const midnight = () => new Date().setHours(0, 0, 0, 0)
