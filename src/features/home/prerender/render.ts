import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { createMemoryHistory, createRouter } from 'vue-router'
import HomePage from '../HomePage.vue'

/** The landing page as a visitor in a browser sees it. */
export function render() {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: HomePage }],
  })
  return renderToString(createSSRApp(HomePage).use(router))
}
