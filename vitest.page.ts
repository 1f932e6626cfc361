import { builtinEnvironments, type Environment } from 'vitest/runtime'

const page = builtinEnvironments['happy-dom']

/** A page for unit tests. Newer Nodes have a storage of their own, which would be left standing in the page's place. */
export default {
  ...page,
  setup(global, options) {
    Reflect.deleteProperty(global, 'localStorage')
    Reflect.deleteProperty(global, 'sessionStorage')
    return page.setup(global, options)
  },
} satisfies Environment
