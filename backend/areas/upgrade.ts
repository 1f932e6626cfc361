import type { Hono } from 'hono'

const SITE = 'https://www.yunqizhou.example'

/** Which app versions may still run, for users who are flagged for a forced upgrade. */
const CONFIG = {
  ios: { min_version: '3.5.0', store_url: `${SITE}/ios` },
  android: {
    force_version: '3.5.0',
    latest_version: '3.5.2',
    apk_url: `${SITE}/downloads/android/yunqizhou-3.5.2.apk`,
  },
}

export default function upgrade(api: Hono) {
  api.get('/app/upgrade-config', (c) => c.json(CONFIG))
}
