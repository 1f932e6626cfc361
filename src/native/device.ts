/*
 * Reads the phone's model and maker from the shell, makes them readable and stores them. Android
 * answers through a bridge and iOS through a plugin, and both answers go through the same
 * formatting. A failed read ends as null and leaves the stored values untouched.
 */
import { local } from '@/lib/storage'
import { DEVICE_BRAND_KEY, DEVICE_MODEL_KEY } from './deviceKeys'
import { BRAND_NAMES, IOS_MODEL_NAMES } from './deviceNames'
import { bridge, isAndroid, isIOS, plugin, reason, shellPlatform } from './shell'

export { DEVICE_BRAND_KEY, DEVICE_MODEL_KEY }

export interface DeviceInfo {
  model?: string
  marketName?: string
  brand?: string
  manufacturer?: string
}

const trimmed = (value: unknown) => String(value ?? '').trim()

export function normalizeBrand(brand: unknown) {
  const name = trimmed(brand)
  // The table is searched in lower case; a brand it doesn't know comes back trimmed but otherwise
  // as given.
  return BRAND_NAMES[name.toLowerCase()] ?? name
}

/** A model name that people know: "小米 14 Pro" rather than "23116PN5BC". */
export function formatDeviceModel(info: DeviceInfo, platform: string) {
  const model = trimmed(info.model)
  if (platform === 'ios') return IOS_MODEL_NAMES[model] ?? model
  const maker = info.brand || info.manufacturer || ''
  const brand = normalizeBrand(maker)
  const market = trimmed(info.marketName)
  // Without a model the result is empty, because a brand alone names no phone.
  if (!market) return model && `${brand} ${model}`.trim()
  // Looks for the maker both as reported and as translated: "小米 14" from "xiaomi" already has its
  // brand, while "14 Pro" has neither and becomes "小米 14 Pro".
  const named = [maker, brand].some((name) => name && market.toLowerCase().includes(name.toLowerCase()))
  return named || !brand ? market : `${brand} ${market}`
}

async function readDevice(): Promise<DeviceInfo | null> {
  try {
    if (isAndroid()) {
      // The bridge answers with JSON text, the iOS plugin with an object; text that can't be
      // parsed ends in the catch below.
      const text = bridge<{ getDeviceInfo: () => string }>('AndroidDevice')?.getDeviceInfo()
      return text ? (JSON.parse(text) as DeviceInfo) : null
    }
    if (!isIOS()) return null
    const guard = plugin<{ getDeviceInfo?: () => Promise<DeviceInfo> }>('AntiCheat')
    return (await guard?.getDeviceInfo?.()) ?? null
  } catch (error) {
    const source = isAndroid() ? 'Android 桥' : 'iOS 插件'
    console.warn(`[DeviceInfo] ${source}读取失败:`, reason(error))
    return null
  }
}

/** Keeps the phone's model and maker for the headers of every call; what isn't known stays as it was. */
export async function collectDeviceModel() {
  const info = await readDevice()
  if (!info) return ''
  const model = formatDeviceModel(info, shellPlatform())
  const brand = normalizeBrand(info.brand || info.manufacturer)
  if (model) local.set(DEVICE_MODEL_KEY, model)
  if (brand) local.set(DEVICE_BRAND_KEY, brand)
  console.info(`[DeviceInfo] 机型: ${model || '(未识别)'} / 厂商: ${brand || '(未知)'}`)
  return model
}
