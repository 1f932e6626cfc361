/*
 * Lets people change their own profile, avatar and password. Each handler is wrapped by form,
 * which hands it the body and the context, and begins with self, so nothing is examined before the
 * caller is known to own the account. All checks come before the write, and they rely on decline
 * and refuse not returning: most calls have no return after them, and the code below would
 * otherwise go on to save.
 */
import type { Context, Hono } from 'hono'
import { dropFile, keepFile, mine, passwordFault, people, refuse, setPassword } from '../core'
import { check, checkPassword, checkPhone, checkUsername, decline, form, text, type Body } from './account'

const LONGEST_NAME = 30
const LARGEST_AVATAR = 1024 * 1024
const PICTURE = /^data:(image\/(?:jpeg|png));base64,/

const self = (c: Context) => mine(c, c.req.param('id')).user ?? refuse(401, '请先登录')

function update(body: Body, c: Context) {
  const person = self(c)
  // The defaults apply to fields left out, so a body with only a phone number keeps both names as
  // they are.
  const { name = person.username, display_name = person.display_name, phone = person.phone } = body
  // An empty phone number is stored as null, which keeps people without one from counting as
  // holders of the same number.
  const next = { username: text(name), display_name: text(display_name).trim(), phone: text(phone) || null }
  if (next.display_name.length > LONGEST_NAME) decline(`姓名不能超过 ${LONGEST_NAME} 个字`)
  // what stood before today's rules may stay
  if (next.username !== person.username) checkUsername(next.username)
  if (next.phone !== person.phone) checkPhone(next.phone ?? '')

  // The person's own row is left out, or saving an unchanged name would clash with itself.
  const others = people.all().filter(({ id }) => id !== person.id)
  const namesake = others.find(({ username }) => username === next.username)
  const holder = others.find((other) => next.phone && other.phone === next.phone)
  // Both matches being one and the same account is answered with a 409; a clash in one field, or
  // with two different accounts, falls through to the messages below.
  if (namesake && namesake === holder) return refuse(409, '用户名和手机号组合已存在')
  if (namesake) decline('用户名已被使用，请换一个')
  if (holder) decline('该手机号已绑定其他账号')
  people.change(person.id, (one) => Object.assign(one, next, { name: next.display_name || next.username }))
  return { message: '保存成功' }
}

function changeAvatar({ avatar }: Body, c: Context) {
  const person = self(c)
  // start is the whole matched prefix and type the media type inside it. Without a match both are
  // empty, and the empty type leads to the refusal below.
  const [start = '', type = ''] = PICTURE.exec(text(avatar)) ?? []
  const bytes = Buffer.from(text(avatar).slice(start.length), 'base64')
  if (!type || !bytes.length) decline('请上传 JPG 或 PNG 格式的图片')
  // Measures the decoded bytes, not the base64 text, which is about a third longer.
  if (bytes.length > LARGEST_AVATAR) decline('图片过大，请重新裁剪')
  people.change(person.id, (one) => (one.avatar = keepFile(bytes, type)))
  // person was read before the change, so this address is that of the previous picture. Dropping
  // it last means the profile already points to the new file.
  dropFile(person.avatar)
  return { message: '头像已更新' }
}

function changePassword({ old_password, new_password }: Body, c: Context) {
  const person = self(c)
  // The new password has to pass its own rules before the old one is even compared.
  checkPassword(text(new_password))
  check(passwordFault(person, text(old_password), '原密码不正确'))
  setPassword(person, text(new_password))
  return { message: '密码修改成功' }
}

export default function area(api: Hono) {
  api.put('/user/profile/:id', form(update))
  api.put('/user/avatar/:id', form(changeAvatar))
  api.post('/user/change-password/:id', form(changePassword))
}
