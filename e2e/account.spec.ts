/*
 * Plays signing in, registering, resetting a password, the account page and signing out in a real
 * browser. The `control` fixture makes chosen backend calls fail or lag, and tells which requests
 * arrived; `as` sets who is using the page, and `openLogin` gives the helpers for captcha, consent
 * and sending. Faults are set just before the step that should meet them, since one with `times`
 * is used up by the first matching calls. Checks look both at what the user sees and at what was
 * really sent.
 */
import { playShell } from '../src/features/dev/shell/playShell'
import { expect, LIN, pathOf, test } from './fixtures'
import { openLogin } from './login'

const PASSWORD = 'Yqz2026demo'

test('signs in although the first call afterwards is told that the login has been replaced', async ({
  page,
  as,
  control,
}) => {
  // Installed before the app loads, so that its timers run on this clock and `runFor` below can
  // drive them.
  await page.clock.install()
  await as('nobody')
  const login = await openLogin(page)
  await page.getByLabel('手机号').fill(LIN)
  await page.getByLabel('密码', { exact: true }).fill(PASSWORD)
  await login.answer()
  await login.agree()
  // Set only after the form is open and filled in: it hits the first GET on any path, and an
  // earlier call would use it up.
  await control.fault({
    path: '*',
    method: 'GET',
    times: 1,
    status: 403,
    body: { detail: { code: 'FORCE_LOGOUT', message: '您的账号已在其他设备登录' } },
  })
  await login.send('登录')
  await expect.poll(() => pathOf(page)).toBe('/home')
  const refused = async () => (await control.requests()).filter(({ status }) => status === 403)
  // Waits until the refusal has really happened; without this the checks below could pass before
  // it.
  await expect.poll(async () => (await refused()).length).toBe(1)
  // Gives a delayed sign-out or redirect five seconds of page time to show itself.
  await page.clock.runFor(5000)
  expect(pathOf(page)).toBe('/home')
  expect(await page.evaluate(() => localStorage.getItem('loginToken'))).toBeTruthy()
  await expect(page.getByText('登录已失效')).toBeHidden()
})

test('shows every fault of a form at once and cleans what it sends', async ({ page, as, control }) => {
  await as('nobody')
  const login = await openLogin(page)
  // Nothing is filled in, so the four messages have to appear together after one attempt.
  await login.send('登录')
  for (const text of [
    '请输入有效的11位手机号',
    '请输入密码',
    '请输入4位图形验证码',
    '请先阅读并同意隐私政策和服务条款',
  ])
    await expect(page.getByText(text)).toBeVisible()

  await page.getByRole('tab', { name: '用户名登录' }).click()
  // The name starts with an invisible zero-width space, which must be gone from the request
  // checked below.
  await page.getByLabel('用户名').fill('\u200Blinzhiyuan')
  await page.getByLabel('密码', { exact: true }).fill(PASSWORD)
  await login.agree()
  // Three visible characters and a zero-width one have a length of four, yet must count as three
  // and be refused.
  await login.field.fill('ab3\u200B')
  await login.send('登录')
  await expect(page.getByText('请输入4位图形验证码')).toBeVisible()
  // The refusal has to come from the form itself: no login request may have gone out.
  expect(await control.requests('/user/login')).toEqual([])

  await login.answer()
  await login.send('登录')
  await expect.poll(() => pathOf(page)).toBe('/home')
  // The log was empty a moment ago, so the first entry is the login just sent.
  const [{ body }] = await control.requests('/user/login')
  expect(body).toMatchObject({ name: 'linzhiyuan', platform: 'web', client_channel: 'pc' })
  expect(body).not.toHaveProperty('phone')
})

test('a refusal comes with a fresh captcha and leaves the rest as typed', async ({ page, as, control }) => {
  await as('nobody')
  const login = await openLogin(page)
  await page.getByLabel('手机号').fill(LIN)
  await page.getByLabel('密码', { exact: true }).fill('Wrong2026')
  await login.agree()
  await login.answer()
  // Kept to tell the old captcha picture from the fresh one.
  const before = await login.picture.getAttribute('src')
  // Holds the fresh captcha back, so that a message shown ahead of it would be caught beside the
  // old picture.
  await control.fault({ path: '/captcha/generate', times: 1, delayMs: 400 })
  await login.send('登录')
  // Polls inside the page and returns message, picture and field from the same instant, the first
  // at which there is a message. Read one after another from outside, the picture could change in
  // between and hide a wrong order.
  const seen = await page.waitForFunction(() => {
    const message = document.querySelector('[role="status"] p')?.textContent
    const picture = document.querySelector<HTMLImageElement>('img[alt="验证码"]')?.src
    return (
      message && {
        message,
        picture,
        typed: document.querySelector<HTMLInputElement>('[name=captcha]')?.value,
      }
    )
  })
  const { message, picture, typed } = (await seen.jsonValue()) as Record<string, string>
  expect(message).toContain('手机号或密码不正确')
  expect(picture).not.toBe(before)
  expect(typed).toBe('')
  await expect(page.getByLabel('手机号')).toHaveValue(LIN)
  await expect(page.getByLabel('密码', { exact: true })).toHaveValue('Wrong2026')

  // Here the password isn't the obstacle: an account awaiting approval gets its own message.
  await page.getByLabel('手机号').fill('13800000005')
  await page.getByLabel('密码', { exact: true }).fill(PASSWORD)
  await login.answer()
  await login.send('登录')
  await expect(login.message).toHaveText('⏳您的账号正在审核中，请耐心等待')

  // A status made up for this test, to show that the server's own words are passed on.
  const unforeseen = { success: false, status: 'frozen', message: '账号已冻结' }
  await control.fault({ path: '/user/login', status: 200, body: unforeseen })
  await login.answer()
  await login.send('登录')
  await expect(login.message).toHaveText('❌账号已冻结')
})

test('each view has its own countdown, and time counts also while the phone sleeps', async ({
  page,
  as,
  control,
}) => {
  await as('nobody')
  // Makes registering ask for a texted code, so that this view has a countdown as well.
  await control.fault({
    path: '/sms/config',
    status: 200,
    body: { success: true, data: { register_required: true } },
  })
  await page.clock.install()
  await openLogin(page)
  // Matches both labels, so the same locator finds the button before, during and after a
  // countdown.
  const resend = page.locator('form button', { hasText: /^(获取验证码|\d+s)$/ })
  // The resting label has no number; its NaN becomes 0.
  const left = async () => Number.parseInt(await resend.innerText(), 10) || 0
  // Allows for the time the steps themselves take: `near(60)` accepts 53 to 60.
  const near = async (seconds: number) => {
    await expect.poll(left).toBeLessThanOrEqual(seconds)
    expect(await left()).toBeGreaterThan(seconds - 8)
  }
  await page.getByRole('button', { name: '验证码登录' }).click()
  await page.getByLabel('手机号').fill(LIN)
  await resend.click()
  await near(60)

  // Jumps ahead and fires due timers at most once, as after a sleep. A countdown that only counted
  // its ticks would lose hardly a second here.
  await page.clock.fastForward(20_000)
  await page.getByRole('tab', { name: '注册' }).click()
  await page.getByLabel('手机号').fill('13900000000')
  await resend.click()
  // A full minute again, although the login view has only about 40 seconds left.
  await near(60)

  await page.clock.fastForward(20_000)
  await page.getByRole('tab', { name: '登录', exact: true }).click()
  // Two jumps of 20 seconds have passed since the login view's code: 60 - 40 = 20.
  await near(20)
  await page.getByRole('button', { name: '忘记密码' }).click()
  await expect(page.getByLabel('手机号')).toHaveValue(LIN)
  await resend.click()
  // The third view starts its own minute, whatever the login view still has to wait.
  await near(60)

  await page.clock.fastForward(25_000)
  await page.getByRole('button', { name: '返回登录' }).click()
  // The login view had 20 seconds left and 25 have passed, so a code can be asked for again.
  await expect(resend).toHaveText('获取验证码')
  await page.getByRole('tab', { name: '注册' }).click()
  // Registering began its minute one jump later: 60 - 20 - 25 = 15.
  await near(15)
})

test('registers a normal user, who can then sign in', async ({ page, as, control }) => {
  await as('nobody')
  // what didn't come at first comes with the next step
  await control.fault({ path: '/organizations/list', times: 1, status: 500 })
  // Starts listening before the page opens, because a response that came earlier would be missed.
  const refused = page.waitForResponse('**/organizations/list')
  const login = await openLogin(page)
  // The single failure must be used up before going on, so that the next request for the list
  // succeeds.
  await refused
  await page.getByRole('tab', { name: '注册' }).click()
  await page.getByRole('tab', { name: '机构用户' }).click()
  await expect(page.getByLabel('所属省份')).toHaveValue('山西省')
  await page.getByLabel('所属地级市').selectOption('太原市')
  await page.getByLabel('所属机构').selectOption({ label: '云岐医学院附属医院' })
  await page.getByLabel('所属科室').click()
  await page.getByLabel('心内科').check()
  await expect(page.getByLabel('所属科室')).toHaveText('已选 1 个：心内科')
  // Going back after choosing a department: that choice must not slip into the request, as checked
  // below.
  await page.getByRole('tab', { name: '普通用户' }).click()

  await page.getByLabel('用户名').fill('newdoctor')
  await page.getByLabel('手机号').fill('13912345678')
  await page.getByLabel('密码', { exact: true }).fill('Abcdefg1')
  await page.getByLabel('确认密码').fill('Abcdefg1')
  await login.agree()

  // whoever reads the agreement first finds the form as it was
  await page.getByRole('link', { name: '《服务条款》' }).click()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByLabel('用户名')).toHaveValue('newdoctor')
  await expect(page.getByLabel('确认密码')).toHaveValue('Abcdefg1')

  // a phone short of memory drops the page, and secrets aren't stored
  await page.reload()
  await expect(page.getByLabel('用户名')).toHaveValue('newdoctor')
  // The name survives the reload, but the passwords have to be typed again.
  await expect(page.getByLabel('确认密码')).toHaveValue('')
  await page.getByLabel('密码', { exact: true }).fill('Abcdefg1')
  await page.getByLabel('确认密码').fill('Abcdefg1')

  await login.answer()
  // Listens before sending, since the new captcha may arrive while the message is still being
  // checked.
  const nextCaptcha = page.waitForResponse('**/captcha/generate')
  await login.send('注册')
  await expect(page.getByText('正在跳转到登录页')).toBeVisible()
  const [{ body }] = await control.requests('/user/register')
  // No code was asked for, so `sms_code` is sent as null rather than left out.
  expect(body).toMatchObject({ name: 'newdoctor', organization_id: 'org0', sms_code: null })
  expect(body).not.toHaveProperty('departments')
  expect(body).not.toHaveProperty('display_name')
  // The next answer must belong to the new picture, not to the one just used.
  await nextCaptcha

  await page.getByRole('tab', { name: '用户名登录' }).click()
  await page.getByLabel('用户名').fill('newdoctor')
  await page.getByLabel('密码', { exact: true }).fill('Abcdefg1')
  await login.answer()
  // Consent isn't given again on this view; the earlier tick has to be enough.
  await login.send('登录')
  await expect.poll(() => pathOf(page)).toBe('/home')
})

test('says why nobody can register while the organisations are missing, and takes two in a row', async ({
  page,
  as,
  control,
}) => {
  await as('nobody')
  // Without `times` the fault lasts, so asking for the list again fails too, until it is healed.
  await control.fault({ path: '/organizations/list', status: 500 })
  const login = await openLogin(page)
  await page.getByRole('tab', { name: '注册' }).click()
  // Fills in what both registrations need, captcha included. Consent is left out so that its
  // absence can be tested first.
  const fill = async (name: string, phone: string) => {
    await page.getByLabel('用户名').fill(name)
    await page.getByLabel('手机号').fill(phone)
    await page.getByLabel('密码', { exact: true }).fill('Abcdefg1')
    await page.getByLabel('确认密码').fill('Abcdefg1')
    await login.answer()
  }
  await fill('firstone', '13900000001')
  await login.send('注册')
  await expect(page.getByText('请先阅读并同意')).toBeVisible()
  await login.agree()
  // The message goes as soon as the box is ticked, without another attempt to send.
  await expect(page.getByText('请先阅读并同意')).toBeHidden()
  await login.send('注册')
  // Only now is the form itself complete, so the missing list is the reason that remains.
  await expect(login.message).toHaveText('❌机构列表加载失败，请检查网络后重试')

  // a list that is still on its way is waited for
  await control.heal()
  await control.fault({ path: '/organizations/list', delayMs: 1500 })
  // The form is sent again as it stands, without being filled in anew.
  await login.send('注册')
  await expect(page.getByRole('button', { name: '注册中...' })).toBeVisible()
  await expect(page.getByText('正在跳转到登录页')).toBeVisible()
  // The second registration starts without a reload, so nothing left from the first may block it.
  await page.getByRole('tab', { name: '注册' }).click()
  await fill('secondone', '13900000002')
  await login.send('注册')
  await expect(page.getByText('正在跳转到登录页')).toBeVisible()
})

test('a code that was asked for is remembered while somebody reads the legal texts', async ({ page, as }) => {
  await as('nobody')
  // Small enough for the login page to scroll, so that there is a position to lose.
  await page.setViewportSize({ width: 360, height: 640 })
  const login = await openLogin(page)
  await page.getByRole('button', { name: '验证码登录' }).click()
  await page.getByLabel('手机号').fill(LIN)
  const field = page.getByLabel('短信验证码')
  // Measured before the message appears, to show that it doesn't push the form down.
  const before = (await field.boundingBox())?.y
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(login.message).toContainText('验证码已发送')
  // Lets a late shift of the layout happen before measuring again.
  await page.waitForTimeout(500)
  expect((await field.boundingBox())?.y).toBe(before)

  // The login page scrolls in its own element, so the window's position would tell nothing.
  const scrolled = () => page.evaluate(() => document.querySelector('.login-page')?.scrollTop)
  await page.getByRole('link', { name: '《隐私政策》' }).scrollIntoViewIfNeeded()
  // Read after scrolling the link into view, because the click would otherwise scroll by itself
  // and change the place.
  const place = await scrolled()
  await page.getByRole('link', { name: '《隐私政策》' }).click()
  await page.getByRole('button', { name: '返回' }).click()
  // A running countdown shows that the request for a code wasn't forgotten on the way.
  await expect(page.getByRole('button', { name: /^\d+s$/ })).toBeDisabled()
  expect(await scrolled()).toBe(place)
})

test('resets a forgotten password with a texted code', async ({ page, as, control }) => {
  await as('nobody')
  const login = await openLogin(page)
  await page.getByRole('button', { name: '忘记密码' }).click()
  await page.getByLabel('手机号').fill(LIN)
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(login.message).toContainText('验证码已发送')
  // A wrong code first: it must be named as the fault and leave the new password as typed.
  await page.getByLabel('短信验证码').fill('000000')
  await page.getByLabel('新密码', { exact: true }).fill('Fresh-2026')
  await page.getByLabel('确认新密码').fill('Fresh-2026')
  await login.answer()
  await login.send('重置密码')
  await expect(login.message).toContainText('短信验证码不正确')
  await expect(page.getByLabel('新密码', { exact: true })).toHaveValue('Fresh-2026')

  // No second text is asked for, so the failed attempt must not have used up the real code.
  await page.getByLabel('短信验证码').fill(await control.sms(LIN))
  await login.answer()
  await login.send('重置密码')
  await expect(login.message).toHaveText('✅密码重置成功，请使用新密码登录')
  await expect(page.getByLabel('手机号')).toHaveValue(LIN)
  await page.getByLabel('密码', { exact: true }).fill('Fresh-2026')
  await login.agree()
  await login.answer()
  await login.send('登录')
  // Getting in with the new password proves that the change reached the backend.
  await expect.poll(() => pathOf(page)).toBe('/home')
})

test('我的 shows a user their own things, and what is unknown as unknown', async ({ page, as, control }) => {
  await as(LIN)
  await page.goto('/mine')
  const main = page.locator('main')
  for (const text of ['林知远', '云岐医学院附属医院', '3 张券 · 1260 积分', '续费'])
    await expect(main.getByText(text)).toBeVisible()
  await expect(page.getByRole('link', { name: '我的段位' })).toContainText('医师')

  // An empty phone number has to hide its row rather than show the icon with nothing beside it.
  await control.fault({ path: '/user/profile/*', status: 200, body: { success: true, data: { phone: '' } } })
  await page.reload()
  await expect(main.getByText('📱')).toBeHidden()

  // From here on every call fails. Unknown amounts must read "--", since a 0 would look like a
  // real balance.
  await control.fault({ path: '*', status: 500 })
  await page.reload()
  await expect(page.getByRole('link', { name: '钱包' })).toContainText('-- 张券 · -- 积分')
  // what is known stays true without the server
  for (const text of ['林知远', '续费', '专属客服']) await expect(main.getByText(text)).toBeVisible()
})

test('a guest finds the way in and asks the backend nothing', async ({ page, as, control }) => {
  await as('guest')
  await page.goto('/mine')
  await page.getByRole('button', { name: /VIP会员/ }).click()
  await expect(page.getByRole('dialog')).toContainText('注销账号管理')
  // Prefixes also cover paths with an id behind them. The whole log is searched, from opening the
  // page to the dialog.
  for (const path of ['/ranks', '/coupons', '/points', '/membership', '/user/profile'])
    expect((await control.requests()).filter((request) => request.path.startsWith(path))).toEqual([])
  expect(await page.evaluate(() => localStorage.getItem('yqz_home_streak'))).toBeNull()
  // Several buttons may carry this label, and a click needs exactly one.
  await page.getByRole('button', { name: '登录 / 注册', exact: true }).last().click()
  await expect.poll(() => pathOf(page)).toBe('/login')
})

test('signing out withdraws the device while the user is still known', async ({ page, as, control }) => {
  // Fetched outside the page, so that the test knows the id and token it later looks for in the
  // requests.
  const { user, loginToken } = await control.session({ phone: LIN })
  await as('nobody')
  // Runs before the page's own scripts on each load, so the app finds the played shell when it
  // starts.
  await page.addInitScript(playShell, 'android')
  await page.goto('/login')
  // Storage belongs to the site's origin, which is why a page of it had to be opened before
  // signing in by hand.
  await page.evaluate(
    ([person, token]) => {
      localStorage.setItem('user', JSON.stringify(person))
      localStorage.setItem('loginToken', token)
    },
    [user, loginToken] as const,
  )
  await page.goto('/mine')
  // The device must be registered first, or there would be nothing to withdraw.
  await expect.poll(async () => (await control.requests('/push/register')).length).toBe(1)

  // Saying no in the dialog has to leave the user signed in and on the same page.
  page.once('dialog', (dialog) => void dialog.dismiss())
  await page.getByRole('button', { name: '退出登录' }).click()
  expect(pathOf(page)).toBe('/mine')

  // Set before the click, because the dialog blocks the page until it is answered, and Playwright
  // dismisses it when nobody listens.
  page.once('dialog', (dialog) => void dialog.accept())
  await page.getByRole('button', { name: '退出登录' }).click()
  await expect.poll(() => pathOf(page)).toBe('/')
  const withdrawn = await control.requests('/push/unregister')
  // Exactly one withdrawal, still carrying the user's id and token and accepted with 200. Had the
  // storage been cleared first, the headers would be missing.
  expect(
    withdrawn.map(({ headers, status }) => [headers['x-user-id'], headers['x-login-token'], status]),
  ).toEqual([[user.id, loginToken, 200]])
  const kept = await page.evaluate(() => ['user', 'loginToken'].map((key) => localStorage.getItem(key)))
  expect(kept).toEqual([null, null])
  const headers = { 'X-User-ID': String(user.id), 'X-Login-Token': loginToken }
  // The old token is refused by the server too, so signing out did more than empty the browser's
  // storage.
  expect((await page.request.get(`/api/user/profile/${user.id}`, { headers })).status()).toBe(401)
  await page.goto('/mine')
  await expect.poll(() => pathOf(page)).toBe('/')
})
