import { reactive } from 'vue'
import type { DataOf, Id } from '@/common/api'
import type { Material, MaterialPicture } from '@/common/api/content/materials'
import { withValues } from '@/common/method/record'
import { pageAddress } from '@/common/method/url'
import type { Services } from '@/common/services'
import { visitorShopId } from '@/common/workplace'

/** Of the strip of pictures; `prev` and `next` are how much of the neighbours shows. */
export interface StripSize {
  height: string
  width: string
  prev: string
  next: string
}

export type MaterialGoods = NonNullable<DataOf<'GET /api/goods/config/list'>>[number]

export interface MaterialRow extends Material {
  /** Its pictures are tiles of goods. */
  _isGood: boolean
  _goodlist?: MaterialGoods[]
  _size?: StripSize
}

const STRIP_WIDTH = 690
const WIDE = 2
const GOODS_TILES = 3

const strip = (width: number, height: number, next = 0): StripSize => ({
  height: `${height}rpx`,
  width: `${width}rpx`,
  prev: '0rpx',
  next: `${next}rpx`,
})

export const isGoodsPicture = ({ good_id, shop_id, price }: MaterialPicture) =>
  !!(good_id && shop_id && price)

export const picturesOf = ({ type, image }: Material) => (type === 'image' && image) || []

/** The strip for a first picture of so many pixels. */
export function stripFor({ show_css }: Material, { width, height }: { width: number; height: number }) {
  const isUpright = show_css ? show_css !== WIDE : height > width + 200
  return isUpright ? strip(414, 750, 255) : strip(STRIP_WIDTH, Math.max(100, (height * STRIP_WIDTH) / width))
}

/** A material as it is drawn, with the strip that it was `held` in. Its goods join it when they have come. */
export function toRow(
  services: Pick<Services, '$ajax' | 'store' | 'token'>,
  material: Material,
  held?: MaterialRow,
): MaterialRow {
  const row = reactive<MaterialRow>({ ...material, _isGood: false })
  const pictures = picturesOf(material)
  if (!pictures.length) return row
  row._isGood = material.show_css === GOODS_TILES || pictures.some(isGoodsPicture)
  row._size = held?._size ?? (row._isGood ? strip(200, 200) : strip(STRIP_WIDTH, 400))
  const goodsIds = pictures.flatMap(({ good_id }) => good_id || []).join()
  if (row._isGood && goodsIds) {
    const asked = { goodsIds, shop_id: visitorShopId(services) }
    const options = { transfer: 'camel', canNoToken: true } as const
    services.$ajax('/api/goods/config/list', asked, options).done(({ data }) => {
      row._goodlist = data ?? []
    })
  }
  return row
}

export const materialAddress = (id: Id, play?: boolean) =>
  pageAddress('/pages_sub/dynamics/detail', { id, ...(play && { play: 1 }) })

export const goodsAddress = (goods_id?: Id, shop_id?: Id) =>
  pageAddress('/pages/goods/detail', withValues({ goods_id, shop_id }))
