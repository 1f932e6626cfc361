/** What a post may hold. */
export const MAX_POST_IMAGES = 9
export const MAX_IMAGE_MEGABYTES = 5
export const LONGEST_TITLE = 50
export const LONGEST_POST = 2000
export const POST_CATEGORIES = ['提问', '经验分享', '案例讨论', '吐槽', '推荐', '求助']
