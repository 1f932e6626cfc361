/**
 * Web storage that never throws. What finds no room, in private windows and on full disks, is known until the page
 * ends.
 */
function safe(area: () => Storage) {
  const attempt = <T>(action: (storage: Storage) => T, otherwise: T) => {
    try {
      return action(area())
    } catch {
      return otherwise
    }
  }
  const homeless = new Map<string, string>()
  return {
    get: (key: string) => homeless.get(key) ?? attempt((storage) => storage.getItem(key), null),
    /** False when the value will be forgotten with the page. */
    set(key: string, value: string) {
      const written = attempt((storage) => {
        storage.setItem(key, value)
        return true
      }, false)
      if (written) homeless.delete(key)
      else homeless.set(key, value)
      return written
    },
    remove(key: string) {
      homeless.delete(key)
      attempt((storage) => storage.removeItem(key), undefined)
    },
    keys: (prefix: string) =>
      [...new Set([...attempt((storage) => Object.keys(storage), []), ...homeless.keys()])].filter((key) =>
        key.startsWith(prefix),
      ),
    /** The stored JSON, or null when it is missing or unreadable. */
    read<T>(key: string): T | null {
      try {
        return JSON.parse(this.get(key) ?? 'null') as T | null
      } catch {
        return null
      }
    },
    write(key: string, value: unknown) {
      return this.set(key, JSON.stringify(value))
    },
  }
}

export const local = safe(() => localStorage)
export const session = safe(() => sessionStorage)
