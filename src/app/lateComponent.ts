import { defineAsyncComponent, type Component } from 'vue'

/** A component that nothing waits for. On a bad network it keeps trying, ever more rarely. */
export const lateComponent = <T extends Component>(loader: () => Promise<{ default: T }>) =>
  defineAsyncComponent<T>({
    loader,
    onError: (_error, retry, _fail, attempts) => void setTimeout(retry, Math.min(3000 * attempts, 30_000)),
  })
