// What differs between one operator of the app and the next.

/** The line under the login page. */
export const PRODUCT_LINE = '云岐舟'
export const FILING_NUMBER = 'ICP 备案号待登记'
export const FILING_REGISTRY = 'https://beian.miit.gov.cn/'
