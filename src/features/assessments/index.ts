export { default as AssessmentBanner } from './banner/AssessmentBanner.vue'
export type { AssessmentBannerInfo } from './banner/useAnnouncement'
