import { local } from '@/lib/storage'
import { APP_VERSION_KEY } from './deviceKeys'
import { isAndroid, isIOS, plugin, type AppPlugin } from './shell'

/** The first three numbers of a version text; what is missing counts as 0. */
export function parseVersion(text: string) {
  const [major = 0, minor = 0, patch = 0] = (text.match(/\d+/g) ?? []).map(Number)
  return [major, minor, patch] as const
}

/** -1 when `a` is older than `b`, 1 when it is newer. */
export function compareVersions(a: string, b: string) {
  const other = parseVersion(b)
  const differences = parseVersion(a).map((number, place) => number - other[place]!)
  return Math.sign(differences.find(Boolean) ?? 0)
}

/** The installed app's version, else the one it last reported; empty when neither is known. */
export async function getAppVersion() {
  try {
    const info = isIOS() || isAndroid() ? await plugin<AppPlugin>('App')?.getInfo() : undefined
    if (info?.version) {
      local.set(APP_VERSION_KEY, info.version)
      return info.version
    }
  } catch {
    // the stored one will do
  }
  return local.get(APP_VERSION_KEY) ?? ''
}
