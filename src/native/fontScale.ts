/*
 * Turns the stored text-size key into one of the listed scales and sets it as a CSS variable on
 * the root element. A missing or unknown key gives the standard size.
 */
import { local } from '@/lib/storage'

export const FONT_SCALES = [
  { key: 'small', label: '小', scale: 0.875 },
  { key: 'standard', label: '标准', scale: 1 },
  { key: 'large', label: '大', scale: 1.125 },
  { key: 'xlarge', label: '特大', scale: 1.25 },
] as const

type FontScale = (typeof FONT_SCALES)[number]

/**
 * Taken by position, so reordering the list would change the fallback.
 */
const STANDARD = FONT_SCALES[1]
const scaleOf = (key: string | null): FontScale => FONT_SCALES.find((one) => one.key === key) ?? STANDARD

export const getFontScaleKey = () => scaleOf(local.get('app_font_scale')).key

/** Publishes the user's text size to the page's styles. */
export function applyFontScale(key: string = getFontScaleKey()) {
  const chosen = scaleOf(key)
  document.documentElement.style.setProperty('--app-font-scale', String(chosen.scale))
  return chosen
}
