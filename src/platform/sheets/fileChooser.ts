import { Cancelled } from '../cancelled'
import { platform } from '../current'
import { feedback } from '../feedback'
import { keepFile } from '../files'
import type { ImagePickerOptions, PickedFile } from '../pickers'
import { compress } from './compress'

interface Wanted {
  accept: string
  multiple?: boolean
  /** Only the camera will do. */
  camera: boolean
}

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

const isCameraOnly = (sources: string[]) => sources.length === 1 && sources[0] === 'camera'

const toPicked = (file: File, manner: Parameters<typeof keepFile>[2]): PickedFile => ({
  path: keepFile(file, file.name, manner),
  size: file.size,
  name: file.name,
})

export async function pickImages({ count, sizeType, sourceType }: ImagePickerOptions): Promise<PickedFile[]> {
  const page = platform.pages.current()
  const camera = isCameraOnly(sourceType)
  const chosen = await chooseFiles({ accept: 'image/*', multiple: count > 1, camera })
  if (chosen.length > count) feedback.toast(`最多选择${count}张图片`)
  // At once: until then the form would go without them.
  const lighten = sizeType.includes('compressed') ? compress : undefined
  return chosen.slice(0, count).map((file) => toPicked(file, { page, lighten }))
}

export async function pickVideo({ sourceType }: { sourceType: ('album' | 'camera')[] }) {
  const page = platform.pages.current()
  const [file] = await chooseFiles({ accept: 'video/*', camera: isCameraOnly(sourceType) })
  if (!file) throw new Cancelled('cancel')
  return toPicked(file, { page })
}
