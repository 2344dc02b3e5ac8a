/*
 * Books stock with a request that times out and checks that a second try does not send it again.
 * The same steps run for a count, a stock-in and a stock-out, since `count` and `batch` both go
 * through `useMoving`.
 */
import { expect, test } from 'vitest'
import { useAction } from '@/components/action/action'
import { HttpFailure } from '@/platform/http'
import { mountSetup } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import { useBooking } from './booking'

const goods = [{ goodsId: 3, specs: [{ specId: 1, _num: 5 }] }]

test.each([
  ['盘点', '/api/stock/count/add'],
  ['入库', '/api/stock/batch/update'],
  ['出库', '/api/stock/batch/update'],
])('%s without an answer is looked for in the records before it is booked again', async (word, path) => {
  const { services, sentTo, feedback, pages } = freshServices({
    token: 'token',
    answers: { [path]: new HttpFailure('timeout') },
  })
  const { made: book } = mountSetup(services, () => {
    const booking = useBooking()
    return useAction((steps) =>
      word === '盘点' ? booking.count(steps, goods) : booking.batch(steps, word === '出库' ? 1 : 0, goods),
    )
  })
  feedback.modal.mockResolvedValue(false)
  // Both dialogs are answered with false. The first follows the timeout, the second comes before
  // anything is sent.
  for (const told of [`没有收到“${word}”的结果`, `上一次“${word}”没有收到结果`]) {
    await book()
    expect(feedback.modal.mock.lastCall?.[0].content).toContain(told)
  }
  expect([sentTo(path).length, pages.navigateTo.mock.calls.length]).toEqual([1, 1])
})
