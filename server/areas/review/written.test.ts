// @vitest-environment node
import { expect, test } from 'vitest'
import { findOrder, refundOrder } from '../../model/orders'
import { openPlace } from '../../model/testing'
import { callAs } from '../../testing'

test('only the buyer reviews, only what is completed, and only once; an anonymous one stays so', () => {
  const place = openPlace()
  // Sends one review for each line of the order and gives the goods of the first line. The null
  // parentId makes it a first review and not a follow-up, and score 0 is the lowest one accepted.
  function review(userId: number, orderId: number) {
    const param = findOrder(place, orderId).lines.map(({ goodsId, specId }) => ({
      goodsId,
      specId,
      orderId,
      score: 0,
      anonymity: 1 as const,
      desc: '一般',
      pic: [],
      cover: '',
      video: '',
      parentId: null,
    }))
    callAs({ ...place, userId }, 'POST /api/goods/remark/create', { param })
    return param[0]?.goodsId ?? 0
  }
  // A stranger and an order in the wrong state are tried before the review that succeeds.
  expect(() => review(1004, 100004)).toThrow(expect.objectContaining({ msg: '没有权限' }))
  expect(() => review(1001, 100003)).toThrow(expect.objectContaining({ msg: '当前订单状态不允许此操作' }))

  const goodsId = review(1001, 100004)
  // Written reviews come before the earlier ones, so a page of one holds what was just sent.
  const [newest] = callAs({ ...place, userId: 0 }, 'GET /api/goods/remark/list', { goodsId, page: 1, num: 1 })
  expect(newest).toMatchObject({ username: '匿名用户', avatar: undefined, score: 0 })
  expect(newest).not.toHaveProperty('orderId')
  expect(() => review(1001, 100004)).toThrow(expect.objectContaining({ msg: '该订单已评价，请勿重复提交' }))
})

test('nobody is asked about goods that were paid back, nor about the gift that stays', () => {
  const place = openPlace()
  const order = findOrder(place, 100004)
  // Asks the endpoint again on each call, so the states before and after the refund can be
  // compared.
  const state = () =>
    callAs({ ...place, userId: 1001 }, 'GET /api/order/detail', { order_id: 100004 })?.remark_state
  const before = state()
  // The first line is turned into a gift by hand; the remaining lines go into the refund with
  // their full counts.
  const [gift, ...bought] = order.lines
  if (gift) gift.notes.present = 1
  const kept = bought.map(({ id: lineId, count }) => ({ lineId, count }))
  refundOrder(place, order, { amount: order.total, kept })
  // The first value guards the test itself: with a single line in the order nothing would be left
  // as bought, and the states would prove little.
  expect([bought.length > 0, before, state()]).toEqual([true, 0, 2])
})
