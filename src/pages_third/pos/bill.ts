import { type CodeEntry, toEntry } from '@/areas/code/entries'
import type { ChosenSpec } from '@/areas/goods/chooser/choice'
import type { Id } from '@/common/api'
import type { ScannedCode } from '@/common/api/code'
import type { GoodsRecord } from '@/common/api/goods'
import type { BarCodeSpec, PosMember } from '@/common/api/pos'
import type { GuideRecord } from '@/common/api/store/guides'
import { sum } from '@/common/method/number'
import { isSameId } from '@/common/method/record'
import { platform } from '@/platform'
import type { PageEntry } from '@/platform/pages'

declare module '@/platform/events' {
  interface AppEvents {
    /** The bill has become an order, or has come back from one: no page may sell its own copy. */
    posBillReplaced: []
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

/** What the cashier has settled for a bill at checkout. */
export interface BillTerms {
  guides: GuideRecord[]
  member: PosMember | null
  isOnCredit: boolean
  waivesChange: boolean
  /** In yuan, as typed, or as the amount due has it. */
  smallChange: string
  isChangeTyped?: boolean
  remark: string
}

/** The bill of the last order that was left to a customer's phone. It can come back unless that is paid. */
interface ParkedBill {
  orderId: Id
  lines: PosLine[]
  terms?: BillTerms
}

const BILL = 'pos_list'
const TERMS = 'pos_terms'
/** What the bill was last sent to be sold as. */
const ATTEMPT = 'pos_attempt'
const PARKED = 'pos_parked'
/** What customers' phones may still pay: each is paid or cancelled in the end, whatever is sold meanwhile. */
const OPEN_ORDERS = 'pos_open_orders'
/** The visit of the till that the bill belongs to. */
const VISIT = 'pos_visit'
/** What was scanned on a page above the bill. */
const SCANS = 'pos_scans'
/** The line whose codes are being adjusted. */
export const ADJUSTED_LINE = 'pos_adjust'

export const readBill = () => platform.windowStorage.get<PosLine[]>(BILL) ?? []

export function writeBill(lines: PosLine[]) {
  if (!lines.length) return clearBill()
  platform.windowStorage.set(BILL, lines)
  leaveParked()
}

/** Whoever begins another bill has done with the one that was parked, but not with its order. */
function leaveParked() {
  platform.windowStorage.set(OPEN_ORDERS, openOrders())
  platform.windowStorage.remove(PARKED)
}

/** What was settled for a bill goes with it. */
function clearBill() {
  for (const key of [BILL, TERMS, ATTEMPT]) platform.windowStorage.remove(key)
}

export const readTerms = () => platform.windowStorage.get<BillTerms>(TERMS)
export function keepTerms(terms: BillTerms) {
  if (readBill().length) platform.windowStorage.set(TERMS, terms)
}

export const lastAttempt = () => platform.windowStorage.get<string>(ATTEMPT)
export const noteAttempt = (subject: string) => platform.windowStorage.set(ATTEMPT, subject)

/** A visit begins with an empty bill. The same one finds its own again: its page is built anew after a reload. */
export function beginBill(visit: PageEntry['id']) {
  if (platform.windowStorage.get(VISIT) === visit) return
  clearBill()
  leaveParked()
  platform.windowStorage.remove(SCANS)
  platform.windowStorage.set(VISIT, visit)
}

export const keptScans = () => platform.windowStorage.get<string[]>(SCANS) ?? []

/** The page of the bill takes them when it is shown again: until then, it may not even be built. */
export function keepScan(text: string, why = '返回开单后加入账单') {
  platform.windowStorage.set(SCANS, [...keptScans(), text])
  platform.feedback.toast(why)
}
export function takeScans() {
  const texts = keptScans()
  platform.windowStorage.remove(SCANS)
  return texts
}

export function closeBill() {
  clearBill()
  platform.events.emit('posBillReplaced')
}

const readParked = () => platform.windowStorage.get<ParkedBill>(PARKED)

export function openOrders(): Id[] {
  // An earlier release kept no list: there, the parked one is open.
  const parked = readParked()
  return platform.windowStorage.get<Id[]>(OPEN_ORDERS) ?? (parked ? [parked.orderId] : [])
}
export const isOpenOrder = (orderId: Id) => openOrders().some((id) => isSameId(id, orderId))

/** Closes the bill until it is known whether its order is paid. */
export function parkBill(orderId: Id) {
  platform.windowStorage.set(OPEN_ORDERS, [...openOrders(), orderId])
  platform.windowStorage.set(PARKED, { orderId, lines: readBill(), terms: readTerms() } satisfies ParkedBill)
  closeBill()
}

/** `isUnpaid`: its order has ended so. Whether the next goods join these is for the cashier to say. */
export function parkedBill() {
  const parked = readParked()
  // An earlier release kept the order without its lines once another bill had begun.
  return parked?.lines.length ? { ...parked, isUnpaid: !isOpenOrder(parked.orderId) } : undefined
}

/** Once an order has ended. Tells whether that is news. */
export function unparkBill(orderId: Id, isPaid: boolean) {
  if (!isOpenOrder(orderId)) return false
  const others = openOrders().filter((id) => !isSameId(id, orderId))
  platform.windowStorage.set(OPEN_ORDERS, others)
  // The bill of another customer stays as it is.
  if (isSameId(parkedBill()?.orderId, orderId)) {
    if (isPaid) platform.windowStorage.remove(PARKED)
    platform.events.emit('posBillReplaced')
  }
  return true
}

/** The cashier has said whether the bill of an unpaid order is still wanted. */
export function settleParked(isWanted: boolean) {
  const parked = parkedBill()
  platform.windowStorage.remove(PARKED)
  if (parked && isWanted) {
    writeBill(parked.lines)
    if (parked.terms) keepTerms(parked.terms)
  }
  platform.events.emit('posBillReplaced')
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

/** The first line begins another bill, even if an earlier one has come back meanwhile, with what was settled for it. */
function append(lines: PosLine[], line: PosLine) {
  if (!lines.length) platform.windowStorage.remove(TERMS)
  lines.push(line)
}

/** A spec that is on the bill already rises by the new quantity, and has the stock of now. */
export function addLine(lines: PosLine[], line: PosLine) {
  const known = findLine(lines, line.specId)
  if (known) Object.assign(known, { num: known.num + line.num, available: line.available })
  else append(lines, line)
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
    const num = entry.scanCount
    append(lines, { ...code, price, available, img, codeValue, shopId, num, codeList: [entry] })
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
    price: spec?.poster_price || spec?.price || 0,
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
