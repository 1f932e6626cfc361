export { default as AuthorAvatar } from './AuthorAvatar.vue'
export { default as CommunityComments, type ReplyTarget } from './comments/CommunityComments.vue'
