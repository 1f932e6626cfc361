import { defineAsyncComponent, type Component } from 'vue'

/** A component that nothing waits for. On a bad network it tries again for half a minute. */
export const lateComponent = <T extends Component>(loader: () => Promise<{ default: T }>) =>
  defineAsyncComponent<T>({
    loader,
    onError: (_error, retry, fail, attempts) =>
      void (attempts < 5 ? setTimeout(retry, 3000 * attempts) : fail()),
  })
