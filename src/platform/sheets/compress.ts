import { readPicture } from '../surface'

/** Of a photo the longer side is limited. Of a long screenshot the shorter one is, as it must stay legible. */
const LONGER_SIDE = 1920
const SHORTER_SIDE = 1080
/** An iPhone's canvas holds little more, and stays empty beyond that. */
const MOST_PIXELS = 16_000_000
const SMALL_ENOUGH = 300 * 1024
const QUALITY = 0.8

/** Few browsers show such a photo. Some phones leave out its type, others its name's ending. */
export const isHeic = ({ type, name }: File) => /^image\/hei[cf]/i.test(type) || /\.hei[cf]$/i.test(name)

let last: Promise<unknown> = Promise.resolve()

/**
 * Makes a photo small enough to send over a phone's network. Keeps what would gain nothing by it. One after the
 * other: several at full size are more than some phones can hold.
 */
export function compress(file: File): Promise<File> {
  const made = last.then(() => shrink(file)).catch(() => file)
  last = made
  return made
}

function isTransparent(context: CanvasRenderingContext2D, { width, height }: HTMLCanvasElement) {
  const { data } = context.getImageData(0, 0, width, height)
  for (let alpha = 3; alpha < data.length; alpha += 4) if (data[alpha] !== 255) return true
  return false
}

export function drawnSize({ width, height }: { width: number; height: number }) {
  const scale = Math.min(
    1,
    Math.max(LONGER_SIDE / Math.max(width, height), SHORTER_SIDE / Math.min(width, height)),
    Math.sqrt(MOST_PIXELS / (width * height)),
  )
  return { width: Math.round(width * scale), height: Math.round(height * scale) }
}

async function shrink(file: File): Promise<File> {
  const mustChange = isHeic(file)
  if (!mustChange && (file.size <= SMALL_ENOUGH || /gif|svg/.test(file.type))) return file
  // No bitmap: the first Safari 15 turns that of an upright photo wrongly.
  const picture = await readPicture(file).catch(() => undefined)
  if (!picture) return file
  const canvas = document.createElement('canvas')
  Object.assign(canvas, drawnSize(picture))
  const context = canvas.getContext('2d')
  context?.drawImage(picture, 0, 0, canvas.width, canvas.height)
  // A JPEG would show as black what is transparent.
  const staysAsItIs = context && !mustChange && file.type !== 'image/jpeg' && isTransparent(context, canvas)
  const type = staysAsItIs ? file.type : 'image/jpeg'
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, QUALITY))
  if (!content || (!mustChange && content.size >= file.size)) return file
  // A browser writes a PNG in place of what it can't write.
  const extension = content.type.slice('image/'.length).replace('jpeg', 'jpg')
  return new File([content], `${file.name.replace(/\.\w+$/, '')}.${extension}`, { type: content.type })
}
