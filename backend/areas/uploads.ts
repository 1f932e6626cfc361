/*
 * Takes one picture from a signed-in caller, refuses a non-file or an oversized one, and answers
 * with the URL that keepPicture gives for its bytes.
 */
import type { Hono } from 'hono'
import type { ImageReply } from '@/api/community'
import { MAX_IMAGE_MEGABYTES } from '../../src/lib/posts'
import { refuse, reply, signedIn } from '../core'
import { keepPicture } from '../model/communityPictures'

/** Pictures that belong to posts, comments and feedback. */
export default function area(api: Hono) {
  api.post('/community/uploads/image', async (c) => {
    const { id } = signedIn(c)
    const { file } = await c.req.parseBody()
    if (!(file instanceof File)) return refuse(400, '只能上传图片')
    if (file.size > MAX_IMAGE_MEGABYTES * 2 ** 20) return refuse(413, `图片不能超过 ${MAX_IMAGE_MEGABYTES}MB`)
    const url = keepPicture(id, new Uint8Array(await file.arrayBuffer()))
    // No URL from keepPicture ends in the same 400 as a field without a file.
    return url ? reply<ImageReply>(c, { success: true, url }) : refuse(400, '只能上传图片')
  })
}
