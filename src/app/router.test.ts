/*
 * Checks where each kind of visitor ends up and which title the document then has, by running the
 * real guard and route table. The visitor is described in localStorage, and the modules are
 * imported anew for each one, so open must fill the storage first. A last test counts routes and
 * flags, to catch a page or permission lost by accident.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const visitors = {
  nobody: {},
  guest: { user: { id: 'guest_1', type: 'guest' }, guestUserId: 'guest_1' },
  member: { user: { id: 'u1', type: 'user', expireTime: Date.now() + 1e9 } },
  expired: { user: { id: 'u1', type: 'user', expireTime: 1 } },
}

vi.mock('./BuildingPage.vue', () => ({ default: { template: '<p />' } }))

beforeEach(() => {
  vi.resetModules()
  localStorage.clear()
})

async function open(visitor: keyof typeof visitors, path: string, devMode = false) {
  // Strings are stored as they are and everything else as JSON, so guestUserId has no quotes
  // around it.
  for (const [key, value] of Object.entries(visitors[visitor]))
    localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value))
  if (devMode) localStorage.setItem('yqzDevMode', '1')
  // The swap has to come before the router is imported, because createRouter takes in the records
  // as soon as router.ts is evaluated. Both imports share one routes array, as no reset lies
  // between them.
  const { routes } = await import('./routes')
  // where a page leads matters here, not what it shows
  for (const route of routes) if (!route.redirect) Object.assign(route, { component: { template: '<p />' } })
  const { router } = await import('./router')
  await router.push(path)
  return [router.currentRoute.value.path, document.title]
}

const landing = ['/', '云岐舟 - 云岐舟']
const home = ['/home', '首页 - 云岐舟']
const training = ['/consultation', '临床场景 - 云岐舟']
const login = ['/login', '登录 - 云岐舟']
const page = (path: string, title: string) => [path, `${title} - 云岐舟`]

// An expired login differs only at the entrance: "/" ends it and shows the landing page, while
// "/home" still opens. A guest who asks for "/profile" is sent to the consultation tab.
it.each([
  // path, nobody, guest, signed in, expired
  ['/', landing, home, home, landing],
  ['/login', login, login, home, login],
  ['/home', landing, home, home, home],
  ['/mine', landing, page('/mine', '我的'), page('/mine', '我的'), page('/mine', '我的')],
  ['/profile', landing, training, page('/profile', '个人资料'), page('/profile', '个人资料')],
  ['/privacy', ...Array.from({ length: 4 }, () => page('/privacy', '隐私政策'))],
  ['/settings', landing, training, ...Array.from({ length: 2 }, () => page('/settings/account', '账号管理'))],
  ['/text-chat/17', landing, ...Array.from({ length: 3 }, () => page('/text-chat/17', '文字对话'))],
  [
    '/community/posts/new',
    landing,
    training,
    ...Array.from({ length: 2 }, () => page('/community/posts/new', '发布讨论')),
  ],
  [
    '/community/posts/42',
    landing,
    ...Array.from({ length: 3 }, () => page('/community/posts/42', '讨论详情')),
  ],
  [
    '/dev/ble-text',
    landing,
    training,
    ...Array.from({ length: 2 }, () => page('/settings/system', '系统设置')),
  ],
  ['/no/such/page', ...Array.from({ length: 4 }, () => ['/no/such/page', '云岐舟'])],
] as Array<[string, string[], string[], string[], string[]]>)('%s', async (path, ...expected) => {
  for (const [index, visitor] of (['nobody', 'guest', 'member', 'expired'] as const).entries()) {
    // beforeEach runs once per path, but four visitors take turns here, and each needs fresh
    // modules and storage. The visitor's name stands in both arrays so that a failure tells whose
    // row broke.
    vi.resetModules()
    localStorage.clear()
    expect([visitor, ...(await open(visitor, path))]).toEqual([visitor, ...(expected[index] ?? [])])
  }
})

it('opens developer pages in developer mode only', async () => {
  expect(await open('member', '/dev/ble-text', true)).toEqual(page('/dev/ble-text', '文字传输测试'))
})

it('keeps the whole table', async () => {
  const { routes } = await import('./routes')
  // Outside production routes.ts appends a route for each developer page, and these must not sway
  // the count. The nameless "/settings" redirect does count, since String(undefined) doesn't begin
  // with "Dev".
  const table = routes.filter((route) => !String(route.name).startsWith('Dev') || route.name === 'DevBleText')
  const count = (flag: string) => table.filter((route) => route.meta?.[flag]).length
  expect([table.length, ...['guestAllowed', 'isMain', 'ownBack', 'devOnly'].map(count)]).toEqual([
    92, 40, 10, 7, 1,
  ])
})
