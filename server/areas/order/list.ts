import { type Area, endpoint, oneOf, optional, paged, paging, text } from '../../endpoint'
import { type Order, orders } from '../../model/orders'
import { toOrderRecord } from './record'
import { isBuyer } from './roles'

export const endpoints: Area = {
  'GET /api/order/list': endpoint({
    params: { ...paging, order_type: optional(oneOf('all')), query_str: optional(text()) },
    answer(call) {
      const { query_str = '' } = call.params
      const isFound = ({ no, lines }: Order) =>
        [no, ...lines.map(({ goodsName }) => goodsName)].some((words) => words.includes(query_str))
      const found = orders(call).filter((order) => isBuyer(call, order) && isFound(order))
      const newestFirst = found.toSorted((a, b) => b.placedTime - a.placedTime)
      return paged(
        newestFirst.map((order) => toOrderRecord(call, order)),
        call.params,
      )
    },
  }),
}
