import type { Component } from 'vue'
import type { RouteRecordRaw } from 'vue-router'
import HomePage from '@/features/home/HomePage.vue'
import { soon, type LoadPage } from './pageLoading'

declare module 'vue-router' {
  interface RouteMeta {
    title?: string
    requiresAuth?: boolean
    guestAllowed?: boolean
    /** A tab root or an entry page: nothing to go back to. */
    isMain?: boolean
    /** The page draws its own back control. */
    ownBack?: boolean
    devOnly?: boolean
    /** The page begins with a dark header: the phone's clock turns light over it. */
    darkTop?: boolean
    /** Where "back" leads when the page was opened from outside. */
    parent?: string
    standaloneExam?: boolean
    examView?: 'public' | 'personalized'
    examFilter?: 'all' | 'timed' | 'paid' | 'daily' | 'member' | 'favorite'
  }
}

const FLAGS = {
  A: 'requiresAuth',
  G: 'guestAllowed',
  M: 'isMain',
  O: 'ownBack',
  D: 'devOnly',
} as const

/** One page: its address, name, title, flags by letter (see FLAGS), parent and component. */
function page(
  path: string,
  name: string,
  title: string,
  flags: string,
  parent: string,
  component: LoadPage | Component,
  more: object = {},
): RouteRecordRaw {
  const set = Object.fromEntries([...flags].map((letter) => [FLAGS[letter as keyof typeof FLAGS], true]))
  return { path, name, component, meta: { title, ...set, ...(parent && { parent }), ...more } }
}

/** Stands in for pages that are still to come. */
const building = () => import('./BuildingPage.vue')

const textChat = () => import('@/features/consultation/chat/TextChatPage.vue')

const wizardPages = () => import('@/features/consultation/wizard/pages')
const wizard = (name: keyof Awaited<ReturnType<typeof wizardPages>>) =>
  soon(() => wizardPages().then((pages) => pages[name]))

/** `soon` marks the pages that are fetched in idle time; the others come when they are first opened. */
export const routes: RouteRecordRaw[] = [
  page('/', 'Home', '云岐舟', 'M', '', HomePage, { darkTop: true }),
  page(
    '/home',
    'HomeDashboard',
    '首页',
    'AGM',
    '',
    soon(() => import('@/features/home/HomeDashboardPage.vue')),
  ),
  page(
    '/login',
    'Login',
    '登录',
    'M',
    '',
    soon(() => import('@/features/account/login/LoginPage.vue')),
    { darkTop: true },
  ),
  page('/department', 'Department', '选择科室', 'AG', '/consultation', wizard('DepartmentPage')),
  page('/symptom', 'Symptom', '选择病症', 'AG', '/consultation', wizard('SymptomPage')),
  page('/disease-mode', 'DiseaseMode', '选择病种模式', 'AG', '/consultation', wizard('DiseaseModePage')),
  page('/disease-select', 'DiseaseSelect', '选择病种', 'AG', '/consultation', wizard('DiseaseSelectPage')),
  page('/patient-type', 'PatientType', '选择病人类型', 'AG', '/consultation', wizard('PatientTypePage')),
  page('/patient-info', 'PatientInfo', '患者信息', 'AG', '/consultation', wizard('PatientInfoPage')),
  page('/mode', 'Mode', '选择对话方式', 'AG', '/consultation', wizard('ModeSelectionPage')),
  page('/member/custom-patient', 'MemberCustomPatient', '自定义病种训练', 'A', '/consultation', building),
  page('/text-chat/:id?', 'TextChat', '文字对话', 'AGO', '/consultation', soon(textChat)),
  page('/voice-chat/:id?', 'VoiceChat', '语音对话', 'AO', '/consultation', soon(textChat)),
  page(
    '/end',
    'End',
    '对话结束',
    'AG',
    '/consultation',
    soon(() => import('@/features/consultation/chat/EndPage.vue')),
  ),
  page(
    '/privacy',
    'Privacy',
    '隐私政策',
    '',
    '/',
    soon(() => import('@/features/account/legal/PrivacyPolicyPage.vue')),
  ),
  page(
    '/terms',
    'Terms',
    '服务条款',
    '',
    '/',
    soon(() => import('@/features/account/legal/TermsOfServicePage.vue')),
  ),
  page(
    '/consultation-history',
    'ConsultationHistory',
    '场景记录',
    'AG',
    '/consultation',
    soon(() => import('@/features/consultation/history/ConsultationHistoryPage.vue')),
  ),
  page(
    '/consultation-detail/:id',
    'ConsultationDetail',
    '对话详情',
    'AG',
    '/consultation',
    soon(() => import('@/features/consultation/detail/ConsultationDetailPage.vue')),
  ),
  page('/demo-replay/:consultationId', 'DemoReplay', 'AI帮答', 'AO', '/consultation', building),
  page('/structured-emr/:id', 'StructuredEmr', 'AI 电子病历', 'A', '/consultation', building),
  page(
    '/mine',
    'Mine',
    '我的',
    'AGM',
    '',
    soon(() => import('@/features/account/mine/MinePage.vue')),
  ),
  page('/profile', 'Profile', '个人资料', 'A', '/mine', soon(building)),
  page('/statistics', 'Statistics', '场景对话统计', 'A', '/mine', soon(building)),
  page('/competence', 'Competence', '能力画像', 'A', '/mine', soon(building)),
  page('/feedback', 'Feedback', '帮助与反馈', 'AG', '/mine', soon(building)),
  page('/customer-service', 'CustomerService', '联系客服', 'AG', '/mine', building),
  page(
    '/consultation',
    'Consultation',
    '临床场景',
    'AGM',
    '',
    soon(() => import('@/features/consultation/hub/ConsultationPage.vue')),
    { darkTop: true },
  ),
  page('/medical-case', 'MedicalCase', '病历', 'AGM', '', soon(building)),
  page('/exam', 'Exam', '试卷', 'AGM', '', soon(building)),
  page('/exams/list', 'ExamList', '试卷', 'AG', '/exam', soon(building), {
    standaloneExam: true,
    examView: 'public',
    examFilter: 'all',
  }),
  page('/exams/timed', 'ExamTimed', '限时试卷', 'AG', '/exam', soon(building), {
    standaloneExam: true,
    examView: 'public',
    examFilter: 'timed',
  }),
  page('/exams/paid', 'ExamPaid', '付费试卷', 'AG', '/exam', soon(building), {
    standaloneExam: true,
    examView: 'public',
    examFilter: 'paid',
  }),
  page('/exams/daily', 'ExamDaily', '每日精练', 'AG', '/exam', soon(building), {
    standaloneExam: true,
    examView: 'public',
    examFilter: 'daily',
  }),
  page('/exams/member', 'ExamMember', '会员每日一练', 'AG', '/exam', soon(building), {
    standaloneExam: true,
    examView: 'public',
    examFilter: 'member',
  }),
  page('/exams/favorite', 'ExamFavorite', '试卷收藏', 'AG', '/exam', soon(building), {
    standaloneExam: true,
    examView: 'public',
    examFilter: 'favorite',
  }),
  page('/exams/personalized', 'ExamPersonalized', '个性化试卷', 'AG', '/exam', soon(building), {
    standaloneExam: true,
    examView: 'personalized',
  }),
  page('/exams/practice', 'ExamPractice', '刷题', 'AG', '/exam', soon(building)),
  page('/exams/memorize', 'ExamMemorize', '背题模式', 'AG', '/exam', building),
  page('/exams/tags', 'ExamTags', '标签刷题', 'AG', '/exam', soon(building)),
  page('/exams/medical-qc', 'MedicalQcPractice', '病历质控练习', 'A', '/exam', building),
  page(
    '/consultation-eval-detail',
    'ConsultationEvalDetail',
    '对话水平详情',
    'AG',
    '/consultation',
    soon(building),
  ),
  page('/medical-case-detail/:id', 'MedicalCaseDetail', '病历详情', 'AG', '/medical-case', soon(building)),
  page(
    '/medical-case-eval-detail',
    'MedicalCaseEvalDetail',
    '病历评价详情',
    'AG',
    '/medical-case',
    soon(building),
  ),
  page('/exam-detail', 'ExamDetail', '试卷详情', 'AG', '/exam', soon(building)),
  page('/exam-submission-detail/:id', 'ExamSubmissionDetail', '答题详情', 'AG', '/exam', soon(building)),
  page('/market', 'Market', '集市', 'AGM', '', building),
  page('/market/product/:id', 'MarketProductDetail', '商品详情', 'AG', '/market', building),
  page('/market/cart', 'MarketCart', '购物车', 'A', '/market', building),
  page('/market/checkout', 'MarketCheckout', '确认订单', 'A', '/market', building),
  page('/market/pay/:id', 'MarketPay', '订单支付', 'A', '/market', building),
  page('/market/orders', 'MarketOrders', '我的订单', 'A', '/market', building),
  page('/market/order/:id', 'MarketOrderDetail', '订单详情', 'A', '/market/orders', building),
  page('/market/addresses', 'MarketAddresses', '收货地址', 'A', '/market', building),
  page('/market/address-editor', 'MarketAddressEditor', '编辑地址', 'A', '/market/addresses', building),
  page('/membership', 'MembershipCenter', '会员中心', 'AG', '/mine', building),
  page('/membership/pay/:id', 'MembershipPay', '会员支付', 'A', '/membership', building),
  page('/exam/pay/:id', 'ExamPay', '试卷支付', 'A', '/exam', building),
  page('/membership/orders', 'MembershipOrders', '开通记录', 'A', '/membership', building),
  page('/credits', 'CreditCenter', '学分中心', 'A', '/mine', soon(building)),
  page('/rank', 'RankDetail', '段位详情', 'A', '/credits', soon(building)),
  page('/ranking', 'Ranking', '排行榜', 'A', '/credits', soon(building)),
  page('/honors', 'Honor', '荣誉墙', 'A', '/credits', soon(building)),
  page('/promotion', 'Promotion', '段位晋升', 'A', '/credits', soon(building)),
  page('/community', 'Community', '社区', 'AGM', '', soon(building)),
  page('/community/news/:id', 'NewsDetail', '资讯详情', 'AG', '/community', building),
  page('/community/posts/:id', 'PostDetail', '讨论详情', 'AG', '/community', building),
  page('/community/posts/new', 'PostComposer', '发布讨论', 'A', '/community', building),
  page('/community/announcements/:id', 'AnnouncementDetail', '公告详情', 'AG', '/community', building),
  page('/my-assessments', 'MyAssessments', '我的考核', 'AM', '', soon(building)),
  page('/assessment/:id/take', 'AssessmentTake', '参加考核', 'A', '/my-assessments', soon(building)),
  page('/assessment/result/:id', 'AssessmentResult', '考核成绩', 'A', '/my-assessments', soon(building)),
  page(
    '/assessment/result/:id/section/:sectionId',
    'AssessmentSectionReview',
    '环节详情',
    'A',
    '/my-assessments',
    soon(building),
  ),
  page(
    '/notifications',
    'NotificationCenter',
    '消息中心',
    'A',
    '/mine',
    soon(() => import('@/notifications/NotificationCenterPage.vue')),
  ),
  { path: '/settings', redirect: '/settings/account' },
  page('/settings/account', 'AccountSettings', '账号管理', 'A', '/mine', soon(building)),
  page('/settings/system', 'SystemSettings', '系统设置', 'A', '/mine', soon(building)),
  page('/settings/bluetooth', 'BluetoothSettings', '蓝牙管理', 'A', '/settings/system', building),
  page(
    '/notification-settings',
    'NotificationSettings',
    '通知管理',
    'A',
    '/settings/account',
    soon(() => import('@/notifications/NotificationSettingsPage.vue')),
  ),
  page('/phone-verify', 'PhoneVerify', '号码认证', 'A', '/settings/account', building),
  page('/ai-assistant', 'AIAssistant', '云岐舟 AI 助手', 'A', '/home', soon(building)),
  page('/agents', 'AgentMarket', '岐舟智能体', 'A', '/home', soon(building)),
  page('/agents/:code', 'AgentRun', '智能体', 'A', '/agents', soon(building)),
  page('/agent-runs', 'AgentRuns', '使用记录', 'A', '/agents', soon(building)),
  page('/my-patients', 'MyPatients', '我的患者', 'A', '/home', building),
  page('/my-patients/:patientId', 'PatientCasebook', '病历本', 'A', '/my-patients', building),
  page('/voice-emr', 'VoiceEmrEntry', 'AI录音写病历', 'A', '/home', building),
  page('/voice-emr/record', 'VoiceEmrRecord', '录音写病历', 'AO', '/voice-emr', building),
  page('/voice-emr/doc/:docId', 'VoiceEmrDoc', '病历文书', 'A', '/my-patients', building),
  page('/dev/ble-text', 'DevBleText', '文字传输测试', 'AOD', '/settings/system', building),
  page('/expert-services/my-coupons', 'ExpertMyCoupons', '我的优惠券', 'A', '/mine', soon(building)),
  page('/expert-services/my-invoices', 'ExpertMyInvoices', '我的发票', 'A', '/mine', soon(building)),
  page('/my-wallet', 'MyWallet', '我的钱包', 'A', '/mine', soon(building)),
]

if (import.meta.env.MODE !== 'production') {
  const pages = import.meta.glob<{ default: Component }>('../features/dev/*Page.vue')
  for (const [file, load] of Object.entries(pages)) {
    const name = file.replace(/.*\/(\w+)Page\.vue$/, '$1')
    routes.push(page(`/dev/${name.toLowerCase()}`, `Dev${name}`, name, '', '/', load))
  }
}
