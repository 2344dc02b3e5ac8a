/*
 * Tests the prices, limits, activity states and goods lists that a shopper meets. Each test opens
 * a place through shopper and calls the model or the catalogue functions directly, without going
 * through an endpoint. The expected ids and amounts belong to the goods planted in those places,
 * so a change to that data changes them too. Where a test orders or moves the clock, it reads the
 * same place before and after.
 */
import { describe, expect, test } from 'vitest'
import { readMedia } from '../../media'
import { activityStock, findActivity } from '../../model/activities'
import { DAY, HOUR } from '../../model/clock'
import { allGoods, findGoods, saleObstacle } from '../../model/goods'
import { cancelOrder, placeOrder } from '../../model/orders'
import { priceFor, type Way } from '../../model/prices'
import { openPlace, passTime } from '../../model/testing'
import { tenants } from '../../tenants'
import { filterGoods } from './catalogue'
import { toGoodsDetail, toGoodsRow, toLineFields } from './records'

const MAIN = 1001
/**
 * This user still counts as new: the offer for new users gives them 1000, where MAIN pays 1990.
 */
const NEW = 1008
/**
 * Makes the parts of a call that the tested functions read. It opens a place on every use, so
 * steps that must see each other's effects have to share one result.
 */
const shopper = (userId = MAIN, company = 'mall') => ({ ...openPlace(company), userId, headers: {} })

/**
 * Orders at the price in effect and notes on the line which activity or promotion gave it, so that
 * the purchase can be traced to them.
 */
function buy(call: ReturnType<typeof shopper>, specId: number, count: number) {
  const { price, activity, promotion } = priceFor(call, specId)
  const notes = { activityId: activity?.id, promotionId: promotion?.id }
  return placeOrder(call, {
    buyerId: call.userId,
    lines: [{ specId, count, price, notes }],
    delivery: { way: 'none' },
  })
}

test.each(tenants.map(({ code }) => code))('every picture of the goods of %s can be drawn', (code) => {
  // openPlace takes the company's code without its prefix.
  const call = shopper(0, code.replace('velmora-', ''))
  const text = JSON.stringify([
    allGoods(call).map((goods) => toGoodsDetail(call, goods)),
    call.tenant.categories,
  ])
  // Searching the serialized text finds picture addresses at any depth, whatever field holds them,
  // and the set checks each only once.
  const addresses = [...new Set(text.match(/\/media\/[^"\\]+/g))]
  // Comparing the failures with an empty list makes a failing run print the addresses that cannot
  // be drawn.
  expect(addresses.filter((address) => !readMedia(call.world, address))).toEqual([])
})

describe('the price in effect', () => {
  // The columns are the user, the spec, the way of buying and the expected price. An undefined way
  // is a plain purchase, as the two rows for spec 101350 show: 4200 alone and 3150 in a team.
  test.each<[string, number, number, Way | undefined, number]>([
    ['a running flash sale', MAIN, 101_300, undefined, 8960],
    ['one that has not begun', MAIN, 101_320, undefined, 8800],
    ['a group goods bought alone', MAIN, 101_350, undefined, 4200],
    ['the same in a team', MAIN, 101_350, 'group', 3150],
    ['a partial support', MAIN, 101_410, 'crowd_part', 100],
    ['an offer for new users, to one', NEW, 101_480, undefined, 1000],
    ['the same to an old one', MAIN, 101_480, undefined, 1990],
    ['a period discount', MAIN, 101_720, undefined, 4760],
    ['one whose window lies ahead', MAIN, 101_730, undefined, 2490],
    ['one for another level', MAIN, 101_770, undefined, 8900],
    ['one that the user has used up', MAIN, 101_780, undefined, 4990],
  ])('%s', (_, userId, specId, way, price) => {
    expect(priceFor(shopper(userId), specId, { way }).price).toBe(price)
  })

  test('a way whose activity is not running is refused', () => {
    const call = shopper()
    expect(() => priceFor(call, 101_360, { way: 'group' })).toThrow(
      expect.objectContaining({ msg: '活动暂未开始' }),
    )
    expect(() => priceFor(call, 101_370, { way: 'group' })).toThrow(
      expect.objectContaining({ msg: '活动已结束' }),
    )
  })

  test('a cart line of boxes costs what its pieces are ordered for', () => {
    const call = shopper()
    // priceFor gives the price of one piece and the pieces in a box, while the cart line shows the
    // whole box: 585 times 12 is 7020.
    const { price, pieces } = priceFor(call, 101_010, { unitId: 101_012 })
    expect([price, pieces]).toEqual([585, 12])
    expect(toLineFields(call, 101_010, 1001, 101_012).spec?.price).toBe(7020)
  })
})

test('an order uses up the limit and the quota of a flash sale, until it is cancelled', () => {
  const call = shopper()
  const left = () => [
    toGoodsDetail(call, findGoods(call, 10_130)).seckill?.can_buy_num,
    activityStock(call, findActivity(call, 'seckill', 1130), 101_300, 1001),
  ]
  // The shopper may buy 3 and the activity has 60. Two bought leave 1 and 58, and cancelling gives
  // both back.
  const order = buy(call, 101_300, 2)
  expect(left()).toEqual([1, 58])
  cancelOrder(call, order)
  expect(left()).toEqual([3, 60])
})

test('activities and timed sales follow the clock', () => {
  const call = shopper()
  const state = () => toGoodsRow(call, findGoods(call, 10_132)).seckill?.state
  expect([state(), saleObstacle(call, findGoods(call, 10_106))]).toEqual([0, expect.stringContaining('开售')])
  // The flash sale goes from state 0 to 1 within these seven hours, and a day later it has reached
  // 3. The timed goods lose their obstacle in the same step.
  passTime(call, 7 * HOUR)
  expect([state(), saleObstacle(call, findGoods(call, 10_106))]).toEqual([1, undefined])
  passTime(call, DAY)
  expect(state()).toBe(3)
})

describe('the list of goods', () => {
  const ids = (...given: Parameters<typeof filterGoods>) => filterGoods(...given).map(({ id }) => id)

  // Each row holds a filter and the ids it must leave, in order. The last two rows differ only in
  // read: with it askedShop ignores shop_id, so goods that shop 1002 does not sell are found after
  // all.
  test.each<[Parameters<typeof filterGoods>[1], number[]]>([
    [{ goods_name: '苹果 烟台' }, [10_000]],
    [{ queryStr: 'YX10003' }, [10_003]],
    [{ name_barcode: '69100030' }, [10_003]],
    [{ goods_type: 'vip' }, [10_117]],
    [{ feature: 'virtual' }, [10_108, 10_111, 10_113]],
    [{ is_shows: '0' }, [10_118, 10_119]],
    [{ cat_id: 100, tag_id: 1 }, [10_000]],
    [{ goods_name: '湖盐' }, []],
    [{ goods_name: '车厘子', coupon_id: 601 }, []],
    [{ goods_name: '铁观音', shop_id: 1002 }, []],
    [{ goods_name: '铁观音', shop_id: 1002, read: 'company' }, [10_009]],
  ])('is filtered by %o', (filter, wanted) => {
    expect(ids(shopper(), filter)).toEqual(wanted)
  })

  test('holds in a category what lies below it, and ends with what is sold out', () => {
    expect(ids(shopper(0, 'commission'), { cat_id: 110 })).toContain(40_000)
    // Goods are ranked by category first, so a sold-out one ends the whole list only if its
    // category comes last there.
    expect(ids(shopper(), { cat_id: 100 }).at(-1)).toBe(10_104)
  })

  test('leaves out the goods of another pool or stock', () => {
    const call = shopper(2001, 'dealer')
    // The pool is chosen by a header, so the three checks share one place and differ only in
    // header and filter.
    const inPool = (pool: string) => ({ ...call, headers: { 'x-policy': pool } })
    expect(ids(inPool('502'), { stock_type: 'cloud' })).toContain(20_120)
    expect(ids(inPool('502'), { stock_type: 'local' })).not.toContain(20_120)
    expect(ids(inPool('501'), { stock_type: 'cloud' })).not.toContain(20_120)
  })
})
