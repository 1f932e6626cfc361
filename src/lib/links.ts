/** A path inside the app. Browsers read "//…" and "/\…" as another host and skip tabs and line breaks. */
export const isAppPath = (text: unknown): text is string =>
  typeof text === 'string' && /^\/(?![/\\])[^\t\r\n]*$/.test(text)

/** Opens a web address outside the app; false when it isn't one. A caller may allow other schemes. */
export function openExternal(url: string, allowed = /^https?:\/\//i) {
  if (!allowed.test(url)) return false
  window.open(url, '_blank', 'noopener,noreferrer')
  return true
}

function copyBySelection(text: string) {
  const field = document.createElement('textarea')
  field.value = text
  field.readOnly = true
  field.style.cssText = 'position:fixed;top:0;opacity:0'
  // inside an open dialog, which would otherwise take the focus back
  const host = document.activeElement?.closest('[role="dialog"]') ?? document.body
  host.append(field)
  field.select()
  try {
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    field.remove()
  }
}

/** Puts a text on the clipboard; false when the phone refuses. */
export async function copyText(text: string) {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    return copyBySelection(text)
  }
}
