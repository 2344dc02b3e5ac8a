import type { AddressRecord } from '@/common/api/address'
import type { AfterSaleCommunication, AfterSaleState, AfterSaleType } from '@/common/api/afterSale'
import { Refusal } from '../../endpoint'
import { sum } from '../../model/amounts'
import { DAY, MINUTE, now, timeText } from '../../model/clock'
import { findOrder } from '../../model/orders'
import { memory, type Place } from '../../world'
import type { Parcel } from '../order/notes'
import { isBuyer, isSeller, type Viewer } from '../order/roles'

export interface Claim {
  lineId: number
  count: number
  exchange?: { specId: number; count: number }
}

/** What the buyer asks for. */
export interface Application {
  type: AfterSaleType
  claims: Claim[]
  /** Fen. */
  amount: number
  isReceived: boolean
  reason: string
  describe?: string
  pictures?: string[]
  phone: string
  /** Where exchanged goods go. */
  address?: AddressRecord
}

export interface AfterSale extends Application {
  id: number
  no: string
  orderId: number
  state: AfterSaleState
  /** The merchant has filed it for the buyer. */
  isByMerchant?: boolean
  createTime: number
  updateTime: number
  /** Then it moves on by itself. */
  deadline?: number
  buyerParcel?: Parcel
  sellerParcel?: Parcel
  /** The oldest first. */
  talks: AfterSaleCommunication[]
}

/** The oldest first. */
export const afterSales = memory((): AfterSale[] => [])

/** How long each state may last; those without a time are the ends. */
const TIME_IN: Partial<Record<AfterSaleState, number>> = {
  reviewing: 3 * DAY,
  review_refused: 7 * DAY,
  handling: 3 * DAY,
  handle_refused: 7 * DAY,
  returning: 7 * DAY,
  exchanging: 10 * DAY,
  refunding: 10 * MINUTE,
}

export const isOpen = ({ state }: AfterSale) => state in TIME_IN
export const isRefused = ({ state }: AfterSale) => state === 'review_refused' || state === 'handle_refused'

/** Its pieces can't be claimed by another request. Those that were paid back are counted by their line. */
const holdsPieces = (sale: AfterSale) => isOpen(sale) && !isRefused(sale)

export const claimedOf = ({ claims }: Pick<Application, 'claims'>, lineId: number) =>
  claims.find((claim) => claim.lineId === lineId)?.count ?? 0

/** One that the viewer has asked for or has to answer. Of any other, not even its existence is told. */
export function findOwnAfterSale(viewer: Viewer, id: number): AfterSale {
  const sale = afterSales(viewer).find((one) => one.id === id)
  const order = sale && findOrder(viewer, sale.orderId)
  if (!order || !(isBuyer(viewer, order) || isSeller(viewer, order))) throw new Refusal(404, '售后单不存在')
  return sale
}

function noteOnOrder(place: Place, orderId: number) {
  const { notes, lines } = findOrder(place, orderId)
  const own = afterSales(place).filter((sale) => sale.orderId === orderId && sale.state !== 'canceled')
  notes.afterSaleState = (own.findLast(holdsPieces) ?? own.at(-1))?.state
  notes.afterSaleParcels = Object.fromEntries(
    own.map(({ id, sellerParcel, buyerParcel }) => [id, [sellerParcel, buyerParcel].filter((one) => !!one)]),
  )
  for (const { id, notes } of lines) {
    notes.afterSaleId = own.findLast((sale) => isOpen(sale) && claimedOf(sale, id))?.id
    notes.claimed = sum(own.filter(holdsPieces), (sale) => claimedOf(sale, id))
  }
}

export interface Talk extends Pick<AfterSaleCommunication, 'who' | 'stateStr' | 'extPic'> {
  details?: Record<string, string | undefined>
}

/** Every change of a request goes through here, so that its history and its order tell of it. */
export function move(place: Place, sale: AfterSale, state: AfterSaleState, { details = {}, ...talk }: Talk) {
  const time = now(place)
  const allowed = TIME_IN[state]
  Object.assign(sale, { state, updateTime: time, deadline: allowed && time + allowed })
  const pairs = Object.entries(details).map(([title, str]) => ({ title, str }))
  sale.talks.push({ ...talk, details: pairs, createTime: timeText(time) })
  noteOnOrder(place, sale.orderId)
}
