import { platform } from '@/platform'

const toDataAddress = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

/** WeChat's browser saves only a picture that the user holds down, and on many phones none that the app holds. */
export async function showToSave(pictures: string[]) {
  const toShown = (picture: string) =>
    picture.startsWith('blob:')
      ? platform
          .readFile(picture)
          .then(toDataAddress)
          .catch(() => picture)
      : picture
  platform.pickers.previewImages(await Promise.all(pictures.map(toShown)), 0, '长按图片保存')
}
