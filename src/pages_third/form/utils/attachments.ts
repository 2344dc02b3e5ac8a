import type { Id } from '@/common/api'
import type { AttachmentItem, AttachmentsConfig } from '@/common/api/form'
import type { StoredObject } from '@/common/api/form/objects'
import { sum } from '@/common/method/number'
import { isSameId } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'
import { platform } from '@/platform'
import { toWebUrl } from '@/platform/webAddress'

const EXTENSIONS = {
  video: '.wmv .asf .asx .mp4 .rm .rmvb .3gp .m4v .mov .avi .dat .mkv .flv .vob',
  audio: '.mp3 .cd .wave .aiff .mpeg .mpeg-4 .midi .wma .realaudio .vqf .oggvorbis .amr .ape .flac .aac',
  image: '.jpg .jpeg .png .svg .apng .gif',
  word: '.doc .dot .docx .dotx .docm .dotm',
  ppt: '.ppt .pot .pps .pptx .pptm .potx .potm .ppsx .ppsm',
  excel: '.xls .xlt .xlsx .xlsm',
  pdf: '.pdf',
  other: '.zip .dmg',
}
export type FileKind = keyof typeof EXTENSIONS

const fileKindMap = new Map(
  Object.entries(EXTENSIONS).flatMap(([kind, list]) => list.split(' ').map((ext) => [ext, kind as FileKind])),
)

export const fileKindOf = ({ ext }: AttachmentItem) => fileKindMap.get(ext?.toLowerCase()) ?? 'other'

/** Shows a picture, a video or a document; of other files there is nothing to show. */
export function openAttachment({ goPage }: Pick<Services, 'goPage'>, item: AttachmentItem) {
  const kind = fileKindOf(item)
  if (kind === 'audio' || kind === 'other') return
  if (!item.url || !toWebUrl(item.url)) platform.feedback.toast('无法打开该文件')
  else if (kind === 'image') platform.pickers.previewImages([item.url])
  else if (kind === 'video') goPage(pageAddress('/pages/home/webview', { src: item.url }))
  else platform.device.openUrl(item.url)
}

export const NO_SIGN = '签名获取异常，请重新获取'
const MEGABYTE = 1024 * 1024

const handleSize = (bytes: number) =>
  bytes > MEGABYTE ? `${(bytes / MEGABYTE).toFixed(1)}MB` : `${(bytes / 1024).toFixed(1)}KB`

/** How many more files a field takes. */
export const roomIn = ({ attach, attachConfig }: AttachmentHandOver) =>
  ((attachConfig || undefined)?.maxNum ?? Infinity) - attach.length

/** Why no file can be added. */
export function refusalToAdd({ sign, attach, attachConfig }: AttachmentHandOver): string | undefined {
  const { maxNum, maxAllSize } = attachConfig || {}
  if (!sign) return NO_SIGN
  if (attach.length >= (maxNum ?? Infinity)) return `附件数量不能超过${maxNum}`
  const total = sum(attach, ({ size }) => size)
  const most = maxAllSize ?? Infinity
  if (total > 0 && total >= most) return `附件总大小不能超过${handleSize(most)}`
}

interface Fitting<File> {
  files: File[]
  /** Why the next one isn't sent. */
  refusal?: string
}

/** Of the picked files, those before the first that is too large, by itself or with all the others. */
export function fittingFiles<File extends { size: number }>(
  picked: File[],
  { attach, attachConfig }: AttachmentHandOver,
  noun: string,
): Fitting<File> {
  const { maxSize, maxAllSize } = attachConfig || {}
  const [most, mostOfAll] = [maxSize ?? Infinity, maxAllSize ?? Infinity]
  let total = sum(attach, ({ size }) => size)
  for (const [index, { size }] of picked.entries()) {
    total += size
    const files = picked.slice(0, index)
    if (size > most) return { files, refusal: `${noun}大小不能超过${handleSize(most)}` }
    if (total > mostOfAll) return { files, refusal: `附件总大小不能超过${handleSize(mostOfAll)}` }
  }
  return { files: picked }
}

/** Nothing for an object of no type. */
export function toAttachment(stored: StoredObject | null): AttachmentItem | undefined {
  const { name, type, size, thumbnail, url } = stored?.object_metadata ?? {}
  if (!type) return
  return {
    fileName: name?.split('.')[0] ?? '',
    sourceName: name,
    ext: `.${type}`,
    size,
    thumbnail: thumbnail || '',
    metaSign: stored?.sign || '',
    url: url ?? '',
  }
}

/** One attachments field of one record; a new record has no id. */
export interface AttachmentField {
  formId: Id
  recordId?: Id
  /** For a field in a sub-table's row. */
  rowMark?: string
  fieldKey: string
}

/** What the attachment page is given, and gives back as "changed". */
export interface AttachmentHandOver extends AttachmentField {
  /** The id of the page that gets it back; it stays the same when the phone builds that anew. */
  page?: number
  sign?: string
  attach: AttachmentItem[]
  /** As the field held them when the page was opened. */
  before?: AttachmentItem[]
  attachConfig?: AttachmentsConfig | ''
  status?: 'origin' | 'changed'
  /** The signatures of the files that the user has taken out. */
  removed?: string[]
  /** The files are only to be looked at. */
  where?: 'detail_item'
}

const KEY = 'attach_data'

export const readHandOver = () => platform.windowStorage.get<AttachmentHandOver | null>(KEY)
export const writeHandOver = (handOver: AttachmentHandOver) => platform.windowStorage.set(KEY, handOver)
export const dropHandOver = () => platform.windowStorage.remove(KEY)

export function openAttachPage({ goPage }: Pick<Services, 'goPage'>, handOver: AttachmentHandOver) {
  writeHandOver(handOver)
  goPage('/pages_third/form/attach')
}

/** Takes the hand-over out of storage, if it is for this field of this page. */
export function takeHandOver({ formId, recordId, rowMark, fieldKey }: AttachmentField, page?: number) {
  const held = readHandOver()
  if (held?.fieldKey !== fieldKey || held.rowMark !== rowMark || held.page !== page) return
  if (!isSameId(held.formId, formId) || !isSameId(held.recordId ?? '', recordId ?? '')) return
  platform.windowStorage.remove(KEY)
  return held
}

/** The field's upload signature; empty when the server gives none. */
export async function fetchSign({ $ajax }: Pick<Services, '$ajax'>, field: AttachmentField) {
  const { formId, recordId, fieldKey } = field
  const params = { formId, recordId, fieldKeys: fieldKey }
  const { data } = await $ajax('/api/form/upload/secretkey', params, { loading: true }).promise()
  return data?.[fieldKey] ?? ''
}
