// The rules of promotions: titles, progress, gifts, and the prices that lines show. What an order costs is for
// the server's preview to say.

export { goodsCommonMarketFilter } from './buyNow'
export { cartFilter, cartGoodsFilter, getDisabledCartList, promotedPrice } from './lines'
export { listOffers } from './presents'
export {
  type CartMarketState,
  type CartMarketStates,
  getCartMarketObj,
  getCommonMarketDetail,
  getMarketTitle,
} from './progress'
export { exclusionOf, isInWindow, isShutOut, runningMarket } from './tiers'
export { choiceKey, piecesOf, unitSize } from './units'
export { usedUpNotice } from './wording'
