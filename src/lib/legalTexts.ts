/*
 * Holds the privacy policy and the terms of service as plain data, made of sections with optional
 * lists, facts and SDK notices. Sections that the short privacy policy drops or rewords are
 * constants of their own, because it finds them in the full policy by object identity. Everything
 * is built once when the module loads, so the constants must stand before the documents that use
 * them.
 */
import { OPERATOR, VENDOR_POLICIES } from './settings'

/**
 * Only the heading and the text are required. The other parts are optional, so whatever displays a
 * section has to cope with their absence.
 */
export interface LegalSection {
  heading: string
  text: string
  items?: string[]
  /** Shown as label and value. */
  facts?: Array<[label: string, value: string]>
  sdks?: SdkNotice[]
  closing?: string
}

/**
 * One third-party SDK as users are told about it: who makes it, what it reads and why.
 */
export interface SdkNotice {
  name: string
  developer: string
  data: string
  purpose: string
  /** How the data is collected, where it isn't plain. */
  way?: string
  /**
   * Taken from VENDOR_POLICIES in the settings, so a changed policy address is corrected there and
   * not in this list.
   */
  policy: string
}

/**
 * The dates are display text, not Date values, and are kept by hand for each document. Changing a
 * section doesn't update them.
 */
export interface LegalDocument {
  title: string
  updated: string
  effective: string
  sections: LegalSection[]
}

/**
 * Shared by four of the push entries below. An SDK that starts to read something else needs a text
 * of its own, or the other three would change with it.
 */
const PUSH_DATA = '设备标识信息、网络状态信息'

/**
 * The list is shown to users as a disclosure, so it has to change whenever an SDK is added,
 * removed or reads different data. Only the first entry fills in `way`.
 */
const SDKS: SdkNotice[] = [
  {
    name: '极光推送 - JPush SDK - Android',
    developer: '深圳市和讯华谷信息技术有限公司',
    data: '设备标识信息（设备型号、系统版本、Android ID、OAID、MEID），网络与 Wi-Fi 信息（IP 地址、SSID、BSSID、MAC 地址、网络连接状态与类型）',
    purpose: '识别设备并建立推送连接，保障推送消息稳定送达',
    way: '在您同意本政策、SDK 完成初始化后，由 SDK 在设备端读取',
    policy: VENDOR_POLICIES.jpush,
  },
  {
    name: '小米推送',
    developer: '北京小米移动软件有限公司',
    data: '设备标识信息（设备型号、系统版本、OAID）、网络状态信息',
    purpose: '通过小米系统通道推送消息',
    policy: VENDOR_POLICIES.xiaomi,
  },
  {
    name: '华为推送 / 性能加速库',
    developer: '华为软件技术有限公司',
    data: '设备标识信息、应用性能与运行状态信息',
    purpose: '通过华为系统通道推送消息，提升应用运行性能',
    policy: VENDOR_POLICIES.huawei,
  },
  {
    name: 'OPPO PUSH 客户端SDK',
    developer: '广东欢太科技有限公司',
    data: PUSH_DATA,
    purpose: '通过 OPPO 系统通道推送消息',
    policy: VENDOR_POLICIES.oppo,
  },
  {
    name: 'vivo推送SDK',
    developer: '维沃移动通信有限公司',
    data: PUSH_DATA,
    purpose: '通过 vivo 系统通道推送消息',
    policy: VENDOR_POLICIES.vivo,
  },
  {
    name: '荣耀推送SDK',
    developer: '荣耀终端有限公司',
    data: PUSH_DATA,
    purpose: '通过荣耀系统通道推送消息',
    policy: VENDOR_POLICIES.honor,
  },
  {
    name: '魅族推送SDK',
    developer: '珠海市魅族通讯设备有限公司',
    data: PUSH_DATA,
    purpose: '通过魅族系统通道推送消息',
    policy: VENDOR_POLICIES.meizu,
  },
]

/**
 * The particulars come from OPERATOR, as do those in the contact section at the end of the policy,
 * so both places change together. This section lists six facts, the contact section four of them.
 */
const OPERATOR_SECTION: LegalSection = {
  heading: '运营者基本情况',
  text: '本平台由以下公司开发并运营，对您的个人信息处理活动承担责任：',
  facts: [
    ['公司名称', OPERATOR.company],
    ['统一社会信用代码', OPERATOR.creditCode],
    ['注册地址', OPERATOR.address],
    ['个人信息保护负责人', OPERATOR.officer],
    ['联系电话', OPERATOR.phone],
    ['联系邮箱', OPERATOR.email],
  ],
}

/**
 * The text tells users that these SDKs are initialised only after they agree to the policy, so
 * moving their start-up also touches what is promised here.
 */
const SDK_SECTION: LegalSection = {
  heading: '第三方 SDK 信息公示',
  text: '为保障消息推送的送达与应用性能，本平台接入了以下第三方 SDK。各 SDK 对信息的处理适用其开发者自己的隐私政策，且均在您同意本政策之后才会初始化。',
  sdks: SDKS,
}

/** Points to the SDK list, which stands in `policy`. */
const collected = (policy: string): LegalSection => ({
  heading: '信息收集',
  text: '为向您提供服务，我们会收集以下信息：',
  items: [
    '注册信息：您注册账号时填写的姓名、手机号码',
    '您在使用服务时主动提供的信息：对话内容、症状描述等',
    '使用记录：训练时间、训练时长等',
    `设备信息：设备型号、系统版本、设备标识符（如 Android ID、OAID）。推送 SDK 还会读取 Wi-Fi 信息（SSID、BSSID、MAC 地址）和网络连接状态，详见${policy}第 7 部分「第三方 SDK 信息公示」`,
  ],
})

/**
 * Kept in a constant so that the short policy can recognise this very object and swap it for one
 * that refers to the full policy. Calling collected() inline would give an object that the
 * comparison never matches.
 */
const COLLECTED = collected('本政策')

/**
 * The order of sections matters: the text on collected information sends readers to part 7, and
 * SDK_SECTION is the seventh entry. Inserting or moving a section before it means changing that
 * number in collected() as well. The short policy is derived from this list, so a new section
 * appears there too unless its filter leaves it out.
 */
export const PRIVACY_POLICY: LegalDocument = {
  title: '隐私政策',
  updated: '2026年6月20日',
  effective: '2026年6月20日',
  sections: [
    {
      heading: '引言',
      text: '云岐舟（以下简称“本平台”）由运营者开发并运营。我们尊重并保护所有用户的隐私，会按照本政策的说明使用和披露您的个人信息。请您在使用本平台前仔细阅读并理解本政策。',
    },
    OPERATOR_SECTION,
    COLLECTED,
    {
      heading: '信息使用',
      text: '我们将收集的信息用于以下目的：',
      items: [
        '提供、维护和改进我们的服务',
        '开发新的功能',
        '保障本平台和用户的安全',
        '履行法律法规规定的义务',
      ],
    },
    {
      heading: '信息保护',
      text: '我们采取合理的技术措施和管理措施保护您的个人信息，防止信息在未经授权的情况下被访问、使用或披露。',
    },
    {
      heading: '信息共享',
      text: '我们不会与第三方共享您的个人信息，但以下情形除外：',
      items: [
        '事先获得您的明确同意',
        '根据法律法规的规定或有权机关的要求',
        '为保护本平台和用户的合法权益所必需',
      ],
    },
    SDK_SECTION,
    {
      heading: '您的权利',
      text: '对于您的个人信息，您享有以下权利：',
      items: ['访问、更正或删除您的个人信息', '撤回您已经作出的同意', '要求限制处理，或反对处理您的个人信息'],
    },
    {
      heading: '联系我们',
      text: '如您对本政策有任何疑问、投诉或请求，可以通过应用内的“帮助与反馈”功能与我们联系，也可以直接联系个人信息保护负责人：',
      facts: [
        ['公司名称', OPERATOR.company],
        ['个人信息保护负责人', OPERATOR.officer],
        ['联系电话', OPERATOR.phone],
        ['联系邮箱', OPERATOR.email],
      ],
      closing: '我们一般会在十五个工作日内回复您。',
    },
  ],
}

/** The policy as the first start shows it: without the operator's particulars and the SDK list. */
export const PRIVACY_POLICY_SHORT: LegalDocument = {
  ...PRIVACY_POLICY,
  sections: PRIVACY_POLICY.sections
    .filter((section) => section !== OPERATOR_SECTION && section !== SDK_SECTION)
    .map((section) => (section === COLLECTED ? collected('完整版隐私政策') : section)),
}

/**
 * Stands apart from the privacy policy, with its own dates and no shared sections. Its contact
 * section names only the in-app feedback, so changes to OPERATOR don't reach this text.
 */
export const TERMS_OF_SERVICE: LegalDocument = {
  title: '服务条款',
  updated: '2025年10月23日',
  effective: '2025年10月23日',
  sections: [
    {
      heading: '服务说明',
      text: '云岐舟（以下简称“本平台”）是一个医学教育与培训平台，为医学生和医护人员提供临床场景下的标准化病人对话练习。本平台仅用于教育和培训，不提供真实的诊断或治疗建议。',
    },
    {
      heading: '用户注册与账号',
      text: '使用本平台的完整服务需要注册账号。您同意：',
      items: [
        '提供真实、准确的注册信息',
        '妥善保管账号和密码，并对账号下的一切行为负责',
        '不将账号转让或出借给他人使用',
      ],
    },
    {
      heading: '使用规则',
      text: '您在使用本平台时应当：',
      items: [
        '遵守中华人民共和国的法律法规',
        '不利用本平台从事任何违法活动',
        '不干扰或破坏本平台的正常运行',
        '尊重知识产权和他人的合法权益',
      ],
    },
    {
      heading: '服务内容',
      text: '本平台为您提供以下服务：',
      items: [
        '标准化病人临床场景对话',
        '文字和语音两种形式的场景训练',
        '病历书写与 AI 评价',
        '个性化试卷，以及学习与成长体系',
      ],
    },
    {
      heading: '免责声明',
      text: '请您知悉并理解：',
      items: [
        '本平台不提供真实的诊断、治疗或医疗建议',
        '平台上的所有内容仅供学习参考',
        '如有健康问题，请及时前往专业医疗机构就诊',
        '因使用本平台内容产生的后果，本平台不承担责任',
      ],
    },
    {
      heading: '知识产权',
      text: '本平台的所有内容均归本平台所有。未经许可，任何人不得复制、修改、传播或用于商业用途。',
    },
    {
      heading: '服务变更与终止',
      text: '本平台可以随时变更或终止服务，无需事先通知，并且对由此造成的损失不承担责任。',
    },
    {
      heading: '法律适用与争议解决',
      text: '本条款适用中华人民共和国法律。因本条款产生的争议，双方应先友好协商；协商不成的，提交本平台所在地人民法院处理。',
    },
    {
      heading: '联系我们',
      text: '如您对本条款有任何疑问，可以通过应用内的“帮助与反馈”功能与我们联系。',
    },
  ],
}
