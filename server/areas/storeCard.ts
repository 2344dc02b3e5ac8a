/*
 * Lists the stored-value cards that a user holds, out of rows built from the company's id, with
 * each card's shop given by name. The same endpoint serves a second path through external.
 */
import { type Area, endpoint, id, optional } from '../endpoint'
import { customerByUser, findCustomer } from '../model/customers'
import { findShop } from '../model/shops'
import { memory } from '../world'
import { external } from './customer/external'

const cards = memory(({ companyId }) => [
  { userId: companyId + 6, cardId: 1, shopId: companyId + 1, cardName: '金卡储值', amount: 128_050 },
  { userId: companyId + 6, cardId: 2, shopId: companyId + 2, cardName: '门店畅享卡', amount: 30_000 },
  { userId: companyId + 1, cardId: 2, shopId: companyId + 2, cardName: '门店畅享卡', amount: 56_800 },
])

const plain: Area = {
  'GET /api/store/card/user/cards': endpoint({
    params: { userId: optional(id()) },
    answer(call) {
      // A customer without an account is named by the record's id.
      const asked = call.params.userId
      // customerByUser is tried first and findCustomer when it yields nothing. A record without an
      // account has no userId, which matches no row, so the list comes out empty.
      const { userId } = asked ? (customerByUser(call, asked) ?? findCustomer(call, asked)) : call
      return cards(call)
        .filter((card) => card.userId === userId)
        .map(({ cardId, cardName, amount, shopId }) => ({
          ...{ cardId, cardName, amount },
          shopName: findShop(call, shopId).name,
        }))
    },
  }),
}

export const endpoints: Area = {
  ...plain,
  'GET /api/store/card/user/cards_external': external(plain['GET /api/store/card/user/cards']),
}
