/** Text colours of the dots before comments. */
export const DOTS = {
  green: 'text-emerald-500',
  red: 'text-rose-500',
  amber: 'text-amber-500',
  grey: 'text-ink-3',
  blue: 'text-sky-500',
}
export type Tone = keyof typeof DOTS
