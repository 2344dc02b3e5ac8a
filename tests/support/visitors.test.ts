/*
 * Sets a price as a shop's owner, then reads the same goods without a login, once in that shop and
 * once with no shop named. All services share one development server, which carries the owner's
 * update to the visitors.
 */
import { expect, test } from 'vitest'
import { getGoodsDetail } from '@/areas/goods/getGoodsDetail'
import { POST_JSON } from '@/common/ajax/options'
import { createDevServer } from './devServer'
import { freshServices } from './services'

const GOODS = 30000

test('whoever looks around without a login sees the prices of the shop that they are in', async () => {
  const http = createDevServer()
  const enter = (token?: string) =>
    freshServices({ token, config: { header_platform: 'velmora-agent' }, modules: { http } }).services

  const owner = enter('dev-login-3004')
  const { shop_id } = await owner.store.getShop({ flag: true, toMyShop: true })
  const asked = { goodsId: GOODS, shopId: shop_id, type: 'modify' } as const
  const { data } = await owner.$ajax('/api/shop/goods/detail', asked).promise()
  // Each spec gets the same price, so it doesn't matter which one the visitor's answer lists
  // first.
  const specs = (data?.specs ?? []).map(({ specId }) => ({ specId, price: 12300 }))
  await owner.$ajax('/api/shop/goods/update', { goodsId: GOODS, type: 'modify', specs }, POST_JSON).promise()

  const priceIn = async (shop?: typeof shop_id) => {
    const visitor = enter()
    await visitor.store.getShop({ shop_id: shop })
    return (await getGoodsDetail({ goods_id: GOODS }, visitor).promise()).spec[0]?.price
  }
  expect(await priceIn(shop_id)).toBe(12300)
  // A price changed for all shops alike would pass the check above, but not this one.
  expect(await priceIn()).not.toBe(12300)
})
