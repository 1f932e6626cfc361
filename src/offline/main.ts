/*
 * Mounts OfflineApp on the #app element, with the theme styles loaded.
 */
import { createApp } from 'vue'
import '@/ui/theme.css'
import OfflineApp from './OfflineApp.vue'

createApp(OfflineApp).mount('#app')
