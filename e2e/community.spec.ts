import type { Page } from '@playwright/test'
import { newAnnouncement } from '../backend/seed/community/announcements'
import { newPost } from '../backend/seed/community/posts'
import { expect, LIN, swipe, test } from './fixtures'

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
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (!/^\/api\/community\/.*\/(list|mine)$/.test(pathname)) return
    const { page: number, topic_type } = Object.fromEntries(searchParams)
    asked.push([pathname.split('/').slice(3).join(' '), number, topic_type].filter(Boolean).join(' '))
  })
  await control.world({ announcements: [newAnnouncement({ id: 'now', display_mode: 'modal' })] })
  await page.goto('/community')
  await page.getByRole('button', { name: '稍后查看' }).click()
  await page.waitForTimeout(500)
  expect(asked.toSorted()).toEqual([
    'announcements list 1',
    'news list 1',
    'posts list 1',
    'posts list 1 official',
  ])
  await page.reload()
  await expect(page.getByText('脓毒症第一小时')).toBeVisible()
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
  const entries = await page.evaluate(() => history.length)

  await control.world({ posts: [newPost({ id: 'fresh', title: '刚写的' })] })
  await swipe(page, 300, 0, 300)
  await expect(page.getByText('刚写的')).toBeInViewport()

  const chip = (name: string) => page.getByRole('button', { name, pressed: true })
  for (const name of ['官方', '我的']) {
    await swipe(page, 500, -150)
    await expect(chip(name)).toBeVisible()
  }
  expect(tab(page)).toBe('discussion')
  await swipe(page, 500, -150)
  await expect.poll(() => tab(page)).toBe('announcement')
  await lit(page, '公告')
  await swipe(page, 500, 150)
  await lit(page, '讨论')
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
  await control.fault({ path: '/community/news/list', status: 500 })
  await page.goto('/community')
  const retry = page.getByRole('button', { name: '重新加载' })
  await expect(retry).toBeVisible()
  await control.heal()
  await retry.click()
  const article = page.getByText('脓毒症第一小时')
  await expect(article).toBeVisible()
  await control.fault({ path: '*', status: 500 })
  await swipe(page, 300, 0, 300)
  await expect(page.getByText('刷新失败')).toBeVisible()
  await expect(article).toBeVisible()
  await control.heal()

  // ten cards don't fill a tall window
  await page.setViewportSize({ width: 390, height: 3000 })
  await page.reload()
  await expect(page.getByText('一人一句')).toBeInViewport()
})
