import { device } from './device'
import { readFile } from './files'

export interface Album {
  /** Where the user finds what was saved. */
  name: string
  /** Nothing can be saved there by the app: the user holds a picture down, or opens a video elsewhere. */
  isByHand(kind: 'picture' | 'video'): boolean
  /** Asks for the right to write to the album. */
  authorize(): Promise<boolean>
  savePicture(url: string): Promise<void>
  /** Takes the path of a downloaded file. */
  saveVideo(path: string): Promise<void>
  /** Opens the app's page in the phone's permission settings. */
  openSettings(): void
}

/** The browsers inside other apps drop downloads, and tell nobody. */
const DROPS_DOWNLOADS = /MicroMessenger|; wv\)|\bQQ\/|Weibo|Quark/

export const album: Album = {
  name: '下载文件夹',
  // An iPhone puts downloads among its files, where WeChat doesn't look for pictures.
  isByHand: (kind) =>
    DROPS_DOWNLOADS.test(navigator.userAgent) || (kind === 'picture' && device.system().platform === 'ios'),
  // A browser downloads without asking.
  authorize: async () => true,
  savePicture: (url) => save(url, 'jpg'),
  saveVideo: (path) => save(path, 'mp4'),
  openSettings() {},
}

/** WebKit drops a download that another one follows at once. */
const APART_MS = 300

let lastSave: Promise<unknown> = Promise.resolve()

/** Files are fetched side by side, but enter the album in the order in which they were handed over. */
function save(url: string, extension: string): Promise<void> {
  const file = readFile(url)
  const saved = Promise.allSettled([file, lastSave]).then(async () => write(await file, extension))
  lastSave = saved.then(
    () => new Promise((next) => setTimeout(next, APART_MS)),
    () => {},
  )
  return saved
}

/** A browser saves to its downloads. */
function write(file: File, extension: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = /\.\w+$/.test(file.name)
    ? file.name
    : `${file.name}.${file.type.split('/')[1] || extension}`
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
