/*
 * Runs `renewRowPrices` against a canned goods detail. The rows are changed in place, so the tests
 * read the new price and name from the objects they passed in, and use the returned boolean where
 * it matters whether a price moved.
 */
import { expect, test } from 'vitest'
import { freshServices } from '../../../../tests/support/services'
import { renewRowPrices } from './rowPrices'

// The offer's 2000 needs both flag 1 and state 1; with either one different, the spec's own 5000
// counts.
test.each([
  ['a new user', 1, 1, 2000],
  ['a new user after the offer', 1, 2, 5000],
  ['anybody else', 0, 1, 5000],
])("the row of a new user's offer shows what it costs %s", async (_, new_user_flag, state, price) => {
  const new_user_act = { state, spec_list: [{ spec_id: 10, price: 2000 }] }
  const { services } = freshServices({
    answers: {
      '/api/goods/detail': {
        data: { goods_id: 1, spec: [{ spec_id: 10, price: 5000 }], new_user_act, new_user_flag },
      },
    },
  })
  const line = { goods_id: 1, num: 1, spec: { spec_id: 10, price: 2000 } }
  await renewRowPrices(services, [line])
  expect(line.spec.price).toBe(price)
})

test('a row that is bought alone shows the usual price, whatever a team pays', async () => {
  const group = { state: 1, spec: [{ spec_id: 10, group_price: 2000 }] } as const
  const { services } = freshServices({
    answers: { '/api/goods/detail': { data: { goods_id: 1, spec: [{ spec_id: 10, price: 5000 }], group } } },
  })
  const line = { goods_id: 1, num: 1, spec: { spec_id: 10, price: 5000 } }
  // The row already shows 5000, so false proves that the team's 2000 was not written into it.
  expect(await renewRowPrices(services, [line])).toBe(false)
})

// An answer without a name leaves the row the one it had.
test.each([
  ['中盒', '中盒'],
  [undefined, '大盒'],
])('the row says what is sold at the new price: %s', async (spec_name, name) => {
  const { services } = freshServices({
    answers: {
      '/api/goods/detail': { data: { goods_id: 1, spec: [{ spec_id: 10, price: 4000, spec_name }] } },
    },
  })
  const line = { goods_id: 1, num: 1, spec: { spec_id: 10, price: 5000, spec_name: '大盒' } }
  await renewRowPrices(services, [line])
  expect(line.spec).toEqual({ spec_id: 10, price: 4000, spec_name: name })
})

test('a goods that stands in several rows is asked for once', async () => {
  const spec = [
    { spec_id: 10, price: 5000 },
    { spec_id: 11, price: 6000 },
  ]
  const { services, sentTo } = freshServices({
    answers: { '/api/goods/detail': { data: { goods_id: 1, spec } } },
  })
  // A price of 1 matches neither spec, so both rows must be rewritten; sharing shop and goods,
  // they form one group and need one request.
  const lines = spec.map(({ spec_id }) => ({ goods_id: 1, num: 1, spec: { spec_id, price: 1 } }))
  expect(await renewRowPrices(services, lines)).toBe(true)
  expect(lines.map((line) => line.spec.price)).toEqual([5000, 6000])
  expect(sentTo('/api/goods/detail')).toHaveLength(1)
})
