/*
 * Decides which buttons the goods detail page's bottom bar shows, from a single Offer. The kinds
 * of sale are tried in a fixed order, the first match builds the row, and an ordinary sale is what
 * remains. A row may hold false in place of a button that doesn't apply, and these are dropped at
 * the end. Nothing here acts or keeps state: a button is plain data, whose purchase, share or
 * toast is left to the caller.
 */
import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import { runningMarket } from '@/common/market'
import type { PriceBlock } from './prices'
import type { Schedule } from './schedule'

/** "single" buys alone what is sold to teams. */
export type PurchaseWay = 'buy' | 'single' | 'cart'

/** One that neither buys, shares nor tells anything is dead. */
export interface BarButton {
  look: 'main' | 'soft' | 'share' | 'dead'
  text: string
  /** In yuan, above the text. */
  price?: string
  /** Below the text. */
  note?: string
  purchase?: PurchaseWay
  /** Through the app's sheet, or the mini program's own button. */
  share?: 'sheet' | 'platform'
  toast?: string
}

export interface Offer {
  goods: GoodsDetail
  prices: PriceBlock
  schedule: Schedule
  isDealer: boolean
  isMiniProgram: boolean
  /** The company sells by pools, and so through the cart what that takes. */
  hasPolicy: boolean
  hideEarnBtn: boolean
}

type Row = (BarButton | false)[]

const dead = (text: string): BarButton => ({ look: 'dead', text })
const buy = (text: string, price?: string): BarButton => ({ look: 'main', text, price, purchase: 'buy' })
/**
 * One object shared by several rows: changing it in one place would change it in all.
 */
const AT_FULL_PRICE: BarButton = { look: 'soft', text: '原价购买', purchase: 'buy' }

const announce = ({ schedule }: Offer, verb: string): BarButton => ({
  look: 'main',
  text: schedule.start + verb,
  toast: '活动暂未开始',
})

function share({ prices: { earn }, hideEarnBtn }: Offer): BarButton {
  // hideEarnBtn takes away only the amount, not the button. An earn of 5 reads 赚5; without one
  // there is no note.
  return { look: 'share', text: '分享', note: earn && !hideEarnBtn ? `赚${earn}` : undefined, share: 'sheet' }
}

const isInStock = ({ goods }: Offer) => goods.n_available > 0
/** Stock may still come before a regular sale opens. */
const isAwaited = ({ schedule }: Offer) => !!schedule.regularSale.showTime

/** Why the goods can't be bought here; empty: it can. */
export function getLimitNotice({
  limited_buy,
  limited_buy_msg,
  allow_cart,
  regular_sale,
}: GoodsDetail): string {
  // The fallback text matters: an empty result means that the goods can be bought, so a limit
  // without a message of its own still has to return something.
  return limited_buy && !allow_cart && !regular_sale?.tips ? limited_buy_msg || '该商品不支持购买' : ''
}

function crowdRow(offer: Offer, state: number): Row {
  if (state === -1) return [dead('众筹已结束')]
  if (state === 2) return [dead('众筹成功')]
  // Any state besides -1, 1 and 2, such as 0, counts as not yet begun.
  return state === 1 ? [buy('立即支持')] : [AT_FULL_PRICE, announce(offer, '开始')]
}

function teamRow(offer: Offer, state: number, text: string, maySingle: boolean): Row {
  const { price, price_single } = offer.prices
  const single: BarButton = { look: 'soft', text: '单独购', price: price_single, purchase: 'single' }
  // Running but sold out, with no regular sale awaited, only 已售罄 is left, as the team button needs
  // stock. Before the start, the second place says so whatever the stock.
  return [
    isInStock(offer) || isAwaited(offer) ? maySingle && single : dead('已售罄'),
    state === 0 ? dead('拼团未开始') : isInStock(offer) && buy(text, price),
  ]
}

function sharePrice({ goods, isMiniProgram }: Offer): BarButton {
  const button = { look: 'share', text: '分享群购价' } as const
  // Comes before the platform check, so a user without has_auth gets this toast in the mini
  // program too.
  if (!goods.share?.has_auth) return { ...button, toast: '暂无参与群购价活动资格哦，请联系你的邀请人' }
  return isMiniProgram ? { ...button, share: 'platform' } : { ...button, toast: '请使用微信小程序分享' }
}

function shareGroupRow(offer: Offer, state: number, hasGroup: boolean): Row {
  // Full price gives way only while the activity runs and has a group, when 立即抢购 is offered
  // instead.
  const atFullPrice = isInStock(offer) && !(state === 1 && hasGroup) && AT_FULL_PRICE
  if (state === 0) return [atFullPrice, announce(offer, '开始')]
  // Tests _n_available, whereas the full-price button goes by n_available: with 0 and 5, 原价购买
  // stands beside 商品已售罄.
  if (!offer.goods._n_available && !isAwaited(offer)) return [atFullPrice, dead('商品已售罄')]
  return [atFullPrice, hasGroup && buy('立即抢购'), sharePrice(offer)]
}

function ordinaryRow(offer: Offer): Row {
  const { goods, schedule, hasPolicy, isDealer } = offer
  const { allow_cart, allow_buy, limited_buy, buy_limit_msg, new_user_act } = goods
  const isFree = goods.goods_type === 'free'
  if (!isInStock(offer) && !isAwaited(offer)) return [dead(isFree ? '商品已领完' : '商品已售罄')]
  const isRefusedByCart = !allow_cart && !!allow_buy
  const skipsCart = isRefusedByCart || !!new_user_act || !!runningMarket(goods, 'pre_sell')
  // Under a policy, direct buying is left to what skips the cart. An ordinary goods with
  // allow_cart then shows only the cart button, plus sharing for a non-dealer; with new_user_act
  // the cart button goes and buying appears, if the goods is on sale and not limited.
  const mayBuy = !limited_buy && (!hasPolicy || skipsCart) && schedule.regularSale.onSale
  return [
    !!allow_cart && !skipsCart && { look: 'soft', text: '加入购物车', purchase: 'cart' },
    mayBuy && buy(isFree ? '立即领取' : allow_buy ? '立即购买' : '敬请期待'),
    !isDealer && share(offer),
    !allow_cart && !allow_buy && !!buy_limit_msg && dead(buy_limit_msg),
  ]
}

function chooseRow(offer: Offer): Row {
  const { crowd, group, over_group, seckill, new_user_act, share: shared } = offer.goods
  const limit = getLimitNotice(offer.goods)
  // A limit outranks every activity below. A dealer reads the reason, others can still share.
  if (limit) return [offer.isDealer ? dead(limit) : share(offer)]
  if (crowd) return crowdRow(offer, crowd.state)
  if (group) return teamRow(offer, group.state, `${group.num ?? ''}人团`, true)
  if (over_group)
    return teamRow(offer, over_group.state, '一键拼团', !!over_group.permit_purchased_separately)
  // Only a start still to come is caught here. Once running, a seckill falls through to the share
  // row or the ordinary one.
  if (seckill?.state === 0 || new_user_act?.state === 0)
    return [isInStock(offer) && AT_FULL_PRICE, announce(offer, '开抢')]
  if (shared) return shareGroupRow(offer, shared.state, !!shared.group)
  return ordinaryRow(offer)
}

/** The buttons of the bottom bar, from the left. */
export const getButtons = (offer: Offer): BarButton[] => chooseRow(offer).filter((button) => button !== false)
