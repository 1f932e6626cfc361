import { createApp } from 'vue'
import '@/ui/theme.css'
import { later } from '@/lib/later'
import { pinia } from '@/store'
import App from './App.vue'
import { loadWaitingPages } from './pageLoading'
import { router } from './router'

createApp(App).use(router).use(pinia).mount('#app')

later(async () => (await import('./pageBehaviour')).installPageBehaviour())
void router.isReady().then(
  () => requestAnimationFrame(() => setTimeout(loadWaitingPages)),
  () => undefined,
)

// lets browser tests walk the whole route table
if (import.meta.env.MODE === 'test') Object.assign(window, { appRouter: router })
