/** Two pages share the modules; the offline one never leaves the device and never ends a login. */
export const isOfflinePage = typeof location !== 'undefined' && location.pathname.endsWith('/offline.html')
