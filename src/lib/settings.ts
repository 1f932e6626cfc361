// What differs between one operator of the app and the next.

/** The line under the login page. */
export const PRODUCT_LINE = '云岐舟'
export const FILING_NUMBER = 'ICP 备案号待登记'
export const FILING_REGISTRY = 'https://beian.miit.gov.cn/'

export const LOGO_URL = '/icon.svg'
export const TAGLINE = '在真实的临床里练本领'
export const SLOGAN = ['在这里，问错了可以再问一次；', '到了病床前，心里就多一分底。']

/** The site that tells about the app and offers the Android package. */
export const LANDING_URL = 'https://www.yunqizhou.example'

/** Chosen in advance in lists of organisations. */
export const DEFAULT_PROVINCE = '山西省'

/** The line that members dial from 我的. */
export const MEMBER_HOTLINE = '400-000-0000'

/** Named by the privacy policy. */
export const OPERATOR = {
  company: '（公司名称）',
  creditCode: '（统一社会信用代码）',
  address: '（注册地址）',
  officer: '（负责人姓名、职务）',
  phone: '（联系电话）',
  email: '（联系邮箱）',
}

/** Published privacy policies of the vendors whose SDKs the app carries. */
export const VENDOR_POLICIES = {
  jpush: 'https://www.jiguang.cn/license/privacy',
  xiaomi: 'https://privacy.mi.com/all/zh_CN/',
  huawei: 'https://consumer.huawei.com/cn/privacy/privacy-policy/',
  oppo: 'https://www.oppo.com/cn/privacy/',
  vivo: 'https://www.vivo.com.cn/about-vivo/privacy-policy',
  honor: 'https://www.honor.com/cn/privacy/privacy-policy/',
  meizu: 'https://www.meizu.com/legal.html',
}
