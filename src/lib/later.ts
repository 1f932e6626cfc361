/**
 * Starts something nobody waits for, as a rule a module that is loaded on demand.
 * Its failure never reaches the code that started it.
 */
export function later(action: () => unknown) {
  void Promise.resolve()
    .then(action)
    .catch(() => undefined)
}
