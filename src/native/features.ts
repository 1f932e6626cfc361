import type { KeyboardPlugin } from './keyboard'
import { isNative, plugin, type AppPlugin } from './shell'

interface HapticsPlugin {
  impact: (options: { style: 'LIGHT' | 'MEDIUM' | 'HEAVY' }) => Promise<void>
  notification: (options: { type: 'SUCCESS' | 'WARNING' | 'ERROR' }) => Promise<void>
}

/** Small native extras. Where the shell lacks one, or it fails, nothing happens. */
export function makeNativeFeatures() {
  const using =
    <Plugin>(name: string, action: (plugin: Plugin) => Promise<void>) =>
    async () => {
      const present = isNative() ? plugin<Plugin>(name) : null
      try {
        if (present) await action(present)
      } catch {
        // nobody waits for a vibration
      }
    }
  const haptic = (action: (haptics: HapticsPlugin) => Promise<void>) => using('Haptics', action)
  return {
    hapticLight: haptic((haptics) => haptics.impact({ style: 'LIGHT' })),
    hapticMedium: haptic((haptics) => haptics.impact({ style: 'MEDIUM' })),
    hapticHeavy: haptic((haptics) => haptics.impact({ style: 'HEAVY' })),
    hapticSuccess: haptic((haptics) => haptics.notification({ type: 'SUCCESS' })),
    hapticWarning: haptic((haptics) => haptics.notification({ type: 'WARNING' })),
    hapticError: haptic((haptics) => haptics.notification({ type: 'ERROR' })),
    hideKeyboard: using<KeyboardPlugin>('Keyboard', (keyboard) => keyboard.hide()),
    getAppInfo: async () => plugin<AppPlugin>('App')?.getInfo(),
  }
}
