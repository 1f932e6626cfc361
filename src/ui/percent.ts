/** A share of 100 that can be drawn. */
export const drawnPercent = (value: number | null | undefined) =>
  Math.min(100, Math.max(0, Number(value) || 0))
