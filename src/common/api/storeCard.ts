import type { Id } from '.'

declare module '.' {
  interface Calls {
    /** With `userId`, a seller asks for a customer's cards. */
    'GET /api/store/card/user/cards': { params: { userId?: Id }; data: StoreCard[] }
    'GET /api/store/card/user/cards_external': Calls['GET /api/store/card/user/cards']
  }
}

export interface StoreCard {
  cardId: Id
  shopName?: string
  cardName?: string
  /** Its balance, in fen. */
  amount?: number
}
