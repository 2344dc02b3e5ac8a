import { describe, expect, it } from 'vitest'
import { freshServices } from '../../../tests/support/services'
import type { SellingPolicy } from '../api/dealer'
import type { CartItem } from './types'

describe('getToken', () => {
  it('opens one login page, and only where one is wanted', async () => {
    const { services, pages } = freshServices()
    const { store } = services
    await expect(store.getToken()).rejects.toBeUndefined()
    expect(pages.navigateTo).not.toHaveBeenCalled()
    store.setLoginStatus(0)
    await Promise.allSettled([store.getToken(), store.getToken(), store.getToken()])
    expect(pages.navigateTo).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
    expect(store.loginStatus).toBe(1)
  })

  it('drops the held login when forced', async () => {
    const { services, secrets } = freshServices({ token: 'old' })
    await expect(services.store.getToken()).resolves.toBe('old')
    services.store.setLoginStatus(2)
    await expect(services.store.getToken(true)).rejects.toBeUndefined()
    expect(services.token.token).toBeNull()
    expect(secrets.size).toBe(0)
    expect(services.store.loginStatus).toBe(0)
  })

  it.each([
    [1, 'redirectTo'],
    [2, 'navigateTo'],
  ] as const)('with %i pages of the live-only build calls %s', async (count, move) => {
    const { services, pages } = freshServices({ config: { isDvBo: true } })
    Object.assign(pages, { entries: Array(count) })
    services.store.setLoginStatus(0)
    await expect(services.store.getToken()).rejects.toBeUndefined()
    expect(pages[move]).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
  })
})

it('keeps the company of a login until the login goes', () => {
  const { token } = freshServices().services
  token.setDv({ token: 'a', companyId: 12 })
  token.set('b')
  expect([token.token, token.isDv]).toEqual(['b', 12])
  token.remove()
  expect([token.token, token.isDv, token.lapsedDv]).toEqual([null, null, 12])
  token.logout()
  expect(token.lapsedDv).toBeNull()
})

describe('logging out', () => {
  function signedIn() {
    const fresh = freshServices({ token: 'mine', answers: { '/api/user/logout': {} } })
    const { store, warehouse } = fresh.services
    const pool: SellingPolicy = { policyId: 3, policyEnable: 1 }
    store.changUserInfo({ info: { user_id: 1 } })
    store.setAddress({ name: '王', phone: '1', province: '', city: '', county: '', detail: '' })
    store.setNowList([{ goods_id: 1, num: 1, spec: { spec_id: 1, price: 100 } }])
    store.setCartList([{ id: 1 } as CartItem])
    store.cartObj = {}
    store.unReadMsg = 4
    store.shareCode = 'friend'
    store.chooseGoodsList = [{ goodsId: 1 }]
    warehouse.setAgent({ activated: 1 })
    warehouse.setMember({ user_id: 2 })
    warehouse.setGoods([{ goods_id: 2, spec_id: 1 }])
    warehouse.setPolicyList([pool])
    warehouse.setPolicy(pool)
    warehouse.setAccountPolicy(pool)
    return fresh
  }

  function expectNothingLeft({ services, kept }: ReturnType<typeof signedIn>) {
    const { store, warehouse } = services
    expect(store).toMatchObject({ address: null, cartObj: null, unReadMsg: null, shareCode: null })
    expect([store.cartList, store.nowList, store.chooseGoodsList]).toEqual([[], [], []])
    expect(warehouse).toMatchObject({
      agent: null,
      shiftMember: null,
      shiftGoods: null,
      allPolicyList: null,
      policyList: null,
      accountPolicyList: null,
      policy: null,
      accountPolicy: null,
    })
    expect(kept.has('policy_id')).toBe(false)
  }

  it("leaves the shop that is looked at, but not as the next visitor's own", () => {
    const { store, token } = signedIn().services
    store.shop = { shop_id: 5, my_shop: { shop_id: 5 } }
    token.logout()
    expect(store.shop).toEqual({ shop_id: 5 })
  })

  it('leaves nothing of the person and tells the server', () => {
    const fresh = signedIn()
    fresh.services.token.logout()
    expect(fresh.services.store).toMatchObject({ userInfo: null, hasLogin: false })
    expect(fresh.secrets.size).toBe(0)
    expectNothingLeft(fresh)
    expect(fresh.pages.reLaunch).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
    expect(fresh.sent).toMatchObject([
      { method: 'POST', path: '/api/user/logout', headers: { 'X-User-Token': 'mine' } },
    ])
  })

  it('asks the server for nothing without a login', () => {
    const { services, sent, pages } = freshServices()
    services.token.logout()
    expect(sent).toEqual([])
    expect(pages.reLaunch).toHaveBeenCalledOnce()
  })

  it("keeps a lapsed login's records for its own user only", () => {
    const fresh = signedIn()
    const { store } = fresh.services
    store.changUserInfo(null)
    store.changUserInfo({ info: { user_id: '1' } })
    expect(store.nowList).toHaveLength(1)
    expect(fresh.pages.renew).not.toHaveBeenCalled()
    store.changUserInfo(null)
    store.changUserInfo({ info: { user_id: 2 } })
    expect(store.userInfo?.info.user_id).toBe(2)
    expect(fresh.pages.renew).toHaveBeenCalledOnce()
    expectNothingLeft(fresh)
  })

  it('lets the next user go on with what was begun after it', () => {
    const { services } = signedIn()
    services.token.logout()
    services.store.setNowList([{ goods_id: 9, num: 1, spec: { spec_id: 1, price: 100 } }])
    services.store.changUserInfo({ info: { user_id: 2 } })
    expect(services.store.nowList).toHaveLength(1)
  })
})
