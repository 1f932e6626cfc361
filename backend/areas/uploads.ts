import type { Hono } from 'hono'
import type { ImageReply } from '@/api/community'
import { keepFile, refuse, reply, signedIn } from '../core'

const MOST_BYTES = 5 * 2 ** 20

/** Pictures that belong to posts, comments and feedback. */
export default function area(api: Hono) {
  api.post('/community/uploads/image', async (c) => {
    signedIn(c)
    const { file } = await c.req.parseBody()
    if (!(file instanceof File) || !/^image\/(png|jpe?g|gif|webp)$/.test(file.type))
      return refuse(400, '只能上传图片')
    if (file.size > MOST_BYTES) return refuse(413, '图片不能超过 5MB')
    const url = keepFile(new Uint8Array(await file.arrayBuffer()), file.type)
    return reply<ImageReply>(c, { success: true, url })
  })
}
