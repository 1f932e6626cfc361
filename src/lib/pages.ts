/** What a page is, letter by letter. */
const FLAGS = {
  A: 'requiresAuth',
  G: 'guestAllowed',
  /** A tab root or an entry page: nothing to go back to. */
  M: 'isMain',
  /** The page draws its own back control. */
  O: 'ownBack',
  D: 'devOnly',
  /** Fetched in an idle moment, so that it opens without waiting for the network. */
  S: 'soon',
} as const

/**
 * A row of the page table. Parent and file are empty strings where the row gives none, and an
 * empty file means that the route's name is also the file's: Profile stands for "ProfilePage.vue",
 * whereas Mode names "ModeSelection" and so stands for "ModeSelectionPage.vue".
 */
export interface PageInfo {
  /**
   * A segment with a colon is a parameter and a question mark makes it optional: "/text-chat/:id?"
   * fits with or without an id, "/consultation-detail/:id" only with one.
   */
  path: string
  title: string
  /**
   * Keyed by the words in FLAGS, not by the letters. A flag that isn't set is absent rather than
   * false, so read it for truthiness and don't compare it with false.
   */
  flags: Partial<Record<(typeof FLAGS)[keyof typeof FLAGS], true>>
  /** Where "back" leads when the page was opened from outside. */
  parent: string
  /** The page's file without "Page.vue", where it isn't named like the route. */
  file: string
  /**
   * Present only on the rows built by the exams helper; the Exam row itself goes without it,
   * although it uses the same page file.
   */
  exams?: ExamsShown
}

/**
 * Tells apart the routes that share the one exam page file. As they all show the same component,
 * these values and the path and title are what differs between them.
 */
export interface ExamsShown {
  standaloneExam: true
  examView: 'public' | 'personalized'
  /**
   * ExamPersonalized passes none, so its key exists with the value undefined.
   */
  examFilter?: 'all' | 'timed' | 'paid' | 'daily' | 'member' | 'favorite'
}

/**
 * Builds a row from positional arguments, so a row that names a file must also give its flags and
 * parent. A row with neither flags nor parent, had it only a path and title, would get an empty
 * flags object and two empty strings.
 */
function page(path: string, title: string, flags = '', parent = '', file = ''): PageInfo {
  // Turns each letter into an entry: "AGMS" becomes requiresAuth, guestAllowed, isMain and soon,
  // all true. The order of the letters doesn't matter and a repeated one changes nothing. The cast
  // keeps the compiler from checking them, so use only letters that FLAGS holds; a new flag needs
  // its letter there first.
  const set = Object.fromEntries([...flags].map((letter) => [FLAGS[letter as keyof typeof FLAGS], true]))
  return { path, title, flags: set, parent, file }
}

/**
 * Gives the exam lists their common flags, parent and file, so that a change here reaches all of
 * them at once. The spread copies the plain row and adds what the shared page is to show.
 */
const exams = (
  path: string,
  title: string,
  examView: ExamsShown['examView'],
  examFilter?: ExamsShown['examFilter'],
): PageInfo => ({
  ...page(path, title, 'AGS', '/exam', 'Exam'),
  exams: { standaloneExam: true, examView, examFilter },
})

/** Every page of the app by the name of its route. A page's file is found by that name. */
export const PAGES = {
  Home: page('/', '云岐舟', 'M'),
  HomeDashboard: page('/home', '首页', 'AGMS'),
  Login: page('/login', '登录', 'MS'),
  Department: page('/department', '选择科室', 'AGS', '/consultation'),
  Symptom: page('/symptom', '选择病症', 'AGS', '/consultation'),
  DiseaseMode: page('/disease-mode', '选择病种模式', 'AGS', '/consultation'),
  DiseaseSelect: page('/disease-select', '选择病种', 'AGS', '/consultation'),
  PatientType: page('/patient-type', '选择病人类型', 'AGS', '/consultation'),
  PatientInfo: page('/patient-info', '患者信息', 'AGS', '/consultation'),
  Mode: page('/mode', '选择对话方式', 'AGS', '/consultation', 'ModeSelection'),
  MemberCustomPatient: page('/member/custom-patient', '自定义病种训练', 'A', '/consultation'),
  TextChat: page('/text-chat/:id?', '文字对话', 'AGOS', '/consultation'),
  VoiceChat: page('/voice-chat/:id?', '语音对话', 'AOS', '/consultation'),
  End: page('/end', '对话结束', 'AGS', '/consultation'),
  Privacy: page('/privacy', '隐私政策', 'S', '/', 'PrivacyPolicy'),
  Terms: page('/terms', '服务条款', 'S', '/', 'TermsOfService'),
  ConsultationHistory: page('/consultation-history', '场景记录', 'AGS', '/consultation'),
  ConsultationDetail: page('/consultation-detail/:id', '对话详情', 'AGS', '/consultation'),
  DemoReplay: page('/demo-replay/:consultationId', 'AI帮答', 'AO', '/consultation'),
  StructuredEmr: page('/structured-emr/:id', 'AI 电子病历', 'A', '/consultation'),
  Mine: page('/mine', '我的', 'AGMS'),
  Profile: page('/profile', '个人资料', 'AS', '/mine'),
  Statistics: page('/statistics', '场景对话统计', 'AS', '/mine'),
  Competence: page('/competence', '能力画像', 'AS', '/mine', 'CompetenceProfile'),
  Feedback: page('/feedback', '帮助与反馈', 'AGS', '/mine'),
  CustomerService: page('/customer-service', '联系客服', 'AG', '/mine'),
  Consultation: page('/consultation', '临床场景', 'AGMS'),
  MedicalCase: page('/medical-case', '病历', 'AGMS'),
  Exam: page('/exam', '试卷', 'AGMS'),
  ExamList: exams('/exams/list', '试卷', 'public', 'all'),
  ExamTimed: exams('/exams/timed', '限时试卷', 'public', 'timed'),
  ExamPaid: exams('/exams/paid', '付费试卷', 'public', 'paid'),
  ExamDaily: exams('/exams/daily', '每日精练', 'public', 'daily'),
  ExamMember: exams('/exams/member', '会员每日一练', 'public', 'member'),
  ExamFavorite: exams('/exams/favorite', '试卷收藏', 'public', 'favorite'),
  ExamPersonalized: exams('/exams/personalized', '个性化试卷', 'personalized'),
  ExamPractice: page('/exams/practice', '刷题', 'AGS', '/exam', 'QuestionBankPractice'),
  ExamMemorize: page('/exams/memorize', '背题模式', 'AG', '/exam', 'QuestionBankMemorize'),
  ExamTags: page('/exams/tags', '标签刷题', 'AGS', '/exam', 'QuestionBankTags'),
  MedicalQcPractice: page('/exams/medical-qc', '病历质控练习', 'A', '/exam'),
  ConsultationEvalDetail: page('/consultation-eval-detail', '对话水平详情', 'AGS', '/consultation'),
  MedicalCaseDetail: page('/medical-case-detail/:id', '病历详情', 'AGS', '/medical-case'),
  MedicalCaseEvalDetail: page('/medical-case-eval-detail', '病历评价详情', 'AGS', '/medical-case'),
  ExamDetail: page('/exam-detail', '试卷详情', 'AGS', '/exam'),
  ExamSubmissionDetail: page('/exam-submission-detail/:id', '答题详情', 'AGS', '/exam'),
  Market: page('/market', '集市', 'AGM'),
  MarketProductDetail: page('/market/product/:id', '商品详情', 'AG', '/market'),
  MarketCart: page('/market/cart', '购物车', 'A', '/market'),
  MarketCheckout: page('/market/checkout', '确认订单', 'A', '/market'),
  MarketPay: page('/market/pay/:id', '订单支付', 'A', '/market'),
  MarketOrders: page('/market/orders', '我的订单', 'A', '/market'),
  MarketOrderDetail: page('/market/order/:id', '订单详情', 'A', '/market/orders'),
  MarketAddresses: page('/market/addresses', '收货地址', 'A', '/market'),
  MarketAddressEditor: page('/market/address-editor', '编辑地址', 'A', '/market/addresses'),
  MembershipCenter: page('/membership', '会员中心', 'AG', '/mine'),
  MembershipPay: page('/membership/pay/:id', '会员支付', 'A', '/membership'),
  ExamPay: page('/exam/pay/:id', '试卷支付', 'A', '/exam'),
  MembershipOrders: page('/membership/orders', '开通记录', 'A', '/membership'),
  CreditCenter: page('/credits', '学分中心', 'AS', '/mine'),
  RankDetail: page('/rank', '段位详情', 'AS', '/credits'),
  Ranking: page('/ranking', '排行榜', 'AS', '/credits'),
  Honor: page('/honors', '荣誉墙', 'AS', '/credits'),
  Promotion: page('/promotion', '段位晋升', 'AS', '/credits'),
  Community: page('/community', '社区', 'AGMS'),
  NewsDetail: page('/community/news/:id', '资讯详情', 'AG', '/community'),
  PostDetail: page('/community/posts/:id', '讨论详情', 'AG', '/community'),
  PostComposer: page('/community/posts/new', '发布讨论', 'A', '/community'),
  AnnouncementDetail: page('/community/announcements/:id', '公告详情', 'AG', '/community'),
  MyAssessments: page('/my-assessments', '我的考核', 'AMS'),
  AssessmentTake: page('/assessment/:id/take', '参加考核', 'AOS', '/my-assessments'),
  AssessmentResult: page('/assessment/result/:id', '考核成绩', 'AS', '/my-assessments'),
  AssessmentSectionReview: page(
    '/assessment/result/:id/section/:sectionId',
    '环节详情',
    'AOS',
    '/my-assessments',
  ),
  NotificationCenter: page('/notifications', '消息中心', 'AS', '/mine'),
  AccountSettings: page('/settings/account', '账号管理', 'AS', '/mine'),
  SystemSettings: page('/settings/system', '系统设置', 'AS', '/mine'),
  BluetoothSettings: page('/settings/bluetooth', '蓝牙管理', 'A', '/settings/system'),
  NotificationSettings: page('/notification-settings', '通知管理', 'AS', '/settings/account'),
  PhoneVerify: page('/phone-verify', '号码认证', 'A', '/settings/account'),
  AIAssistant: page('/ai-assistant', '云岐舟 AI 助手', 'AS', '/home'),
  AgentMarket: page('/agents', '岐舟智能体', 'AS', '/home'),
  AgentRun: page('/agents/:code', '智能体', 'AS', '/agents'),
  AgentRuns: page('/agent-runs', '使用记录', 'AS', '/agents'),
  MyPatients: page('/my-patients', '我的患者', 'A', '/home'),
  PatientCasebook: page('/my-patients/:patientId', '病历本', 'A', '/my-patients'),
  VoiceEmrEntry: page('/voice-emr', 'AI录音写病历', 'A', '/home'),
  VoiceEmrRecord: page('/voice-emr/record', '录音写病历', 'AO', '/voice-emr'),
  VoiceEmrDoc: page('/voice-emr/doc/:docId', '病历文书', 'A', '/my-patients'),
  DevBleText: page('/dev/ble-text', '文字传输测试', 'AOD', '/settings/system', 'BleTextTest'),
  ExpertMyCoupons: page('/expert-services/my-coupons', '我的优惠券', 'AS', '/mine'),
  ExpertMyInvoices: page('/expert-services/my-invoices', '我的发票', 'AS', '/mine'),
  MyWallet: page('/my-wallet', '我的钱包', 'AS', '/mine'),
}

/**
 * The union of the route names, taken from the table itself, so a new row extends it without
 * further work. This relies on PAGES having no wide type of its own: declared as a record with
 * string keys, it would turn this into any string, and a misspelt page in the navigation tree
 * would compile.
 */
export type PageName = keyof typeof PAGES
