/** The offline page shares these modules, yet it never leaves the device and never ends a login. */
export const isOfflinePage = typeof location !== 'undefined' && location.pathname.endsWith('/offline.html')

/** Where the backend lives. The offline page may be opened from the app's own files and names the host. */
export const API_BASE = `${isOfflinePage ? (import.meta.env.VITE_API_HOST ?? '') : ''}/api`
