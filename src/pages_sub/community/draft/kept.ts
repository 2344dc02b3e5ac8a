import { NOTE_GOODS_KEYS } from '@/areas/content/writing/drafts'
import { type DraftMedium, isWholePicture, readList } from '@/areas/content/writing/uploads'
import type { NoteGoods } from '@/common/api/content/notes'
import { pageAddress } from '@/common/method/url'
import { platform } from '@/platform'

/** Of one picture, or of a video. */
export const MOST_GOODS = 20

const POSITIONS = [...NOTE_GOODS_KEYS.keys()]
const goodsKey = (position: number) => `c_goods${position}`

export const readGoods = (position: number) => readList<NoteGoods>(goodsKey(position))

/** Without a list, none is stored for that position. */
export function keepGoods(position: number, goods?: NoteGoods[]) {
  if (goods) platform.storage.set(goodsKey(position), goods)
  else platform.storage.remove(goodsKey(position))
}

export const keepMedia = (media: DraftMedium[]) => platform.storage.set('c_image', media)

/** Takes media out of the draft. Goods are stored by position, so they move up with their picture. */
export function dropMedia(media: DraftMedium[], isDropped: (medium: DraftMedium) => boolean) {
  const staying = media.flatMap((medium, at) => (isDropped(medium) ? [] : { medium, goods: readGoods(at) }))
  media.splice(0, media.length, ...staying.map(({ medium }) => medium))
  for (const position of POSITIONS) keepGoods(position, staying[position]?.goods)
  keepMedia(media)
}

/** The stored media, without those whose upload never ended. */
export function restoreMedia(): DraftMedium[] {
  const media = readList<DraftMedium>('c_image') ?? []
  if (!media[0]?.cover && !media.every(isWholePicture)) dropMedia(media, (medium) => !isWholePicture(medium))
  return media
}

/** The position in a query or in storage; whatever is none counts as the first. */
export const toPosition = (idx: unknown) => POSITIONS.find((position) => position === Number(idx)) ?? 0

export const chooserAddress = (idx: number) => pageAddress('/pages_sub/community/choose_goods', { idx })
