/** Where the device's particulars are kept for the headers of every call. */
export const APP_VERSION_KEY = 'yunqizhouAppVersion'
export const DEVICE_MODEL_KEY = 'yunqizhouDeviceModel'
export const DEVICE_BRAND_KEY = 'yunqizhouDeviceBrand'

/** When the user agreed to the privacy policy. */
export const CONSENT_KEY = 'yunqizhou_privacy_consent'
