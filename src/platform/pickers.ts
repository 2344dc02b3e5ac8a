import { askOnce } from './code'
import { readSentFile } from './files'
import { chooseMapPoint, choosePostalAddress } from './sheets/choosers'
import { pickImages, pickVideo } from './sheets/fileChooser'

export interface PickedFile {
  path: string
  /** In bytes, before any compression. */
  size: number
  name: string
}

export interface ImagePickerOptions {
  count: number
  sizeType: ('compressed' | 'original')[]
  sourceType: ('album' | 'camera')[]
}

export interface PostalAddress {
  name: string
  phone: string
  province: string
  city: string
  county: string
  detail: string
}

export interface MapPoint {
  name: string
  address: string
  latitude: number
  longitude: number
}

export { Cancelled } from './cancelled'

/** Every chooser rejects with Cancelled when the user leaves it, and with another error when it fails. */
export interface Pickers {
  /** Resolves at once: a photo is compressed only when it is sent. */
  images(options: ImagePickerOptions): Promise<PickedFile[]>
  video(options: { maxDuration: number; sourceType: ('album' | 'camera')[] }): Promise<PickedFile>
  /** How many bytes are sent of a picked file. */
  sentSize(file: PickedFile): Promise<number>
  postalAddress(): Promise<PostalAddress>
  mapPoint(): Promise<MapPoint>
  /** Shows pictures full screen, with a hint that passes. */
  previewImages(urls: string[], current?: number, hint?: string): void
}

export const pickers: Pickers = {
  images: pickImages,
  video: pickVideo,
  sentSize: async ({ path }) => (await readSentFile(path)).size,
  postalAddress: choosePostalAddress,
  mapPoint: chooseMapPoint,
  async previewImages(urls, current = 0, hint) {
    const preview = await askOnce(() => import('./sheets/preview'))
    preview?.showPictures(urls, current, hint)
  },
}
