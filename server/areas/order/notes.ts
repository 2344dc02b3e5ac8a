import type { BoughtUnit } from '@/common/api/order'
import { type Order, standingCount } from '../../model/orders'

declare module '../../model/orders' {
  interface OrderNotes {
    /** None: the app. */
    source?: keyof typeof SOURCES
    /** The values of the extension fields. */
    profile?: Record<string, string>
    /** Confirms and ships it: the superior that a dealer had on placing it. None: its shop does. */
    superiorId?: number
    /** The order that this one ships or passes on. */
    sourceOrderId?: number
    /** Who ships it for its seller: the superior, the company, or the warehouse out of the seller's cloud stock. */
    handedOn?: 'transfer' | 'consignment' | 'cloud'
    /** The orders with which it has earned a promotion; they are cancelled together. */
    relatedIds?: number[]

    /** The company's staff are changing its lines. */
    isBeingChanged?: boolean

    group?: { groupId: number; ogId: number }
    /** `joinsLeft`: how many more teams it tries when it comes away empty; below 0: until the activity ends. */
    overGroup?: { marketId: number; ogId: number; joinsLeft?: number }
    /** The user for whom its buyer has ordered. */
    belongUserId?: number
    crowd?: { id: number; supportType: string }
    /** Of an over-group order that was drawn: unless it is resold by `shipBy`, it is shipped. */
    resale?: { isOffered: boolean; shipBy: number }
    wasNotDrawn?: boolean

    parcels?: Parcel[]
    courier?: Courier
    /** The shop has taken its delivery on. */
    isDeliveryConfirmed?: boolean
    hasSecurityCodes?: boolean
    /** The shop whose stock the goods enter. */
    stockShopId?: number

    isCardOrder?: boolean
    /** Who has served the customer at the till. */
    guides?: number[]
    /** Has rung it up. Then all guides of the store sell it. */
    cashierId?: number
    /** Who has taken its money offline, and how. */
    collection?: { userId: number; mark?: string }
    /** Pictures that prove an offline payment. */
    vouchers?: string[]
    /** The state of its newest after-sale, as it travels. */
    afterSaleState?: string
    /** What went back and forth, by the id of the after-sale; the newest first. */
    afterSaleParcels?: Record<number, Parcel[]>
    /** The user who has cancelled it; none: the system. */
    cancelledBy?: number
    /** How often it has been reviewed. */
    reviews?: 0 | 1 | 2
  }

  interface LineNotes {
    marketType?: string
    /** 1 a present, 2 an add-on. */
    present?: 1 | 2
    units?: BoughtUnit[]
    /** A pre-sale ships within this many days. */
    shipsInDays?: number
    /** Those days count from the balance. */
    hasDeposit?: boolean
    /** What one piece of a combination holds. */
    parts?: Part[]
    /** 2 a course, 3 the item of a card, 4 the ticket of a live. */
    virtualType?: number
    /** The lessons or the live that it opens. */
    contentIds?: number[]
    tradeType?: string
    /** Its open after-sale. */
    afterSaleId?: number
    /** Pieces that an after-sale is open about, unless it was refused. */
    claimed?: number
  }
}

/** Where orders come from, with their numbers on the wire. */
export const SOURCES = {
  imported: { code: 2, name: '后台导入' },
  live: { code: 3, name: '直播间' },
  till: { code: 4, name: '门店收银' },
}

export interface Part {
  name: string
  specName: string
  picture: string
  price: number
  count: number
  /** Of the item of a card: how many of `count` are written off. */
  used?: number
}

export interface Parcel {
  no: string
  carrier: string
  time: number
  /** None: all of the order. */
  lines?: { lineId: number; count: number }[]
  isStuck?: boolean
}

export interface Courier {
  name: string
  phone: string
  type: string
  time: number
}

export const isTillSale = ({ notes }: Order) => notes.source === 'till'

/** The buyer still has something that was paid for: gifts don't come back with it. */
export const hasBoughtLeft = ({ lines }: Order) =>
  lines.some((line) => line.notes.present !== 1 && standingCount(line))

/** A course or a ticket is used in the app. */
export const opensContent = ({ lines }: Order) =>
  lines.some(({ notes }) => notes.virtualType === 2 || notes.virtualType === 4)

/** Its goods are handed over against a code. */
export const hasCode = (order: Order) =>
  order.delivery.way === 'selfTake' ||
  (order.delivery.way === 'none' &&
    order.kind !== 'reserve' &&
    (!!order.notes.isCardOrder || !(isTillSale(order) || opensContent(order))))

export const codeOf = ({ id }: Order) => String(10_000_000 + ((id * 7_919_731) % 90_000_000))
