const LONGEST_SIDE = 1920
const SMALL_ENOUGH = 300 * 1024
const QUALITY = 0.8

/** Makes a photo small enough to send over a phone's network. Keeps what would gain nothing by it. */
export async function compress(file: File): Promise<File> {
  const type = file.type === 'image/png' ? 'image/png' : 'image/jpeg'
  if (file.size <= SMALL_ENOUGH || /gif|svg/.test(file.type)) return file
  const picture = await createImageBitmap(file).catch(() => undefined)
  if (!picture) return file
  const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, QUALITY))
  if (!content || content.size >= file.size) return file
  const name = type === 'image/png' ? file.name : file.name.replace(/\.\w+$/, '') + '.jpg'
  return new File([content], name, { type })
}
