/*
 * Checks the order in which faults in typed prices and stocks are reported, and how typed rows
 * become the changes that are sent.
 */
import { expect, test } from 'vitest'
import { findFault, priceWithProfit, toChange, toRow } from './pricing'

const spec = { specId: 1, price: 1500, suggestPrice: 1280, nAvailable: 10 }

test.for([
  ['', '1', '请填写售价'],
  ['abc', '1', '价格不正确'],
  ['-1', '1', '价格不正确'],
  ['0', '', '请填写库存'],
  ['1', '-2', '库存数量不允许为负数'],
  ['1', '1.5', '库存不正确'],
  ['0', '0', undefined],
] as const)('a price of "%s" and a stock of "%s"', ([_price, _nStock, message]) => {
  expect(findFault([{ ...spec, _price, _nStock }], true)).toBe(message)
})

test('a changed stock travels as its difference, a profit lies on the suggested price', () => {
  // Loads a stock of 10; left alone, the difference is 0 and `nStock` is omitted.
  const row = toRow(spec, 'modify')
  expect(toChange(row, 'modify')).toEqual({ specId: 1, price: 1500 })
  // A typed 7 over 10 is sent as -3.
  expect(toChange({ ...row, _price: '0', _nStock: '7' }, 'modify')).toEqual({
    specId: 1,
    price: '0',
    nStock: -3,
  })
  // 1280 plus a profit of 250 makes 1530.
  const picked = { ...toRow(spec, 'select'), _price: priceWithProfit(spec, '2.5'), _nStock: '7' }
  expect(toChange(picked, 'select')).toEqual({ specId: 1, price: 1530, nStock: 7 })
})
