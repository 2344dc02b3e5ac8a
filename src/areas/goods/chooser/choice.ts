import type { Id } from '@/common/api'
import type { BuyUnit, LineSpec, SpecialOrderContext } from '@/common/api/cart'
import { isSameId } from '@/common/method/record'
import type { GoodsDetail } from '../goodsDetail'

export interface ChooserProps {
  /** Goes into the checkout line, and the checkout obeys it: never a record that came whole from a link. */
  specilObj?: SpecialOrderContext | null
  /** Only for looking: no quantity and no buttons. */
  btnDisabled?: boolean
  /** What was added flies to the cart, in place of the toast. */
  showAnimation?: boolean
  noNum?: boolean
  isPosterPrice?: boolean
  /** "exchange" hands the spec back, "exchange2" does so under the rules of a purchase; "resale" buys a listing. */
  action?: string | null
  /** Pieces of the goods' own stock, at its own price: for an after-sale exchange, and at the till. */
  isAfter?: boolean
}

export interface ChooserEvents {
  /** False from the mask, true from the close mark, none once it has done its work. */
  close: [reason?: boolean]
  'update:goods': [goods: GoodsDetail]
  addCart: [num: number]
  exchange: [spec: ChosenSpec & { num: number }]
}

/** What the sheet starts with. */
export interface OpeningChoice {
  spec_id?: Id | null
  num?: number | null
  unit_id?: Id | null
}

/** The chosen spec, at the price that this user pays for one of the chosen unit. Texts are in yuan. */
export interface ChosenSpec extends LineSpec {
  goods_id: number
  goods_name?: string
  virtual_type?: number
  n_available: number
  _price: string
  /** Struck through; or empty. */
  _origin: string
  /** Empty unless something is earned. */
  _earn: string
  buy_unit?: BuyUnit
  /** How the unit is packed: 1箱=12瓶. */
  _changeNumName?: string
}

/** All that the user has chosen. The spec is the goods' `activeIndex`. */
export interface Choice {
  goods: GoodsDetail
  num: number
  unitIndex?: number
  /** The `tag` of the chosen option of each property. */
  muiltIndex: (Id | undefined)[]
  /** Of a crowd funding: 0 at the full price, 1 with the partial amount. */
  crowdSupport: 0 | 1
  /** How often an over-group purchase tries: 1 once, 2 at most `num` times, 3 until it succeeds. */
  pinxuan: { type: 1 | 2 | 3; num: number }
}

export const specOf = ({ spec, activeIndex }: GoodsDetail) =>
  activeIndex === null ? undefined : spec[activeIndex]
export const unitOf = ({ goods, unitIndex }: Choice) => goods.unit_list?.[unitIndex ?? -1]
export const isExchange = (action: ChooserProps['action']) => action === 'exchange' || action === 'exchange2'

function withSpec(goods: GoodsDetail, at: number | null): GoodsDetail {
  return { ...goods, activeIndex: at !== null && goods.spec[at] ? at : null }
}

/** Chooses a spec, or none, with its options. */
export function chooseSpec(choice: Choice, at: number | null): Choice {
  const goods = withSpec(choice.goods, at)
  const muiltIndex = (goods.spec_properties?.length && specOf(goods)?.properties) || []
  return { ...choice, goods, muiltIndex }
}

function findByOptions({ spec, spec_properties }: GoodsDetail, tags: Choice['muiltIndex']): number {
  const isChosen = (own: Id[]) =>
    spec_properties?.every((_, at) => tags[at] !== undefined && isSameId(own[at], tags[at]))
  return spec.findIndex(({ properties }) => isChosen(properties ?? []))
}

const withOption = (tags: Choice['muiltIndex'], property: number, tag?: Id) =>
  Object.assign([...tags], { [property]: tag })

export const isOptionChosen = ({ muiltIndex }: Choice, property: number, tag: Id) =>
  isSameId(muiltIndex[property], tag)

/** A tap on an option. Options that make no spec leave none chosen. */
export function toggleOption(choice: Choice, property: number, tag: Id): Choice {
  const wanted = isOptionChosen(choice, property, tag) ? undefined : tag
  const muiltIndex = withOption(choice.muiltIndex, property, wanted)
  return { ...choice, muiltIndex, goods: withSpec(choice.goods, findByOptions(choice.goods, muiltIndex)) }
}

/** Nothing with this option is in stock, or not the spec that it would make with the other choices. */
export function isOptionGone({ goods, muiltIndex }: Choice, property: number, tag: Id): boolean {
  const inStock = goods.spec.filter(({ n_available = 0 }) => n_available > 0)
  if (!inStock.some(({ properties }) => isSameId(properties?.[property], tag))) return true
  const made = goods.spec[findByOptions(goods, withOption(muiltIndex, property, tag))]
  return !!made && !inStock.includes(made)
}

/** A partial support is one piece of the spec that is marked for it. */
export function chooseSupport(choice: Choice, crowdSupport: 0 | 1): Choice {
  if (!crowdSupport) return { ...choice, crowdSupport }
  const marked = choice.goods.spec.findLastIndex(({ is_support }) => is_support)
  return { ...chooseSpec(choice, marked < 0 ? choice.goods.activeIndex : marked), crowdSupport, num: 1 }
}

function openingUnit({ unit_list, spec }: GoodsDetail, unitId: OpeningChoice['unit_id'], held?: number) {
  if (!unit_list?.length) return held
  if (!unitId) return unit_list[held ?? -1] || spec.length !== 1 ? held : 0
  const named = unit_list.findIndex(({ unit_id }) => isSameId(unit_id, unitId))
  return named < 0 ? held : named
}

/** The choice in a goods that is being opened. Quantity, unit and retries carry over from the one `before`. */
export function openChoice(
  goods: GoodsDetail,
  { spec_id, num, unit_id }: OpeningChoice,
  before: Choice | undefined,
  minimumOf: (goods: GoodsDetail) => number,
): Choice {
  const at = spec_id ? goods.spec.findIndex((spec) => isSameId(spec.spec_id, spec_id)) : goods.activeIndex
  const choice: Choice = {
    goods,
    num: num || before?.num || minimumOf(withSpec(goods, at)),
    unitIndex: openingUnit(goods, unit_id, before?.unitIndex),
    muiltIndex: [],
    crowdSupport: 0,
    pinxuan: before?.pinxuan ?? { type: 3, num: 5 },
  }
  const isPartOnly = goods.crowd?.state === 1 && goods.crowd.support_type === 1
  return chooseSupport(chooseSpec(choice, at), isPartOnly ? 1 : 0)
}
