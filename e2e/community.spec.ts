/*
 * Walks through the community pages: lists changed by swiping, comments under a post, single
 * articles and the form for a new post. Tests seed their world through control, act on the page as
 * a visitor would, and then check the screen, the address or the requests sent. The hook empties
 * the announcements first, so a test that needs one puts it in itself. Faults set without a count
 * are lifted with heal() before the step that needs a working backend.
 */
import type { Page } from '@playwright/test'
import { newAnnouncement } from '../backend/seed/community/announcements'
import { newPost } from '../backend/seed/community/posts'
import { notification } from '../backend/seed/notifications'
import { expect, LIN, STUDENT, STUDENT_ID, swipe, test } from './fixtures'

/**
 * Reads the address and gives null when it has no tab parameter; lit checks what the navigation
 * marks, so the two can be compared separately.
 */
const tab = (page: Page) => new URL(page.url()).searchParams.get('tab')
const lit = (page: Page, name: string) =>
  expect(page.getByRole('navigation', { name: '社区' }).locator('[aria-current]')).toHaveText(name)

test.beforeEach(({ control }) => control.world({ assessments: [], announcements: [] }))

test('entering on news asks for its own pages and the neighbours’, and nothing else', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  const asked: string[] = []
  // Listening starts before the goto, or the first requests of the page would be missed.
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (!/^\/api\/community\/.*\/(list|mine)$/.test(pathname)) return
    const { page: number, topic_type } = Object.fromEntries(searchParams)
    // A call to /api/community/posts/list?page=1&topic_type=official becomes "posts list 1
    // official". Without a topic_type the filter drops the gap, leaving "posts list 1".
    asked.push([pathname.split('/').slice(3).join(' '), number, topic_type].filter(Boolean).join(' '))
  })
  await control.world({ announcements: [newAnnouncement({ id: 'now', display_mode: 'modal' })] })
  await page.goto('/community')
  await page.getByRole('button', { name: '稍后查看' }).click()
  // Gives a request too many the time to show up. The list is sorted below because the order of
  // arrival is not fixed.
  await page.waitForTimeout(500)
  expect(asked.toSorted()).toEqual([
    'announcements list 1',
    'news list 1',
    'posts list 1',
    'posts list 1 official',
  ])
  await page.reload()
  await expect(page.getByText('脓毒症第一小时')).toBeVisible()
  // A count of 0 would pass at once, before a dialog could open, so the announcement put off above
  // gets half a second to come back.
  await page.waitForTimeout(500)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('down pulls, sideways changes the category and then the list, and the app’s own swipe stays still', async ({
  page,
  as,
  control,
}) => {
  await control.world({ posts: [newPost({ id: 'mine', title: '我写的' })] })
  await as(LIN)
  await page.goto('/community?tab=discussion')
  await expect(page.getByText('我写的')).toHaveCount(1)
  // Compared again at the end: the swipes change the tab in the address, yet none may add a
  // history entry.
  const entries = await page.evaluate(() => history.length)

  // The page loaded its list before this post existed, so seeing it shows that the pull fetched
  // again.
  await control.world({ posts: [newPost({ id: 'fresh', title: '刚写的' })] })
  await swipe(page, 300, 0, 300)
  await expect(page.getByText('刚写的')).toBeInViewport()

  const chip = (name: string) => page.getByRole('button', { name, pressed: true })
  // From the first category, -150 goes one step on. Both remaining categories must be used up
  // before a third swipe leaves the tab.
  for (const name of ['官方', '我的']) {
    await swipe(page, 500, -150)
    await expect(chip(name)).toBeVisible()
  }
  expect(tab(page)).toBe('discussion')
  await swipe(page, 500, -150)
  await expect.poll(() => tab(page)).toBe('announcement')
  await lit(page, '公告')
  // a list takes a swipe once it has come to rest
  await expect(page.getByText('暂无公告', { exact: true })).toBeInViewport({ ratio: 1 })
  await swipe(page, 500, 150)
  await lit(page, '讨论')
  // Coming back lands on the category that was left, not on the first one.
  await expect(chip('我的')).toBeVisible()
  await page.waitForTimeout(500)
  expect(await page.evaluate(() => history.length)).toBe(entries)
})

test('a list keeps what it had while the network is away, and goes on by itself to fill its page', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await control.fault({ path: '/community/*', status: 500 })
  await page.goto('/community')
  const retry = page.getByRole('button', { name: '重新加载' })
  await expect(retry).toBeVisible()
  await control.heal()
  await retry.click()
  const article = page.getByText('脓毒症第一小时')
  await expect(article).toBeVisible()
  // the next list had failed as well
  await swipe(page, 500, -150)
  // No 重新加载 is pressed here: with the fault lifted, moving to the list has to be enough to load
  // it.
  await expect(page.getByText('本周话题')).toBeInViewport()
  await swipe(page, 500, 150)
  await expect(article).toBeInViewport()
  await control.fault({ path: '*', status: 500 })
  // while the lists still slide into place, a pull counts for nothing
  await expect(async () => {
    // The short timeout lets toPass repeat the pull soon when one was ignored, instead of waiting
    // long for a message that won't come.
    await swipe(page, 300, 0, 300)
    await expect(page.getByText('刷新失败')).toBeVisible({ timeout: 2000 })
  }).toPass()
  await expect(article).toBeVisible()
  await control.heal()

  // ten cards don't fill a tall window
  await page.setViewportSize({ width: 390, height: 3000 })
  await page.reload()
  await expect(page.getByText('一人一句')).toBeInViewport()
})

/**
 * The given fields come last and win: said('c10') has no root and stands by itself, while
 * said('a1', { root_id: 'c10' }) is an answer below it.
 */
const said = (id: string, fields = {}) => ({
  id,
  parent: '/community/posts/talk',
  root_id: null,
  reply_to_user: null,
  author_id: STUDENT_ID,
  author_type: 'user',
  content: `第${id}句`,
  images: [],
  created_at: '2026-01-05T08:00:00Z',
  likers: [],
  ...fields,
})

test('a comment on page 6 is found from its notice, opened and marked', async ({ page, as, control }) => {
  const answers = [1, 2, 3, 4].map((answer) => said(`a${answer}`, { root_id: 'c10' }))
  await control.world({
    posts: [newPost({ id: 'talk' })],
    comments: [...Array.from({ length: 125 }, (_, index) => said(`c${index + 1}`)), ...answers],
    notifications: [
      notification({
        id: 'n1',
        title: '您的讨论有新评论',
        notification_type: 'community_post_new_comment',
        extras: { post_id: 'talk', comment_id: 'c10' },
      }),
    ],
  })
  await as(LIN)
  await page.goto('/notifications')
  await page.getByText('您的讨论有新评论').click()
  // The characters around the id matter, since a bare c10 would also match c100 to c109. The
  // fourth answer is looked for inside this comment, so it must be opened as well as found.
  const found = page.locator('[aria-current=true]').filter({ hasText: '第c10句' })
  await expect(found).toBeInViewport()
  await expect(found).toContainText('第a4句')
})

test('a comment raises the counter by one, below the post and in the list, also when the comments fail to load', async ({
  page,
  as,
  control,
}) => {
  await control.world({
    posts: [newPost({ id: 'talk', title: '怎么看图' })],
    comments: [said('c1'), said('c2')],
  })
  await as(STUDENT)
  await page.goto('/community?tab=discussion')
  await page.getByText('怎么看图').click()
  const counter = page.getByRole('button', { name: /^评论，/ })
  // Serves a new comment and a reply, whose boxes differ in their placeholder. The dialog must be
  // gone before the counter is read, and count is the total expected afterwards: the two seeded
  // comments plus those written so far.
  async function write(text: string, count: number) {
    await page.getByPlaceholder('说点什么').or(page.getByPlaceholder('回复 @')).fill(text)
    await page.getByRole('button', { name: '发布' }).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await expect(counter).toHaveAccessibleName(`评论，${count}`)
  }
  await page.getByRole('button', { name: '写下你的评论' }).click()
  await write('学到了', 3)
  await page.getByRole('button', { name: '回复' }).last().click()
  await write('同意', 4)
  await expect(page.getByRole('heading', { name: '评论 4' })).toBeVisible()

  // Only GET fails, so the comments can't be read while sending one still works. The counter must
  // then go from 4 to 5 without a loaded list to count.
  await control.fault({ path: '/community/posts/talk/comments', method: 'GET', status: 500 })
  await page.reload()
  await page.getByRole('button', { name: '写下你的评论' }).click()
  await write('谢谢', 5)
  await control.heal()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByRole('link', { name: /怎么看图/ })).toContainText('💬 5')
})

test('markup from outside shows as text and harmless links', async ({ page, as, control }) => {
  // 末尾 stands last, so once it is visible the whole paragraph has been rendered and the checks for
  // what is absent mean something.
  const content =
    '<img src=x onerror="document.title=1">[点我](javascript:alert(1)) [指南](https://example.com) <form><input></form>末尾'
  await control.world({
    announcements: [newAnnouncement({ id: 'odd', content_blocks: [{ type: 'paragraph', content }] })],
  })
  await as(LIN)
  await page.goto('/community/announcements/odd')
  await expect(page.getByText('末尾')).toBeVisible()
  // One string demands exactly one link, so 点我 must not have become one as well.
  await expect(page.getByRole('link')).toHaveText('指南')
  await expect(page.getByRole('link')).toHaveAttribute('rel', /noopener/)
  await expect(page.locator('main').locator('form, input, [onerror]')).toHaveCount(0)
  // The onerror handler would set the title to 1, so the page's own title shows that it did not
  // run.
  await expect(page).toHaveTitle(/公告详情/)
})

test('only what is missing is called missing; anything else can be tried again', async ({
  page,
  as,
  control,
}) => {
  const announcement = newAnnouncement({ id: 'one', title: '要紧的事' })
  await control.world({ posts: [newPost({ id: 'one', title: '要紧的事' })], announcements: [announcement] })
  await as(LIN)
  await page.goto('/community/news/none')
  // a fresh article may need a moment
  await expect(page.getByText('资讯不存在或已下架')).toBeVisible()
  // The page asks three times in all before it calls the article missing.
  expect(await control.requests('/community/news/none')).toHaveLength(3)
  for (const kind of ['posts', 'announcements']) {
    await page.goto(`/community/${kind}/none`)
    await expect(page.getByText(/不存在或已/)).toBeVisible()
    // This record exists in the seeded world, so the message below stems from the failing call and
    // must differ from the one for a missing record.
    await control.fault({ path: `/community/${kind}/one`, status: 500 })
    await page.goto(`/community/${kind}/one`)
    await expect(page.getByText('加载失败，请检查网络后重试')).toBeVisible()
    await control.heal()
    // its answer to the read mark is still to come
    await control.fault({ path: '/community/announcements/one/read', delayMs: 20_000 })
    await page.getByRole('button', { name: '重新加载' }).click()
    await expect(page.getByRole('heading', { name: '要紧的事' })).toBeVisible()
  }
})

const PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)
/**
 * Both ends are included: pictures(5, 16) makes twelve files, 5.png to 16.png.
 */
const pictures = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => ({
    name: `${first + index}.png`,
    mimeType: 'image/png',
    // told apart by what follows the picture
    buffer: Buffer.concat([PNG, Buffer.from(`#${first + index}`)]),
  }))

test('a post carries the right pictures in the right order, though one was removed while a later one was uploading', async ({
  page,
  as,
}) => {
  await as(LIN)
  await page.goto('/community/posts/new')
  const input = page.locator('input[type=file]')
  const tiles = page.getByRole('button', { name: /^查看第 \d+ 张图片$/ })
  const publish = page.getByRole('button', { name: '发布', exact: true })
  await input.setInputFiles(pictures(1, 4))
  await expect(page.getByRole('button', { name: '删除' })).toHaveCount(4)

  // A promise runs its function at once, so release is the real one before any upload starts. The
  // route is set only after the first four pictures are in, and therefore holds just the later
  // ones.
  let release = () => {}
  const held = new Promise<void>((done) => (release = done))
  await page.route('**/uploads/image', async (route) => {
    await held
    await route.continue()
  })
  await input.setInputFiles(pictures(5, 16))
  // Four pictures are there and twelve more are chosen, but only five fit: nine is the limit, and
  // the file input disappears when it is reached.
  await expect(tiles).toHaveCount(9)
  await expect(input).toHaveCount(0)
  await page.getByLabel('正文').fill('四张旧的，五张新的')
  // nth counts from 0, so this removes picture 2 while 5 to 9 are still held. Publishing has to
  // wait for those.
  await page.getByRole('button', { name: '删除' }).nth(1).click()
  await expect(publish).toBeDisabled()
  release()
  await expect(page.getByText('上传中…')).toHaveCount(0)
  await page.getByRole('button', { name: '案例讨论' }).click()
  await publish.click()

  await expect(page.getByText('四张旧的，五张新的')).toBeVisible()
  expect(new URL(page.url()).pathname).toMatch(/^\/community\/posts\/post\d+$/)
  // Reads back the number behind the last # in each picture's bytes. Promise.all keeps the order
  // of the page, whichever reply comes first.
  const order = await page.locator('article img').evaluateAll((images) =>
    Promise.all(
      images.map(async (image) => {
        const reply = await fetch((image as HTMLImageElement).src)
        return (await reply.text()).split('#').at(-1)
      }),
    ),
  )
  expect(order.join(' ')).toBe('1 3 4 5 6 7 8 9')
})

test('what was written is asked about before it is lost', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/community?tab=discussion')
  await page.getByRole('link', { name: '发起讨论' }).click()
  await page.getByLabel('正文').fill('写到一半')
  // The answer is prepared before the click, because an open browser dialog holds the page until
  // it is answered. Awaiting it afterwards makes the test fail when no dialog appeared.
  const leave = async (answer: 'accept' | 'dismiss') => {
    const asked = page.waitForEvent('dialog').then((dialog) => dialog[answer]())
    await page.getByRole('button', { name: '返回' }).click()
    await asked
  }
  await leave('dismiss')
  await expect(page.getByLabel('正文')).toHaveValue('写到一半')
  await leave('accept')
  await expect.poll(() => tab(page)).toBe('discussion')
})
