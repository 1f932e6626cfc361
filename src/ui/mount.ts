import { createApp, type Component } from 'vue'

/** Shows a component on a host of its own at the end of the body; the result takes both away again. */
export function mountOnBody(component: Component, props: Record<string, unknown>) {
  const host = document.body.appendChild(document.createElement('div'))
  const app = createApp(component, props)
  // a component that can't start must tell its caller, also in a production build
  app.config.throwUnhandledErrorInProduction = true
  const remove = () => {
    if (host.isConnected) app.unmount()
    host.remove()
  }
  try {
    app.mount(host)
  } catch (error) {
    host.remove()
    throw error
  }
  return remove
}
