export { MEMBER_FEATURE_KEYS, useMemberAccess } from './useMemberAccess'
