/*
 * Types the plain JavaScript browser helpers, so that TypeScript callers are checked against them.
 */
import type { Browser, BrowserContext } from '@playwright/test'

export function findChromium(): string | null
export function openBrowser(...args: string[]): Promise<Browser>
export const GUEST_ID: string
export function signIn(context: BrowserContext, base: string, who: string): Promise<void>
