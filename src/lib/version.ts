/** The build's version, the same for both pages and "/version.json". */
export const FRONTEND_VERSION = __FRONTEND_VERSION__
