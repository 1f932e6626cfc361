/*
 * Drives the profile page as one signed-in user: cutting and uploading an avatar, saving the basic
 * details, changing the password and asking for another organisation. The avatar tests feed in a
 * picture of four plain colours, then read sampled pixels back out of the upload that the backend
 * recorded, so a wrong cut shows as a wrong colour. The control fixture injects failures and
 * reports the requests received, while the other checks stay with what the page shows.
 */
import type { Page } from '@playwright/test'
import { expect, LIN, LIN_ID, pathOf, test } from './fixtures'
import { openLogin } from './login'

/** Red and green above, blue and white below. */
const QUADRANTS = { red: [255, 0, 0], green: [0, 255, 0], blue: [0, 0, 255], white: [255, 255, 255] }

async function chooseQuadrants(page: Page) {
  const picture = await page.evaluate((colours) => {
    const canvas = document.createElement('canvas')
    canvas.width = canvas.height = 1000
    const pen = canvas.getContext('2d')!
    // The place gives the cell: its remainder by 2 the column, and below 2 the top row. Blue has
    // place 2 and starts at x 0, y 500.
    colours.forEach((colour, place) => {
      pen.fillStyle = `rgb(${colour.join()})`
      pen.fillRect((place % 2) * 500, place < 2 ? 0 : 500, 500, 500)
    })
    return canvas.toDataURL('image/png')
  }, Object.values(QUADRANTS))
  const buffer = Buffer.from(picture.split(',')[1]!, 'base64')
  await page.locator('input[type=file]').setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer })
  await expect(page.getByRole('dialog', { name: '裁剪头像' })).toContainText('24%')
}

/** Side and colours of a picture; the places are shares of its side. */
const look = (page: Page, url: string, places: Array<[number, number]>) =>
  page.evaluate(
    async ([source, points]) => {
      const image = new Image()
      image.src = source
      await image.decode()
      const canvas = document.createElement('canvas')
      canvas.width = canvas.height = image.naturalWidth
      const pen = canvas.getContext('2d')!
      pen.drawImage(image, 0, 0)
      const side = image.naturalWidth
      // Shares become pixels, 0.3 of 200 being 60, and alpha is dropped. Each channel then snaps
      // to the nearest multiple of 51, so 250 counts as 255 and 3 as 0.
      const colours = points.map(([x, y]) => [...pen.getImageData(x * side, y * side, 1, 1).data].slice(0, 3))
      // JPEG keeps colours only nearly
      return { side, colours: colours.map((colour) => colour.map((part) => Math.round(part / 51) * 51)) }
    },
    [url, places] as const,
  )

test('cuts the avatar out where the ring stands, and smaller when it takes too much', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await page.goto('/profile')
  const sent = async () => {
    // Waiting starts before the click, since a quick answer could otherwise pass unseen. Earlier
    // uploads stay in the record, hence the last one is read.
    const done = page.waitForResponse('**/user/avatar/*')
    await page.getByRole('button', { name: '确认裁剪' }).click()
    await done
    const { body } = (await control.requests(`/user/avatar/${LIN_ID}`)).at(-1)!
    const { avatar } = body as { avatar: string }
    expect(avatar).toMatch(/^data:image\/jpeg;base64,/)
    return avatar
  }
  const { red, green, blue, white } = QUADRANTS

  await chooseQuadrants(page)
  // Rows outside and columns inside give the points in the order of the quadrants: top left, top
  // right, bottom left, bottom right.
  const corners = [0.3, 0.7].flatMap((y) => [0.3, 0.7].map((x): [number, number] => [x, y]))
  // The fifth point is 4 px from the top and left edges, outside the ring. JPEG has no
  // transparency, so what was left empty is expected as black.
  expect(await look(page, await sent(), [...corners, [0.02, 0.02]])).toEqual({
    side: 200,
    colours: [red, green, blue, white, [0, 0, 0]],
  })
  await expect(page.getByText('头像更新成功')).toBeVisible()
  await expect(page.getByRole('img', { name: '头像' })).toBeVisible()

  await chooseQuadrants(page)
  const box = (await page.getByRole('dialog').locator('img').boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  await page.mouse.move(x, y)
  await page.mouse.down()
  // At 24% the picture is 240 px wide and reaches 120 px from its middle; moving it 60 px left
  // leaves 60 on the right. The point at 0.95 lies beyond that and is black.
  await page.mouse.move(x - 60, y + 60, { steps: 3 })
  await page.mouse.up()
  // the middle shows what lay up and to the right, and the picture ends 60 px from there
  const dragged = await look(page, await sent(), [
    [0.5, 0.5],
    [0.5, 0.3],
    [0.95, 0.5],
    [0.15, 0.7],
  ])
  expect(dragged).toEqual({ side: 200, colours: [green, green, [0, 0, 0], red] })

  // Pads the data URL of a 200 px canvas by two million characters, so the page finds it too large
  // and has to try a smaller one. The 1000 px canvas of the test picture and the 140 px result
  // keep their true length.
  await page.evaluate(() => {
    const { toDataURL } = HTMLCanvasElement.prototype
    HTMLCanvasElement.prototype.toDataURL = function (...how) {
      return toDataURL.apply(this, how) + (this.width === 200 ? 'A'.repeat(2_000_000) : '')
    }
  })
  await chooseQuadrants(page)
  expect(await look(page, await sent(), [[0.3, 0.3]])).toEqual({ side: 140, colours: [red] })
})

test('a picture that can’t be read closes the cropper, and a lost upload brings the old avatar back', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await page.goto('/profile')
  const said: string[] = []
  // Playwright leaves a dialog open once a listener exists, and the page stands still until the
  // listener answers it.
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  const picker = page.locator('input[type=file]')
  await picker.setInputFiles({ name: 'a.gif', mimeType: 'image/gif', buffer: Buffer.from('GIF89a') })
  await expect(page.getByText('请选择 JPG 或 PNG 格式的图片')).toBeVisible()
  // The type is accepted here but the bytes are no picture, so this failure comes later than the
  // one above, while decoding.
  await picker.setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('broken') })
  await expect.poll(() => said).toEqual(['裁剪失败，请重试'])
  await expect(page.getByRole('dialog')).toBeHidden()

  await control.fault({ path: `/user/avatar/${LIN_ID}`, status: 500, body: {} })
  await chooseQuadrants(page)
  await page.getByRole('button', { name: '确认裁剪' }).click()
  await expect(page.getByText('头像上传失败')).toBeVisible()
  await expect(page.getByRole('button', { name: '上传头像' })).toBeVisible()
  await expect(page.getByRole('img', { name: '头像' })).toBeHidden()
})

test('saves the profile, and says when it is somebody else’s', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/profile')
  const save = page.getByRole('button', { name: '保存修改' })
  await page.getByLabel('姓名').fill('  ')
  await expect(save).toBeDisabled()
  await page.getByLabel('姓名').fill(' 林远 ')
  await page.getByLabel('用户名').fill('zhouxiaohe')
  // Blanks inside the number must not hide that this username and number already belong together
  // to another account.
  await page.getByLabel('手机号').fill('138 0000 0002')
  await save.click()
  const fault = page.getByText('用户名和手机号组合已存在')
  await expect(fault).toBeInViewport()
  await page.getByRole('tab', { name: '修改密码' }).click()
  await expect(fault).toBeVisible()

  await page.getByRole('tab', { name: '基本信息' }).click()
  await page.getByLabel('用户名').fill('linyuan')
  await page.getByLabel('手机号').fill('13912345678')
  await save.click()
  await expect(page.getByRole('dialog')).toContainText('您的个人信息已更新')
  await page.getByRole('button', { name: '知道了' }).click()
  await expect.poll(() => pathOf(page)).toBe('/mine')
  await expect(page.getByRole('heading', { name: '林远', exact: true })).toBeVisible()
})

test('a new password pasted with a blank at its end opens the account at the next login', async ({
  page,
  as,
}) => {
  await as(LIN)
  await page.goto('/profile')
  await page.getByRole('tab', { name: '修改密码' }).click()
  const change = page.getByRole('button', { name: '修改密码' })
  await page.getByLabel('原密码').fill('Yqz2026demo')
  // Ends in a blank and a zero-width space. The confirmation that succeeds below ends in the blank
  // alone and still has to match, and the login uses neither.
  await page.getByLabel('新密码', { exact: true }).fill('Fresh-2026 \u200B')
  await page.getByLabel('确认新密码').fill('Fresh-2027')
  await change.click()
  await expect(page.getByText('两次输入的密码不一致')).toBeVisible()
  await page.getByLabel('确认新密码').fill('Fresh-2026 ')
  await change.click()
  await expect(page.getByRole('dialog')).toContainText('密码修改成功')

  await page.evaluate(() => localStorage.clear())
  const login = await openLogin(page)
  await page.getByLabel('手机号').fill(LIN)
  await page.getByLabel('密码', { exact: true }).fill('Fresh-2026')
  await login.answer()
  await login.agree()
  await login.send('登录')
  await expect.poll(() => pathOf(page)).toBe('/home')
})

test('asks for another organisation once, and says where the request stands', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await page.goto('/profile')
  await expect(page.getByText('上次申请未通过')).toBeVisible()
  const ask = page.getByRole('button', { name: '申请变更' })
  await ask.click()
  const sheet = page.getByRole('dialog', { name: '申请变更' })
  const send = sheet.getByRole('button', { name: '提交申请' })
  await expect(send).toBeDisabled()
  const target = sheet.getByLabel('目标机构')
  await target.selectOption({ label: '云岐医学院附属医院' })
  const ticked = sheet.locator('[aria-pressed=true]')
  await expect(ticked).toHaveText([/内科/, /心内科/])

  // the same two the other way round
  await ticked.first().click()
  await expect(ticked).toHaveCount(1)
  // Ticking 内科 again puts it behind 心内科, so a comparison that minds the order would see a change
  // where there is none.
  await sheet.getByRole('button', { name: '🩺 内科' }).click()
  await send.click()
  await expect(page.getByText('机构与科室均未变化，请调整后再提交')).toBeVisible()
  expect(await control.requests('/user/org-change/apply')).toEqual([])

  await sheet.getByLabel('省份').selectOption('山西省')
  await sheet.getByLabel('城市').selectOption('太原市')
  await target.selectOption({ label: '汾河第一人民医院' })
  await send.click()
  await expect(page.getByRole('dialog', { name: '申请已提交' })).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).click()
  expect(pathOf(page)).toBe('/profile')
  const [{ body }] = await control.requests('/user/org-change/apply')
  expect(body).toEqual({ to_organization_id: 'org2' })
  // The second pass reloads first, so the pending request has to come from the backend and not
  // from the page's memory.
  for (const again of [false, true]) {
    if (again) await page.reload()
    await expect(page.getByText('申请变更为「汾河第一人民医院」')).toBeVisible()
    await expect(ask).toBeHidden()
  }
})
