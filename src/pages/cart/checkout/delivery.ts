import type { LogisticsType } from '@/common/api/checkout'
import type { CompanyType } from '@/common/api/home'
import type { DeliverySwitches } from '@/common/api/shop'
import { midnight, partsOf } from '@/common/method/instant'
import { getFoDate } from '@/common/method/time'
import type { Purchase } from './kind'

export interface DeliveryChoice {
  /** 0 the delivery tab, 1 the pick-up tab. */
  selftype: number
  /** A place in `DELIVERY_WAYS`. */
  peisongIndex: number
}

const DELIVERY_WAYS = ['同城配送', '快递配送']

/** How the goods can travel, and how they will. */
export function deliveryOf(
  { lines, cartType }: Purchase,
  { companyType, switches }: { companyType: CompanyType | ''; switches?: DeliverySwitches | null },
  { selftype, peisongIndex }: DeliveryChoice,
) {
  const isVirtual =
    lines.length > 0 &&
    lines.every(
      ({ feature, _common_market }) => feature === 'virtual' && !_common_market?._present?.present_all_num,
    )
  const canExpress = companyType !== 'agent' || !!switches?.logistics_express
  const canSlefTake = !!switches?.logistics_self_take && !isVirtual
  const canDeliver = canExpress || !!switches?.logistics_store
  // Where nothing is delivered, nobody has to say that they pick it up.
  const isSelfTake = selftype === 1 || (canSlefTake && !canDeliver)
  const canStore = !!switches?.logistics_store && !isSelfTake && !isVirtual
  const isStore = canStore && peisongIndex === 0
  const isExpress = canExpress && !isSelfTake && !isStore
  const holding: [boolean, LogisticsType][] = [
    [isExpress, 'express'],
    [isSelfTake, 'selfTake'],
    [isStore, 'store'],
    [isVirtual, 'none'],
  ]
  return {
    isVirtual,
    isSelfTake,
    canStore,
    isStore,
    canSlefTake,
    canDeliver,
    ways: DELIVERY_WAYS.slice(0, canExpress ? 2 : 1),
    /** None: the goods can't travel at all. */
    logistics_type: holding.find(([holds]) => holds)?.[1],
    needChooseAddress:
      (isExpress || isStore) && ((companyType !== 'dealer' && !isVirtual) || cartType === 'purchase'),
  }
}

const HOURS = [
  [8, 11],
  [11, 14],
  [14, 19],
] as const

export interface Slot {
  /** "8:00~11:00" */
  name: string
  /** With its day, as the screen shows it. */
  value: string
  /** "2025-03-08 8:00:00": the hour has no leading zero on the wire. */
  start: string
  end: string
}

/** What is left of today, and tomorrow. */
export function slotDays(now: Date): { name: string; list: Slot[] }[] {
  const days = ['今天', '明天'].map((word, ahead) => {
    const date = getFoDate(midnight(now, ahead))
    const tip = `${date.slice('yyyy-'.length)}(${word})`
    const list = HOURS.filter(([, to]) => ahead || partsOf(now).hour < to).map(([from, to]) => {
      const name = `${from}:00~${to}:00`
      return { name, value: `${tip} ${name}`, start: `${date} ${from}:00:00`, end: `${date} ${to}:00:00` }
    })
    return { name: tip, list }
  })
  return days.filter(({ list }) => list.length)
}

/** The checkout may stay open past the hours that were chosen. */
export const isOnOffer = (slot: Slot | undefined, now: Date) =>
  slotDays(now).some(({ list }) => list.some(({ start }) => start === slot?.start))
