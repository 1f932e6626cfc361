import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { createMemoryHistory, createRouter } from 'vue-router'
import LegalText from '@/features/account/legal/LegalText.vue'
import HomePage from '@/features/home/HomePage.vue'
import { PRIVACY_POLICY } from '@/lib/legalTexts'

/** The landing page as a visitor in a browser sees it. */
export function landingPage() {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: HomePage }],
  })
  return renderToString(createSSRApp(HomePage).use(router))
}

export const privacyPolicy = () => renderToString(createSSRApp(LegalText, { document: PRIVACY_POLICY }))
