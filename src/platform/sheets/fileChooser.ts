/*
 * Lets the user pick photos or a video through the browser's own file chooser and keeps them for
 * the page that asked. A pick first settles between camera and album, then opens the chooser, then
 * hands each file to `keepFile`. Leaving at either step rejects with `Cancelled`.
 */
import { Cancelled } from '../cancelled'
import { platform } from '../current'
import { device, isInWeChat } from '../device'
import { feedback } from '../feedback'
import { keepFile } from '../files'
import type { ImagePickerOptions, PickedFile } from '../pickers'
import { readPicture } from '../surface'
import { compress, isHeic } from './compress'

type Source = 'album' | 'camera'

interface Wanted {
  accept: string
  multiple?: boolean
  /** Only the camera will do. */
  camera: boolean
}

/**
 * Settles on the input's `change` or `cancel` event, and takes the input out of the document
 * either way.
 */
function chooseFiles({ accept, multiple = false, camera }: Wanted): Promise<File[]> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept, multiple })
  if (camera) input.setAttribute('capture', 'environment')
  // Some browsers tell only an input that stands in the document.
  input.hidden = true
  document.body.append(input)
  return new Promise<File[]>((resolve, reject) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => reject(new Cancelled('cancel')))
    input.click()
  }).finally(() => input.remove())
}

/** Chrome on Android answers a field for pictures or videos with the album alone, so there the user says which. */
async function wantsCamera(sources: Source[], camera: string): Promise<boolean> {
  if (!sources.includes('camera')) return false
  if (!sources.includes('album')) return true
  // Elsewhere the browser's chooser is opened without asking first.
  if (device.system().platform !== 'android' || isInWeChat()) return false
  // The camera is row 0, and -1 means that the user left.
  const chosen = await feedback.actionSheet([camera, '从相册选择'])
  if (chosen === -1) throw new Cancelled('cancel')
  return chosen === 0
}

const isReadable = (photo: File) =>
  readPicture(photo).then(
    () => true,
    () => false,
  )

/** Some phones take photos that their own browser can't read. */
async function leaveOutUnreadable(photos: File[]): Promise<File[]> {
  // Only the first HEIC photo is tried. If the browser reads it, all are kept; if not, all HEIC
  // photos go and the others stay.
  const first = photos.find(isHeic)
  if (!first || (await isReadable(first))) return photos
  feedback.toast('无法上传HEIC格式的照片，请改用截图')
  const others = photos.filter((photo) => !isHeic(photo))
  if (!others.length) throw new Cancelled('cancel')
  return others
}

const toPicked = (file: File, manner: Parameters<typeof keepFile>[2]): PickedFile => ({
  path: keepFile(file, file.name, manner),
  size: file.size,
  name: file.name,
})

export async function pickImages({ count, sizeType, sourceType }: ImagePickerOptions): Promise<PickedFile[]> {
  // Taken before anything is awaited, as another page may be on top once the user has chosen.
  const page = platform.pages.current()
  const camera = await wantsCamera(sourceType, '拍照')
  const chosen = await chooseFiles({ accept: 'image/*', multiple: count > 1, camera })
  // `multiple` sets no limit, so the surplus is cut here: of five files with a count of 3, the
  // first three stay.
  if (chosen.length > count) feedback.toast(`最多选择${count}张图片`)
  const photos = await leaveOutUnreadable(chosen.slice(0, count))
  // At once: until then the form would go without them.
  const lighten = sizeType.includes('compressed') ? compress : undefined
  return photos.map((file) => toPicked(file, { page, lighten }))
}

export async function pickVideo({ sourceType }: { sourceType: Source[] }) {
  const page = platform.pages.current()
  const camera = await wantsCamera(sourceType, '拍摄')
  const [file] = await chooseFiles({ accept: 'video/*', camera })
  // An empty choice leaves `file` undefined and counts as leaving.
  if (!file) throw new Cancelled('cancel')
  return toPicked(file, { page })
}
