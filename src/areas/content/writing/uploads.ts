import { onScopeDispose } from 'vue'
import type { NoteMedia } from '@/common/api/content/notes'
import { useApp } from '@/common/services'
import { useLoginOffer } from '@/components/action/loginOffer'
import { platform } from '@/platform'
import { Cancelled, type PickedFile } from '@/platform/pickers'

/** Until it is uploaded it is a placeholder, whose `thumbUrl` or `url` is the local file. */
export interface DraftMedium extends NoteMedia {
  key?: string
  progress?: number
  state?: 1
}

export const MOST_PICTURES = 9
export const STILL_UPLOADING = '请等待资源上传完成'

const MEGABYTE = 1024 * 1024
const PICTURE_MEGABYTES = 8
const VIDEO_MEGABYTES = 30
const VIDEO_SECONDS = 60
const SOURCES: ('album' | 'camera')[] = ['album', 'camera']

export const isUploaded = ({ originUrl, cover }: NoteMedia) => !!(originUrl || cover)
export const isVideo = (medium?: NoteMedia) => !!(medium?.cover || (medium?.url && !medium.thumbUrl))
export const isWholePicture = (medium?: NoteMedia | null) => !!(medium?.originUrl && medium.thumbUrl)

/** A list of a draft; whatever else the key holds counts as nothing. */
export function readList<T>(key: string): T[] | undefined {
  const kept = platform.storage.get(key)
  return Array.isArray(kept) ? kept : undefined
}

interface UploadHost {
  /** Tells the user what is wrong with a pick. */
  refuse(message: string): void
  /** The list has changed: a medium has joined it or is uploaded. */
  changed(): void
  /** Takes a medium out of the list. */
  remove(position: number): void
  uploaded?(): void
}

/** Picks pictures or a video into a reactive list, and uploads them side by side. */
export function useUploads(media: DraftMedium[], host: UploadHost) {
  const { $upload } = useApp()
  const offerLogin = useLoginOffer()
  const { pickers, feedback } = platform
  let isGone = false
  onScopeDispose(() => {
    isGone = true
  })

  const room = () => (isVideo(media[0]) ? 0 : MOST_PICTURES - media.length)

  function tellUnopened(reason: unknown) {
    if (!(reason instanceof Cancelled)) feedback.toast('无法打开相册')
  }

  async function upload(kind: 'image' | 'video', { path }: PickedFile, index = 0, fits?: Promise<boolean>) {
    const key = `${Date.now()}_${index}`
    media.push({ key, progress: 0, state: 1, [kind === 'image' ? 'thumbUrl' : 'url']: path })
    const placeholder = media.at(-1) as DraftMedium
    host.changed()
    const isHeld = () => !isGone && media.includes(placeholder)
    const drop = () => host.remove(media.indexOf(placeholder))
    if (fits && !(await fits)) return void (isHeld() && drop())
    if (!isHeld()) return

    function report({ progress }: { progress: number }) {
      if (placeholder.state) placeholder.progress = Math.min(progress, 99)
    }
    let failure: unknown
    const answer = await $upload('/api/moment/media/upload', path, { formData: { media: kind }, fn: report })
      .promise()
      .catch((reason) => {
        failure = reason
      })

    if (!isHeld()) return
    if (!answer?.data || !isUploaded(answer.data)) {
      if (!offerLogin(failure)) feedback.toast('上传失败，请重试', { duration: 3000 })
      return drop()
    }
    // It stays the same record: the tag editor may hold it, and may have tagged it already.
    for (const field of ['key', 'progress', 'state', 'thumbUrl', 'url'] as const) delete placeholder[field]
    Object.assign(placeholder, answer.data, placeholder.tag && { tag: placeholder.tag })
    host.changed()
    host.uploaded?.()
  }

  async function addPictures() {
    if (room() <= 0) return
    const picked = await pickers
      .images({ count: room(), sizeType: ['compressed', 'original'], sourceType: SOURCES })
      .catch(tellUnopened)
    if (!picked || isGone) return
    const checks = picked.slice(0, room()).map((file, index) => {
      const fits = pickers.sentSize(file).then((size) => size <= PICTURE_MEGABYTES * MEGABYTE)
      upload('image', file, index, fits)
      return fits
    })
    const fitting = (await Promise.all(checks)).filter(Boolean)
    const skipped = checks.length - fitting.length
    const complaints = [
      skipped && `有${skipped}张图片超过${PICTURE_MEGABYTES}m的限制大小`,
      !fitting.length && '请选择上传内容',
    ].filter(Boolean)
    if (complaints.length && !isGone) host.refuse(complaints.join('，'))
  }

  async function addVideo() {
    if (media.length) return
    const file = await pickers.video({ maxDuration: VIDEO_SECONDS, sourceType: SOURCES }).catch(tellUnopened)
    if (!file || isGone || media.length) return
    if (file.size <= VIDEO_MEGABYTES * MEGABYTE) upload('video', file)
    else host.refuse(`视频大小超过${VIDEO_MEGABYTES}m的限制大小，请减少视频时长或者压缩后再上传`)
  }

  return { addPictures, addVideo }
}
