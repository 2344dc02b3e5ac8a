import { type CodeEntry, toEntry } from '@/areas/code/entries'
import type { ChosenSpec } from '@/areas/goods/chooser/choice'
import type { Id } from '@/common/api'
import type { ScannedCode } from '@/common/api/code'
import type { GoodsRecord } from '@/common/api/goods'
import type { BarCodeSpec } from '@/common/api/pos'
import { sum } from '@/common/method/number'
import { isSameId } from '@/common/method/record'
import { platform } from '@/platform'
import type { PageEntry } from '@/platform/pages'

declare module '@/platform/events' {
  interface AppEvents {
    /** The bill has become an order: no page may sell its own copy again. */
    posBillClosed: []
  }
}

/** One line of the bill. */
export interface PosLine {
  specId: Id
  goodsId: Id
  shopId?: Id
  /** In fen; only shown, as the server sets what is paid. */
  price: number
  goodsName?: string
  specName?: string
  /** The stock when it was last added to. */
  available: number
  img?: string
  num: number
  /** Above 0 a service; 2 and 3 the items of a card. */
  virtualType?: number
  /** These: a line of security codes. Value and id are those of its first. */
  codeList?: CodeEntry[]
  codeValue?: string
  codeId?: Id
  specNumName?: string
}

const BILL = 'pos_list'
/** The visit of the till that the bill belongs to. */
const VISIT = 'pos_visit'
/** The line whose codes are being adjusted. */
export const ADJUSTED_LINE = 'pos_adjust'

export const readBill = () => platform.windowStorage.get<PosLine[]>(BILL) ?? []
export const writeBill = (lines: PosLine[]) => platform.windowStorage.set(BILL, lines)
const clearBill = () => platform.windowStorage.remove(BILL)

/** A visit begins with an empty bill. The same one finds its own again: its page is built anew after a reload. */
export function beginBill(visit: PageEntry['id']) {
  if (platform.windowStorage.get(VISIT) === visit) return
  clearBill()
  platform.windowStorage.set(VISIT, visit)
}

export function closeBill() {
  clearBill()
  platform.events.emit('posBillClosed')
}

export const findLine = (lines: PosLine[], specId?: Id) => lines.find((line) => isSameId(line.specId, specId))
/** Sold by security codes: the cashier holds the pieces in hand. */
export const isByCodes = ({ codeValue }: PosLine) => !!codeValue
/** Neither counted nor sold. */
export const isShort = (line: PosLine) => !isByCodes(line) && line.available < line.num
export const isService = ({ virtualType = 0 }: PosLine) => virtualType > 0
export const isCardItem = ({ virtualType }: PosLine) => virtualType === 2 || virtualType === 3
export const totalOf = (lines: PosLine[]) => sum(lines, ({ price, num }) => price * num)
export const scannedCodes = (lines: PosLine[]) => lines.flatMap(({ codeList }) => codeList ?? [])

/** A spec that is on the bill already rises by the new quantity, and has the stock of now. */
export function addLine(lines: PosLine[], line: PosLine) {
  const known = findLine(lines, line.specId)
  if (known) Object.assign(known, { num: known.num + line.num, available: line.available })
  else lines.push(line)
}

export function addCode(lines: PosLine[], code: ScannedCode, codeValue: string, shopId?: Id) {
  const entry = toEntry(code, codeValue)
  const known = findLine(lines, code.specId)
  if (known) {
    known.codeList = [...(known.codeList ?? []), entry]
    known.num += entry.scanCount
    known.available = code.available ?? known.available
  } else {
    const { price = 0, available = 0, pic: img } = code
    lines.push({ ...code, price, available, img, codeValue, shopId, num: entry.scanCount, codeList: [entry] })
  }
}

export function lineOfBarCode(spec: BarCodeSpec): PosLine {
  const { specId, goodsId, shopId, specName, goodsName } = spec
  return {
    specId,
    goodsId,
    shopId,
    specName,
    goodsName,
    num: 1,
    price: spec.commonPrice ?? 0,
    available: spec.stockDto?.nAvailable ?? 0,
    img: spec.goodsImageDto?.[0]?.picThumbUrl,
  }
}

/** A goods of a list stands for its first spec. */
export function lineOfGoods(goods: GoodsRecord): PosLine {
  const spec = goods.spec?.[0]
  return {
    goodsId: goods.goods_id,
    shopId: goods.shop_id,
    goodsName: goods.goods_name,
    num: 1,
    specId: spec?.spec_id ?? '',
    specName: spec?.spec_name,
    price: spec?.poster_price ?? 0,
    available: spec?.n_available ?? 0,
    img: goods.head?.[0]?.pic_thumb,
    virtualType: goods.virtual_type,
  }
}

export const lineOfSpec = (spec: ChosenSpec & { num: number }): PosLine => ({
  goodsId: spec.goods_id,
  shopId: spec.shop_id,
  goodsName: spec.goods_name,
  num: spec.num,
  specId: spec.spec_id,
  specName: spec.spec_name,
  price: spec.price ?? 0,
  available: spec.n_available,
  img: spec._img,
  virtualType: spec.virtual_type,
})
