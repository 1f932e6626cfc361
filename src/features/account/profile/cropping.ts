/** A square through which the picture is seen, and the ring in its middle that cuts the avatar out. */
export const VIEW = 280
export const RING = 200
const MARGIN = (VIEW - RING) / 2

/** Where the picture's corner lies in the view, and how large its pixels are shown. */
export interface Framing {
  x: number
  y: number
  zoom: number
}

/** The middle of the picture, with a little more of it than the ring holds. */
export function firstFraming(width: number, height: number): Framing {
  const zoom = (RING / Math.min(width, height)) * 1.2
  return { zoom, x: (VIEW - width * zoom) / 2, y: (VIEW - height * zoom) / 2 }
}

/** What the slider offers. The first framing can always be found again, by steps as fine as it is small. */
export function zoomRange({ zoom }: Framing) {
  const min = Math.min(0.5, zoom)
  return { min, max: Math.max(3, zoom), step: min / 5 }
}

/** What the ring shows, as a JPEG whose corners stay black. */
export function cut(picture: HTMLImageElement, { x, y, zoom }: Framing, side: number, quality: number) {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = side
  const pen = canvas.getContext('2d')!
  pen.imageSmoothingQuality = 'high'
  pen.arc(side / 2, side / 2, side / 2, 0, 2 * Math.PI)
  pen.clip()
  pen.scale(side / RING, side / RING)
  const { naturalWidth, naturalHeight } = picture
  pen.drawImage(picture, x - MARGIN, y - MARGIN, naturalWidth * zoom, naturalHeight * zoom)
  return canvas.toDataURL('image/jpeg', quality)
}

/** A data URL is longer than the bytes it carries. */
const GROWTH = 1.37

/** Encodes ever more coarsely, and at last smaller, until the picture takes no more than so many bytes. */
export function fit(encode: (side: number, quality: number) => string, side: number, most: number) {
  const fits = (url: string) => url.length <= most * GROWTH
  let quality = 0.9
  let url = encode(side, quality)
  while (!fits(url) && quality > 0.3) url = encode(side, (quality -= 0.1))
  return fits(url) ? url : encode(Math.floor(side * 0.7), 0.8)
}
