import { keepFile, table } from '../core'

/** Pictures that people have sent in. The id is the address. */
const pictures = table<{ id: string; user_id: string }>('communityPictures', () => [])

/** How files of each kind begin; what a name or a header says isn't asked. */
const BEGINNINGS: Array<[type: string, pattern: RegExp]> = [
  ['image/png', /^\x89PNG\r\n/],
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/gif', /^GIF8[79]a/],
  ['image/webp', /^RIFF[^]{4}WEBP/],
]

/** Keeps a picture and gives its address; null when it is none. */
export function keepPicture(userId: string, bytes: Uint8Array) {
  const start = String.fromCharCode(...bytes.subarray(0, 16))
  const [type] = BEGINNINGS.find(([, pattern]) => pattern.test(start)) ?? []
  return type ? pictures.add({ id: keepFile(bytes, type), user_id: userId }).id : null
}

export const ownsPicture = (userId: string, address: unknown) => pictures.get(address)?.user_id === userId
