import type { RechargeRule } from '@/common/api/storeCard'
import { DAY, now, onTheHour } from '../../model/clock'
import { levelName } from '../../model/members'
import { currentShop } from '../../model/shops'
import { memory, type Place } from '../../world'
import { offerOf } from '../coupon/offers'
import type { Viewer } from '../order/roles'
import type { Card } from './cards'

export interface Rule {
  id: number
  amount: number
  bonus: number
  couponIds?: number[]
  /** The member level that it grants. */
  level?: number
}

export interface Activity {
  id: number
  name: string
  cardId: number
  begin: number
  end: number
  rules: Rule[]
  /** The stores that take part. */
  shopIds: Set<number>
}

const rule = (id: number, yuan: number, bonus: number, gifts?: Partial<Rule>): Rule => ({
  id,
  amount: yuan * 100,
  bonus: bonus * 100,
  ...gifts,
})

/** Of every card that can be recharged. */
const OWN_RULES = [rule(1, 100, 0), rule(2, 200, 10), rule(3, 500, 30, { couponIds: [602] })]

/** With the days from today on which they begin and end. */
const SEEDS: [name: string, begin: number, end: number, rules: Rule[]][] = [
  ['开业储值礼', -80, -50, [rule(11, 300, 60)]],
  [
    '会员储值节',
    -20,
    25,
    [
      rule(21, 100, 10),
      rule(22, 300, 40, { couponIds: [602] }),
      rule(23, 500, 80, { couponIds: [604, 602], level: 2 }),
      rule(24, 2000, 400, { couponIds: [605], level: 3 }),
    ],
  ],
  ['老客回馈周', -3, 4, [rule(31, 888, 128)]],
  ['换季囤货季', 10, 40, [rule(41, 200, 30), rule(42, 1000, 200, { couponIds: [605] })]],
]

const kept = memory((): { list?: Activity[] } => ({}))

/** All are of the first card. The last two still wait for stores to join. */
export function activities(place: Place): Activity[] {
  const { companyId: first } = place.tenant
  const day = (days: number) => onTheHour(now(place)) + days * DAY
  const held = kept(place)
  held.list ??= SEEDS.map(([name, begin, end, rules], at) => ({
    id: first + 31 + at,
    name,
    cardId: first + 21,
    begin: day(begin),
    end: day(end),
    rules,
    shopIds: new Set(at < 2 ? [first + 1, first + 2] : []),
  }))
  return held.list
}

export const stateOf = (place: Place, { begin, end }: Activity) =>
  now(place) < begin ? 0 : now(place) < end ? 1 : 2

export const activitiesOf = (place: Place, card: Card) =>
  activities(place).filter(({ cardId }) => cardId === card.id)

/** What a holder can buy now. Running activities take the place of the card's own rules. */
export function offersOf(holder: Viewer, card: Card) {
  if (!card.isRechargeable) return { running: [], own: [] }
  const shopId = currentShop(holder).shop_id
  const running = activitiesOf(holder, card).filter(
    (one) => stateOf(holder, one) === 1 && one.shopIds.has(shopId),
  )
  return { running, own: running.length ? [] : OWN_RULES }
}

/** Also one that is no longer offered, as its payment may end late. */
export function ruleOf(place: Place, ruleId?: number) {
  const isIt = ({ id }: Rule) => id === ruleId
  const activity = activities(place).find(({ rules }) => rules.some(isIt))
  const found = (activity?.rules ?? OWN_RULES).find(isIt)
  return found && { ...found, activityId: activity?.id }
}

export const toRechargeRule = ({ id, amount, bonus, couponIds = [], level }: Rule): RechargeRule => ({
  ruleId: id,
  rechargeAmount: amount,
  giveAmount: bonus,
  vip: level ? { vipLevelName: levelName(level) } : null,
  coupons: couponIds.map((couponId) => ({ couponName: offerOf(couponId)?.coupon.coupon_name })),
})
