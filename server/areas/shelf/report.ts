/*
 * Answers with a token made of the shop's id and a fresh random UUID; users without a shop are
 * refused.
 */
import { randomUUID } from 'node:crypto'
import { type Area, endpoint } from '../../endpoint'
import { workingShop } from './records'

export const endpoints: Area = {
  'GET /api/wx_app/davinci/getAccessToekn': endpoint({
    answer: (call) => ({ token: `${workingShop(call).shop_id}-${randomUUID()}` }),
  }),
}
