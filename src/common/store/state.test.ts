/*
 * Runs the central store on fresh services in each case: what the getters derive, which keys
 * `setVal` accepts and how lines leave the cart. Cases assign state directly or through mutations,
 * then read the outcome back from the store. Only the restart case links two stores, by handing
 * what the first has put in storage to the second.
 */
import { describe, expect, it } from 'vitest'
import { freshServices } from '../../../tests/support/services'
import type { UserProfile } from '../api/account'
import type { HomeConfig } from '../api/home'
import type { CartItem, CartList, StateChange, TitleRecord } from './types'

const dealer: HomeConfig = { app: { purpose: 'dealer' } }
const profile: UserProfile = { info: { user_id: 7, phone: '13800000000', nickname: '小王' } }

describe('the getters', () => {
  it('fall back before a configuration is held', () => {
    const { store } = freshServices().services
    expect(store.companyType).toBe('')
    expect(store.mine).toEqual({ warehouse: {} })
    expect(store.stock_cart_type).toEqual({ cart_type: 'default', stock_type: '' })
    expect(store.permission).toEqual({ order: 1, operate: 1, invite: 1 })
    expect(store.companyConfig).toEqual({})
    expect(store.kefuSession).toEqual({})
    // An empty colour short-circuits the font choice in `toPageStyle`, so the four names stay with
    // nothing behind them.
    expect(store.pageStyle).toBe('--mainColor:;--mainColorRGB: ;--fontColor:;--fontColorRGB: ;')
  })

  // The skin names its colour without the `#`. `f5f5f5` reaches the luma bound of 0.85 and gets
  // dark text, `ffe600` stays below it and gets white, and `231815` has a font colour of its own,
  // picked before luma is asked.
  it.each([
    ['e60012', '230,0,18', '#ffffff', '255,255,255'],
    ['f5f5f5', '245,245,245', '#333333', '51,51,51'],
    ['ffe600', '255,230,0', '#ffffff', '255,255,255'],
    ['231815', '35,24,21', '#dbb289', '219,178,137'],
  ])('write the style of the colour %s', (color, numbers, font, fontNumbers) => {
    const { store } = freshServices().services
    store.homeConfig = { skin: { color } }
    expect(store.pageStyle).toBe(
      `--mainColor:#${color};--mainColorRGB: ${numbers};--fontColor:${font};--fontColorRGB: ${fontNumbers};`,
    )
  })

  it("lay a dealer's own words over the built-in ones", () => {
    const { store } = freshServices().services
    store.homeConfig = {
      ...dealer,
      mine: { warehouse: { jinhuo: '进货', tihuo: '拿货' } },
      newMine: { warehouse: { tihuo: '自提' } },
    }
    // `newMine` wins over `mine`, which wins over the built-in words: `tihuo` ends as 自提, not 拿货,
    // and `yicang`, set by neither, keeps its default.
    expect(store.mine.warehouse).toMatchObject({ jinhuo: '进货', tihuo: '自提', yicang: '移仓' })
  })

  it('forbid ordering to a user who may not buy', () => {
    const { store } = freshServices().services
    store.homeConfig = dealer
    store.userInfo = {
      info: { ...profile.info, vip_allow_buy: 0 },
      permission: { order: 1, operate: 0, invite: 1 },
    }
    expect(store.permission).toEqual({ order: 0, operate: 0, invite: 1 })
  })

  it('tell customer service who the user is, without the login', () => {
    const { store } = freshServices({ token: 'secret' }).services
    store.changUserInfo(profile)
    expect(store.kefuSession).toEqual({
      openid: 7,
      mobile: '13800000000',
      weixin: '小王',
      nickName: '小王',
    })
  })
})

describe('setVal', () => {
  it('sets members of the state and members of its records', () => {
    const { store } = freshServices().services
    store.setVal({ key: 'titleObj', val: { title: '首页' } as TitleRecord })
    // A key with a slash needs its record in place, hence the call before. On a null record
    // nothing is set, as `shop/a` shows below.
    store.setVal({ key: 'titleObj/title', val: '我的' })
    expect(store.titleObj?.title).toBe('我的')
  })

  it('keeps the positioning mode and the shop view over a restart', () => {
    const { services, kept } = freshServices()
    services.store.setVal({ key: 'hasDing', val: false })
    services.store.setVal({ key: 'onGoshop', val: 'buyer' })
    services.store.setVal({ key: 'shareCode', val: 'x' })
    const { store } = freshServices({ stored: Object.fromEntries(kept) }).services
    // `false` survives because `readChoices` falls back with `??`, which replaces only null and
    // undefined. `shareCode` isn't among the choices it reads, so it is null again.
    expect([store.hasDing, store.onGoshop, store.shareCode]).toEqual([false, 'buyer', null])
  })

  it.each([
    '__proto__',
    '__proto__/polluted',
    'constructor/polluted',
    'queryVal/__proto__',
    'getToken',
    'shop/a',
  ])('leaves what is no member of the state alone: %s', (key) => {
    const { store } = freshServices().services
    const { getToken } = store
    // Gives `queryVal/__proto__` a real record, so that the member name itself has to be refused.
    store.queryVal = {} as typeof store.queryVal
    store.setVal({ key, val: { polluted: true } } as StateChange)
    expect({}).not.toHaveProperty('polluted')
    expect(store.queryVal).not.toHaveProperty('polluted')
    expect(store).not.toHaveProperty('polluted')
    expect(store.getToken).toBe(getToken)
    expect(store.shop).toBeNull()
  })
})

it('takes lines out of the cart with their quantities in the goods lists', () => {
  const { store } = freshServices().services
  const line = (id: number) => ({ id, goods_id: id * 10, spec: { spec_id: 1, price: 1 } }) as CartItem
  const quantity = { id: 1, shop_id: 1, num: 1, _num: 1 }
  store.setCartList(Object.assign([line(1), line(2), line(3)], { _one: true as const }))
  store.cartObj = { 10: { 1: quantity }, 20: { 1: quantity }, 30: { 1: quantity } }
  store.removeCartList(['1', 2])
  const left: CartList = store.cartList
  expect(left.map(({ id }) => id)).toEqual([3])
  // All quantities carry id 1, so matching on that would clear goods 30 too. The line with id 2
  // has goods 20 and spec 1: that entry becomes null, and its key stays.
  expect(store.cartObj).toEqual({ 10: { 1: null }, 20: { 1: null }, 30: { 1: quantity } })
})
