import { getCurrentScope, onScopeDispose } from 'vue'
import { plugin, type PluginEvents } from './shell'

/**
 * Listens to a plugin of the shell's for as long as the current scope lives. Its listeners arrive late; one that comes
 * after the end is removed at once. Without the plugin nothing happens.
 */
export function useShellEvent<Detail>(name: string, event: string, heard: (detail: Detail) => void) {
  const scope = getCurrentScope()
  const listening = async () => {
    const handle = (await plugin<PluginEvents>(name)?.addListener(event, heard)) as
      { remove?: () => unknown } | undefined
    const remove = () => void handle?.remove?.()
    if (scope?.active) scope.run(() => onScopeDispose(remove))
    else remove()
  }
  listening().catch(() => undefined)
}
