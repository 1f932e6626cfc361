import { createSSRApp, type Component } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { createMemoryHistory, createRouter } from 'vue-router'
import LegalText from '@/features/account/legal/LegalText.vue'
import { greetingAt } from '@/features/home/dashboard/greeting'
import HomePage from '@/features/home/HomePage.vue'
import { PRIVACY_POLICY } from '@/lib/legalTexts'
import { pinia, store } from '@/store'
import HomeFrame from './HomeFrame.vue'

async function renderAt(path: string, name: string, page: Component) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path, name, component: page },
      // where its links lead
      { path: '/:other(.+)', component: page },
    ],
  })
  await router.push(path)
  return renderToString(createSSRApp(page).use(router).use(pinia))
}

/** The landing page as a visitor in a browser sees it. */
export const landingPage = () => renderAt('/', 'Home', HomePage)

/** The home tab as everybody sees it who has signed in; name and greeting are for public/start.js to fill in. */
export function homeFrame() {
  store.$patch({ user: { id: '', name: '', phone: '', type: 'user' } })
  return renderAt('/home', 'HomeDashboard', HomeFrame)
}

/** One for each hour of the day. */
export const greetings = Array.from({ length: 24 }, (_, hour) => greetingAt(new Date(2000, 0, 1, hour)))

export const privacyPolicy = () => renderToString(createSSRApp(LegalText, { document: PRIVACY_POLICY }))
