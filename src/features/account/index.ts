export { default as VipBadge } from './VipBadge.vue'
