/*
 * Checks how an activity's time range is shortened and when its footer button is disabled.
 */
import { expect, it } from 'vitest'
import { partsOf } from '@/common/method/instant'
import { marketFooterButton, timeRange } from './market'

/**
 * The first case must lie in the current year, whenever the tests run, for its year to be dropped.
 */
const year = partsOf(new Date()).year

it.each([
  [`${year}-03-01 10:00:00`, `${year}-03-05 10:00:00`, '03.01 10:00-03.05 10:00'],
  ['2020-03-01 10:00:00', '2020-03-05 10:00:00', '2020.03.01 10:00-03.05 10:00'],
  ['2020-12-31 10:00:00', '2021-01-01 10:00:00', '2020.12.31 10:00-2021.01.01 10:00'],
  ['2020-12-31 10:00:00', undefined, '2020.12.31 10:00-'],
])('tells the time from %s to %s', (beginTime, endTime, text) => {
  expect(timeRange({ beginTime, endTime })).toBe(text)
})

it('lets no shop join while a goods is off its shelves, with or without a warning', () => {
  // One of two goods off the shelves is enough, though unShelveGoods is not set.
  const goods = [1, 0].map((shelvesState) => ({ goodsName: '', shelvesState }))
  expect(marketFooterButton({ marketId: 1, state: 1, shopSelectable: true, goods })?.disabled).toBe(true)
})
