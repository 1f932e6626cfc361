import { isOfflinePage } from '@/lib/page'

/** Where the backend lives. The offline page may be opened from the app's own files and names the host. */
export const API_BASE = `${isOfflinePage ? (import.meta.env.VITE_API_HOST ?? '') : ''}/api`
