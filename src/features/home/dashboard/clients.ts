// The clients of the home page's calls.
export { communityAPI } from '@/api/community'
export { competenceAPI } from '@/api/competence'
export { consultationAPI } from '@/api/consultation'
export { examAPI } from '@/api/exam'
export { membershipAPI } from '@/api/membership'
