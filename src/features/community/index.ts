export { default as AuthorAvatar } from './AuthorAvatar.vue'
export { default as CommunityComments } from './comments/CommunityComments.vue'
