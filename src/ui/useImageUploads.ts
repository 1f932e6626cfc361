import { onScopeDispose, ref } from 'vue'
import { errorText } from '@/lib/reply'
import { showToast } from './toast'

export interface PickedImage {
  /** What the tile shows: the phone's own copy, or the address of a picture that was there before. */
  preview: string
  /** The address on the server; empty until it has arrived there. */
  url: string
  failed?: boolean
  file?: File
}

/** Sends pictures one after another. One that fails stays and can be tried again. */
export function useImageUploads(upload: (file: File) => Promise<string>) {
  const images = ref<PickedImage[]>([])
  let queue = Promise.resolve()
  let ended = false

  async function send(image: PickedImage) {
    if (ended || !image.file || !images.value.includes(image)) return
    try {
      image.url = await upload(image.file)
      if (!image.url) throw new Error('the reply carries no address')
    } catch (error) {
      image.failed = true
      if (!ended) showToast(errorText(error, `${image.file.name} 上传失败`), 'error')
    }
  }

  function enqueue(image: PickedImage) {
    image.failed = false
    queue = queue.then(() => send(image))
  }

  function add(files: File[]) {
    for (const file of files) {
      images.value.push({ preview: URL.createObjectURL(file), url: '', file })
      enqueue(images.value.at(-1)!)
    }
  }

  const release = (image: PickedImage) => image.file && URL.revokeObjectURL(image.preview)

  function remove(image: PickedImage) {
    images.value = images.value.filter((other) => other !== image)
    release(image)
  }

  onScopeDispose(() => {
    ended = true
    images.value.forEach(release)
  })

  return { images, add, remove, retry: enqueue }
}
