/*
 * Mounts a single heading through Vue, Pinia and Vue Router. The title comes from a store and the
 * route matches any path, so /bare/index.html shows it too.
 */
import { createPinia, defineStore } from 'pinia'
import { createApp, h } from 'vue'
import { createRouter, createWebHistory, RouterView } from 'vue-router'

const useTitle = defineStore('title', { state: () => ({ text: '云岐舟' }) })
const Page = { setup: () => () => h('h1', useTitle().text) }
const router = createRouter({
  history: createWebHistory('/bare/'),
  routes: [{ path: '/:rest(.*)', component: Page }],
})
createApp({ render: () => h(RouterView) })
  .use(createPinia())
  .use(router)
  .mount('#app')
