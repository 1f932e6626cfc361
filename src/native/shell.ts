/** The one module that touches the native shell. Everything here is null or false in a plain browser. */

interface ShellRuntime {
  getPlatform?: () => string
  isNativePlatform?: () => boolean
  Plugins?: Record<string, unknown>
}

/** What every plugin offers beside its own operations. */
export interface PluginEvents {
  addListener: <Detail>(event: string, listener: (detail: Detail) => void) => unknown
}

export interface AppPlugin extends PluginEvents {
  getInfo: () => Promise<{ version?: string }>
  minimizeApp: () => Promise<void>
  exitApp: () => Promise<void>
}

const runtime = () => (window as { Capacitor?: ShellRuntime }).Capacitor

export const hasShellRuntime = () => typeof window !== 'undefined' && Boolean(runtime())

function ask<T>(question: () => T | undefined, otherwise: T): T {
  try {
    return (hasShellRuntime() ? question() : undefined) ?? otherwise
  } catch {
    return otherwise
  }
}

/** "ios", "android" or "web". */
export const shellPlatform = () => ask(() => runtime()?.getPlatform?.(), 'web')
export const isIOS = () => shellPlatform() === 'ios'
export const isAndroid = () => shellPlatform() === 'android'
export const isNative = () => ask(() => runtime()?.isNativePlatform?.(), false)

/**
 * A plugin by its registered name, or null where the shell doesn't have it. Never let an async function return
 * one: awaiting it would call a `then` on the native side.
 */
export const plugin = <T>(name: string) =>
  ask(() => runtime()?.Plugins?.[name] as T | undefined, null as T | null)

/** An object that the Android shell puts on the window, or null. */
export const bridge = <T>(name: string) =>
  typeof window === 'undefined' ? null : (((window as unknown as Record<string, unknown>)[name] as T) ?? null)

/** What a log line may tell of a failure. */
export const reason = (error: unknown) => (error instanceof Error ? error.message : String(error))
