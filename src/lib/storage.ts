/** Web storage that never throws: private windows and full disks only make the app forget. */
function safe(area: () => Storage) {
  const attempt = <T>(action: (storage: Storage) => T, otherwise: T) => {
    try {
      return action(area())
    } catch {
      return otherwise
    }
  }
  return {
    get: (key: string) => attempt((storage) => storage.getItem(key), null),
    /** False when the value could not be written. */
    set: (key: string, value: string) =>
      attempt((storage) => {
        storage.setItem(key, value)
        return true
      }, false),
    remove: (key: string) => attempt((storage) => storage.removeItem(key), undefined),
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
