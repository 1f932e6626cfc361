/** Where the last known administrator identity of the signed-in user is kept. */
export const ADMIN_CACHE_KEY = 'yunqizhouAdminIdentity'
