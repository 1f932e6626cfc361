/*
 * Holds the app's navigation as one tree of top tabs, pages and sub-tabs, and answers from it
 * which tab is lit, which sub-tab is open and where a tap or swipe leads. Lookups take a route's
 * name and its "tab" query value. For swipes the tree is flattened once, at load, into a list of
 * leaves, so the order of the children is also the order of swiping.
 */
import type { PageName } from './pages'

type Query = Record<string, string | null | (string | null)[]>

/** What the tree reads of a route. */
interface Place {
  name?: unknown
  query: Query
}

export interface NavNode {
  key: string
  label?: string
  /** "route": a page of its own; "query": a sub-tab of its parent's page. */
  nav?: 'route' | 'query'
  /**
   * Sub-tabs have none; flattening gives them the route of the page above.
   */
  route?: string
  query?: { tab: string }
  children?: NavNode[]
  /**
   * Swiping reads this from the root, where true would let a swipe cross from one top tab into the
   * next.
   */
  swipe?: boolean
}

export interface TopTab extends NavNode {
  label: string
  icon: string
  route: PageName
  /** The pages on which this tab is lit. */
  group: string[]
  badge?: 'unread'
}

/**
 * A place where a swipe can stop. The tabKey is that of the top tab above it, not the leaf's own
 * key.
 */
export interface TabLeaf {
  routeName: string
  tab?: string
  tabKey: string
}

/** Only real pages get in, but any string may be looked up. */
const names = (...pages: PageName[]): string[] => pages
const page = (key: string, label: string, route: PageName, children?: NavNode[]): NavNode => ({
  key,
  label,
  nav: 'route',
  route,
  children,
})
const subTab = (key: string, label: string, tab: string): NavNode => ({
  key,
  label,
  nav: 'query',
  query: { tab },
})

export const NAV_TREE: Omit<NavNode, 'children'> & { children: TopTab[] } = {
  key: 'root',
  // a swipe never leaves its top tab
  swipe: false,
  children: [
    {
      key: 'home',
      label: '首页',
      icon: '🏠',
      route: 'HomeDashboard',
      group: names('HomeDashboard', 'AIAssistant', 'AgentMarket', 'AgentRun', 'AgentRuns'),
    },
    {
      key: 'training',
      label: '训练',
      icon: '🎯',
      route: 'Consultation',
      children: [
        page('consultation', '临床场景', 'Consultation'),
        page('case', '病历书写', 'MedicalCase', [
          subTab('write', '书写病历', 'write'),
          subTab('history', '病历记录', 'history'),
        ]),
        page('exam', '智能题库', 'Exam'),
      ],
      // prettier-ignore
      group: names(
        'Consultation', 'Department', 'Symptom', 'PatientType', 'PatientInfo', 'Mode',
        'TextChat', 'VoiceChat', 'End', 'ConsultationHistory', 'ConsultationDetail',
        'ConsultationEvalDetail', 'StructuredEmr', 'DemoReplay',
        'MedicalCase', 'MedicalCaseDetail', 'MedicalCaseEvalDetail',
        'Exam', 'ExamDetail', 'ExamList', 'ExamTimed', 'ExamPaid', 'ExamDaily', 'ExamFavorite',
        'ExamPersonalized', 'ExamPractice', 'ExamTags',
      ),
    },
    {
      key: 'assessment',
      label: '考核',
      icon: '🏆',
      route: 'MyAssessments',
      group: names('MyAssessments', 'AssessmentTake', 'AssessmentResult'),
    },
    {
      key: 'community',
      label: '社区',
      icon: '🌱',
      route: 'Community',
      children: [
        subTab('news', '资讯', 'news'),
        subTab('discuss', '讨论', 'discussion'),
        page('market', '集市', 'Market'),
        subTab('notice', '公告', 'announcement'),
      ],
      // prettier-ignore
      group: names(
        'Community', 'NewsDetail', 'PostDetail', 'AnnouncementDetail', 'PostComposer',
        'Market', 'MarketProductDetail', 'MarketCart', 'MarketCheckout', 'MarketPay',
        'MarketOrders', 'MarketOrderDetail', 'MarketAddresses', 'MarketAddressEditor',
      ),
    },
    {
      key: 'mine',
      label: '我的',
      icon: '👤',
      route: 'Mine',
      badge: 'unread',
      // prettier-ignore
      group: names(
        'Mine', 'Profile', 'Statistics', 'Feedback', 'NotificationSettings', 'AccountSettings',
        'SystemSettings', 'BluetoothSettings', 'NotificationCenter', 'MyWallet', 'Competence',
        'CustomerService', 'CreditCenter', 'RankDetail', 'Ranking', 'Honor', 'Promotion',
        'ExpertMyCoupons', 'ExpertMyInvoices',
        'MembershipCenter', 'MembershipPay', 'MembershipOrders',
      ),
    },
  ],
}

/** Pages without the bottom tab bar. */
// prettier-ignore
export const TAB_HIDDEN_ROUTES = names(
  'Home', 'Login', 'TextChat', 'VoiceChat', 'End', 'AssessmentTake', 'AssessmentResult', 'Promotion',
  'ExamPractice', 'MedicalQcPractice', 'StructuredEmr', 'AgentRun', 'VoiceEmrRecord', 'DemoReplay',
  'NewsDetail', 'PostDetail', 'AnnouncementDetail', 'PostComposer',
)

export const NO_SWIPE_ROUTES = names('ExamPractice')

/**
 * Searches the whole subtree, so a top tab also matches pages that stand only among its children.
 */
const leadsTo = (node: NavNode, routeName: unknown): boolean =>
  node.route === routeName || (node.children ?? []).some((child) => leadsTo(child, routeName))

export const tabMatchesRoute = (tab: TopTab | null | undefined, routeName: unknown) =>
  tab && routeName ? tab.group.includes(String(routeName)) || leadsTo(tab, routeName) : false

/**
 * An unknown or absent tab value selects the first sub-tab; an empty list gives undefined.
 */
const selected = (subTabs: NavNode[] = [], tab: unknown) =>
  subTabs.find((node) => node.query && node.query.tab === tab) ?? subTabs[0]

/** From the top tab down to the sub-tab that is open; empty where no tab is lit. */
export function getTabPath({ name, query }: Place): NavNode[] {
  const top = NAV_TREE.children.find((tab) => tabMatchesRoute(tab, name))
  const children = top?.children ?? []
  const ownPage = children.find((child) => child.route === name)
  // A child with a route of its own wins, so "Market?tab=discussion" stays on the market.
  // Otherwise the query decides only where the first child is a sub-tab: PostDetail falls back to
  // the news, while Department stops at the training tab, whose first child is a page.
  const child = ownPage ?? (children[0]?.nav === 'query' ? selected(children, query.tab) : undefined)
  return [top, child, selected(child?.children, query.tab)].filter((node) => node !== undefined)
}

/** Where a tap on a sub-tab leads. */
export function getChildNavTarget(child: NavNode | null | undefined, route: Place) {
  if (!child) return null
  // The child's query comes last so that its tab replaces the present one, while other keys such
  // as a search text survive.
  if (child.nav === 'query') return { name: String(route.name), query: { ...route.query, ...child.query } }
  return { name: child.route }
}

function leavesOf(node: NavNode, tabKey: string, parentRoute = ''): TabLeaf[] {
  const routeName = node.route ?? parentRoute
  // A node with children is no leaf itself: MedicalCase yields only its "write" and "history"
  // leaves, both with its route.
  if (node.children) return node.children.flatMap((child) => leavesOf(child, tabKey, routeName))
  return [{ routeName, tab: node.query?.tab, tabKey }]
}

const leaves = NAV_TREE.children.flatMap((tab) => leavesOf(tab, tab.key))
export const getTabLeaves = () => leaves

export function findLeafIndex({ name, query }: Place) {
  const exact = leaves.findIndex((leaf) => leaf.routeName === name && leaf.tab === query.tab)
  // A page opened without a known tab counts as its first leaf, so a bare MedicalCase stands at
  // "write". A page that is no leaf gives -1.
  return exact >= 0 ? exact : leaves.findIndex((leaf) => leaf.routeName === name)
}

/** The page beside this one inside the same top tab: "left" leads to the next, "right" to the previous. */
export function getSwipeTarget(route: Place, direction: 'left' | 'right') {
  const index = findLeafIndex(route)
  const here = leaves[index]
  const next = leaves[index + (direction === 'left' ? 1 : -1)]
  // The check of the present leaf matters for index -1, where "left" would otherwise find leaf 0
  // and lead home from any detail page.
  if (!here || !next || (next.tabKey !== here.tabKey && !NAV_TREE.swipe)) return null
  const tab = next.tab ? { tab: next.tab } : {}
  // On the same page the rest of the query is kept; another page gets just its tab, so
  // "Market?category=3" does not carry the category into the community.
  return next.routeName === here.routeName
    ? { navType: 'query' as const, to: { name: next.routeName, query: { ...route.query, ...tab } } }
    : { navType: 'route' as const, to: { name: next.routeName, query: tab } }
}
