import { platform } from '@/platform'

const toDataAddress = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

/** The user holds a picture down to save it. In WeChat, many phones save none that the app holds. */
export async function showToSave(pictures: string[], hint: string) {
  const toShown = (picture: string) =>
    picture.startsWith('blob:')
      ? platform
          .readFile(picture)
          .then(toDataAddress)
          .catch(() => picture)
      : picture
  platform.pickers.previewImages(await Promise.all(pictures.map(toShown)), 0, hint)
}
