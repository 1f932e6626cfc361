import { isOfflinePage } from '@/lib/page'

/** Where the backend lives. The offline page may be opened from the app's own files and names the host. */
export const API_BASE = `${isOfflinePage ? (import.meta.env.VITE_API_HOST ?? '') : ''}/api`

/** Refuses what a browser would resolve: with these segments the call would reach another endpoint. */
export function checkPath(path: string) {
  if (path.split('/').some((part) => part === '.' || part === '..'))
    throw new Error(`Not a path of the backend: ${path}`)
}

/** A part of an address. Half a character can't be encoded; the browser would send this one in its place. */
export const encoded = (part: unknown) =>
  encodeURIComponent(String(part).replace(/\p{Surrogate}/gu, '\uFFFD'))
