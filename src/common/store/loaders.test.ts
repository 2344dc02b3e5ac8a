/*
 * Runs the loaders of the root store against prepared answers and checks what is asked, what is
 * held afterwards and what the callers receive. Each test builds its services with freshServices,
 * which records the requests. Races follow one pattern: held() withholds the answers, vi.waitFor
 * waits until a request is out, the test changes the login, company, shop or quantity, and then it
 * answers in the order it wants. An answer that has become outdated must not reach the store, and
 * its caller gets the current data instead.
 */
import { describe, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { HttpFailure } from '@/platform/http'
import { freshServices, malformed, type SentRequest } from '../../../tests/support/services'
import type { ResponseEnvelope } from '../api'
import type { UserProfile } from '../api/account'
import type { HomeConfig, MineConfig } from '../api/home'
import type { ShopRecord } from '../api/shop'
import { holdQuantity } from './cart'

const CONFIG = '/api/app/config/template'
const PROFILE = '/api/user/profile'

/** Answers that a test gives when it likes, in the order of the requests. */
function held() {
  const waiting: { request: SentRequest; answer: (envelope: Partial<ResponseEnvelope>) => void }[] = []
  // The resolver of the promise is stored as answer, so the request stays open until the test
  // calls it. waiting[0] belongs to the first request, whatever is answered first.
  const take = (request: SentRequest) => new Promise<object>((answer) => waiting.push({ request, answer }))
  return { waiting, take }
}

const pathsOf = (sent: SentRequest[]) => sent.map(({ path }) => path)
/**
 * Turns a rejection into a value that can be compared; one without a reason becomes 'rejected'.
 * Since the handler is attached at once, a promise may fail while the test is still waiting for
 * something else.
 */
const settled = (promise: Promise<unknown>) =>
  promise.then(
    () => 'resolved',
    (reason) => reason ?? 'rejected',
  )

describe('getHomeConfig', () => {
  it('asks once for all who wait, with the template of the launch', async () => {
    const { services, sent } = freshServices({
      answers: { [CONFIG]: { data: { skin: { color: '111111' } } } },
    })
    const { store } = services
    store.queryVal = { templateId: '12' } as typeof store.queryVal
    // The third call names a template of its own, yet it joins the request under way, which
    // carries the '12' of the launch.
    const answers = await Promise.all([
      store.getHomeConfig(),
      store.getHomeConfig(),
      store.getHomeConfig({ templateId: 1 }),
    ])
    expect(answers).toEqual(Array(3).fill({ skin: { color: '111111' } }))
    // This call comes after the answer and is served from the held configuration, so the list of
    // requests stays at one.
    await store.getHomeConfig()
    expect(sent).toMatchObject([{ path: CONFIG, params: { templateId: '12' } }])
  })

  it('holds a setting that is null as one that is not set', async () => {
    // A null inside a list drops out altogether, which moves the record behind it to the front. 0
    // and the empty text are values and stay.
    const data = malformed({ skin: null, mine: { a: null, b: 0, list: [null, { c: null, d: '' }] } })
    const { store } = freshServices({ answers: { [CONFIG]: { data } } }).services
    const config = { mine: { b: 0, list: [{ d: '' }] } }
    // The strict comparison also fails on a key that is present but undefined. Both the returned
    // and the held configuration have to pass it.
    expect([await store.getHomeConfig(), store.homeConfig]).toStrictEqual([config, config])
  })

  it('clears a setting that the newer ones hold as null', async () => {
    const mine = { kefu: 'https://a.cn', share: { shareId: 'gh_1', imgs: {} }, cart: { recommendCell: 2 } }
    // Null clears a setting of mine, here kefu and share.shareId. The empty cart record clears
    // nothing, so recommendCell stays 2.
    const data = malformed({ mine, newMine: { kefu: null, share: { shareId: null }, cart: {} } })
    const { store } = freshServices({ answers: { [CONFIG]: { data } } }).services
    await store.getHomeConfig()
    // The empty warehouse comes from the getter, which adds one to any configuration; the wording
    // for dealers is missing because no purpose is set.
    expect(store.mine).toStrictEqual({ share: { imgs: {} }, cart: { recommendCell: 2 }, warehouse: {} })
  })

  it('keeps the held configuration when an answer has none', async () => {
    const answers = { [CONFIG]: { data: null } }
    const { store } = freshServices({ answers }).services
    expect(await settled(store.getHomeConfig())).toEqual({ msg: '配置错误' })
    expect(store.homeConfig).toBeNull()
    store.homeConfig = { skin: { color: '222222' } }
    // An argument, even an empty one, asks anew although a configuration is held. Its failure must
    // leave the colour in place.
    expect(await settled(store.getHomeConfig({}))).toEqual({ msg: '配置错误' })
    expect(store.pageColor).toBe('#222222')
  })

  it("never holds another tenant's late answer", async () => {
    const { waiting, take } = held()
    const { services } = freshServices({ answers: { [CONFIG]: take } })
    const { store } = services
    const early = store.getHomeConfig()
    await vi.waitFor(() => expect(waiting).toHaveLength(1))
    // The header comes first in companyCode, so from here on the app belongs to another tenant
    // while the first request is still open.
    store.queryVal = { header: 'other' } as typeof store.queryVal
    const late = store.getHomeConfig()
    await vi.waitFor(() => expect(waiting).toHaveLength(2))
    expect(waiting[1]?.request.headers['x-platform']).toBe('other')
    waiting[1]?.answer({ data: { skin: { color: '222222' } } })
    await late
    waiting[0]?.answer({ data: { skin: { color: '111111' } } })
    // The early caller gets the configuration of the present tenant, not the '111111' of its own
    // late answer.
    expect(await early).toEqual({ skin: { color: '222222' } })
    expect(store.pageColor).toBe('#222222')
  })
})

describe('getProfile', () => {
  it('asks once for all who wait, and anew for whoever needs a newer answer', async () => {
    const answers = { [PROFILE]: { data: { info: { user_id: 1 } } } }
    const { services, sent } = freshServices({ answers, token: 'a' })
    const { store } = services
    // The first two calls share one request and true starts a second. The last call comes after
    // that and needs no third.
    await Promise.all([store.getProfile(), store.getProfile(), store.getProfile(true), store.getProfile()])
    expect(pathsOf(sent)).toEqual([PROFILE, PROFILE])
  })

  // The balance of 1990 is held as '19.9', a hundredth of it as text, and an amount that is
  // missing as '0'. The unread total comes as text and has to be held as a number.
  const profile = {
    info: { user_id: 1 },
    account: { amt_balance: 1990 },
    stations: { un_read_total: malformed('3') },
  }

  it('completes the record and counts the unread messages', async () => {
    const { store } = freshServices({ token: 't', answers: { [PROFILE]: { data: profile } } }).services
    expect((await store.getProfile()).account).toMatchObject({ _balance: '19.9', _available: '0' })
    expect(store).toMatchObject({ unReadMsg: 3, hasLogin: true })
  })

  it('counts the unread messages of a user who follows another', async () => {
    const { store } = freshServices({ token: 't', answers: { [PROFILE]: { data: profile } } }).services
    // Another user's profile is already held, so the count must be taken from the new answer also
    // when it replaces somebody.
    store.changUserInfo({ info: { user_id: 2 } })
    await store.getProfile(true)
    expect(store.unReadMsg).toBe(3)
  })

  // The last column tells whether login and profile outlast the failure. Only the two codes of a
  // lapsed login end them; refusals, a dead network and unusable answers do not.
  it.each([
    ['a lapsed login', { code: -23 }, {}, false],
    ['a lapsed login in enterprise chat', { code: -33 }, { isWxwork: true }, false],
    ['a refusal', { code: 500, msg: '系统繁忙' }, {}, true],
    ['no network', new HttpFailure('network'), {}, true],
    ['an empty answer', { data: null }, {}, true],
    ['an answer without the user', { data: { account: {} } }, {}, true],
  ])('after %s', async (_, answer, config, stays) => {
    const { store } = freshServices({ token: 't', config, answers: { [PROFILE]: answer } }).services
    // Puts a user in place first, so that there is something to lose or to keep.
    store.changUserInfo({ info: { user_id: 1 } })
    expect(await settled(store.getProfile(true))).not.toBe('resolved')
    expect(store.hasLogin).toBe(stays)
    expect(store.userInfo !== null).toBe(stays)
  })

  it('still serves the held profile after a reload that failed', async () => {
    // The answer is looked up at each request, so assigning the variable changes what the next one
    // receives.
    let answer: object = { data: profile }
    const { store } = freshServices({ token: 't', answers: { [PROFILE]: () => answer } }).services
    await store.getProfile()
    answer = new HttpFailure('network')
    expect(await settled(store.getProfile(true))).not.toBe('resolved')
    // The network is still down here. The balance can therefore only come from the profile that
    // was held before the failed reload.
    expect((await store.getProfile()).account?._balance).toBe('19.9')
  })

  it("after another login asks again, although that login's first question had no answer", async () => {
    let answer: object = { data: profile }
    const { store, token } = freshServices({ token: 't', answers: { [PROFILE]: () => answer } }).services
    await store.getProfile()
    // Another token means another login, for which the profile of user 1 no longer counts.
    token.remove()
    token.set('u')
    answer = new HttpFailure('network')
    await settled(store.getProfile(true))
    answer = { data: { info: { user_id: 2 } } }
    // The failed question must not let the old profile pass for that of the new login. Hence this
    // call asks once more and finds user 2.
    expect((await store.getProfile()).info.user_id).toBe(2)
  })

  it('holds no profile that arrives after the logout', async () => {
    const { waiting, take } = held()
    const { services } = freshServices({ token: 't', answers: { [PROFILE]: take, '/api/user/logout': {} } })
    const asked = settled(services.store.getProfile())
    await vi.waitFor(() => expect(waiting).toHaveLength(1))
    // The logout falls between request and answer. Although the answer itself is good, the caller
    // is told of a lapsed login and nothing is stored.
    services.token.logout()
    waiting[0]?.answer({ data: profile })
    expect(await asked).toMatchObject({ code: -23 })
    expect(services.store).toMatchObject({ userInfo: null, hasLogin: false })
  })

  it('holds no profile of a company that the user has left meanwhile', async () => {
    const { waiting, take } = held()
    const { store } = freshServices({ token: 't', answers: { [PROFILE]: take } }).services
    const asked = settled(store.getProfile())
    await vi.waitFor(() => expect(waiting).toHaveLength(1))
    // Following a link of another company empties the held profile and changes the header for all
    // later requests.
    store.followLink({ header: 'other' })
    waiting[0]?.answer({ data: profile })
    // The first answer is dropped and the question is put again, now to the new company.
    await vi.waitFor(() => expect(waiting).toHaveLength(2))
    expect([waiting[1]?.request.headers['x-platform'], store.userInfo]).toEqual(['other', null])
    // A refusal from the new company shows that nothing falls back on the profile of the former
    // one.
    waiting[1]?.answer({ code: 403, msg: '请重新登录' })
    expect(await asked).toMatchObject({ code: 403 })
    expect(store.userInfo).toBeNull()
  })

  it('sends a frozen user to the notice, each time', async () => {
    const frozen = { info: { user_id: 1, user_state: 2 } }
    const { services, sent, pages } = freshServices({ token: 't', answers: { [PROFILE]: { data: frozen } } })
    // The second round sends no request: the frozen state is read from the held profile, and the
    // user is led to the notice again. The promise rejects with the profile itself.
    for (let time = 0; time < 2; time++) {
      expect(await settled(services.store.getProfile())).toMatchObject(frozen)
    }
    expect(vi.mocked(pages.reLaunch).mock.calls).toEqual(
      Array(2).fill(['/pages_sub/login/frozen?type=freeze']),
    )
    expect(pathsOf(sent)).toEqual([PROFILE])
  })
})

describe('getShop', () => {
  const shop: ShopRecord = { shop_id: 5, user_id: 1, user_state: 2, company: { shop_id: 9 } }
  const agent: HomeConfig = { app: { purpose: 'agent' } }

  // The configuration decides which of the two answers is used: the purpose 'agent' leads to
  // /api/shop/info, and none to /api/home/conf. Setting it directly saves a request for it.
  function withShop(config: HomeConfig, user: UserProfile | null = null) {
    const fresh = freshServices({
      answers: {
        '/api/shop/info': { data: { shop, my_shop: { shop_id: 6 } } },
        '/api/home/conf': { data: { shop } },
      },
    })
    fresh.services.store.homeConfig = config
    fresh.services.store.userInfo = user
    return fresh
  }

  it('shows a frozen shop to its owner only', async () => {
    // The id is text here and a number in the shop, and still has to count as the same user.
    const own = withShop(agent, { info: { user_id: '1' } })
    expect((await own.services.store.getShop()).my_shop).toEqual({ shop_id: 6 })

    const other = withShop(agent, { info: { user_id: 2 } })
    expect(await settled(other.services.store.getShop())).toBe('rejected')
    // The sid in the address is 9, the shop_id of the company record, and not the 5 of the shop
    // itself.
    expect(other.pages.reLaunch).toHaveBeenCalledExactlyOnceWith(
      '/pages_sub/login/frozen?type=freeze&isShop=1&sid=9',
    )
  })

  // A login without a held profile says nothing of who the user is. The loader has to fetch the
  // profile before it judges a frozen shop, or the owner would be sent away.
  it('knows the owner although the profile comes later', async () => {
    const { services, pages } = freshServices({
      token: 't',
      answers: { '/api/shop/info': { data: { shop } }, [PROFILE]: { data: { info: { user_id: 1 } } } },
    })
    services.store.homeConfig = agent
    expect((await services.store.getShop()).shop_id).toBe(5)
    expect(pages.reLaunch).not.toHaveBeenCalled()
  })

  it("shows the user's own shop when asked to", async () => {
    const { store } = withShop(agent).services
    expect((await store.getShop({ toMyShop: true })).shop_id).toBe(6)
  })

  it('stays in the shop chosen last when an earlier answer comes later', async () => {
    const { waiting, take } = held()
    const { store } = freshServices({ answers: { '/api/home/conf': take } }).services
    store.homeConfig = {}
    const early = store.getShop()
    const late = store.getShop({ flag: true, shop_id: 8 })
    await vi.waitFor(() => expect(waiting).toHaveLength(2))
    // The later request is answered first and puts shop 8 in place. When the answer with shop 5
    // follows, it is dropped, and the early caller is given shop 8, too.
    waiting[1]?.answer({ data: { shop: { shop_id: 8 } } })
    await late
    waiting[0]?.answer({ data: { shop: { shop_id: 5 } } })
    expect((await early).shop_id).toBe(8)
    expect(store.shop?.shop_id).toBe(8)
  })

  it.each([
    ['first', [1, 0]],
    ['last', [0, 1]],
  ])("stays in a link's shop when a page that needs any shop is answered %s", async (_, order) => {
    const { waiting, take } = held()
    const { services, sentTo } = freshServices({ token: 't', answers: { '/api/home/conf': take } })
    const { store } = services
    store.homeConfig = {}
    // Load 0 goes to the shop of the link and load 1 takes any shop. So index 1 is answered with
    // shop 5 and index 0 with shop 8, in either order.
    const loads = [store.getShop({ flag: true, shop_id: 8 }), store.getShop()]
    await vi.waitFor(() => expect(waiting).toHaveLength(2))
    for (const at of order) {
      waiting[at]?.answer({ data: { shop: { shop_id: at ? 5 : 8 } } })
      // Waiting here makes sure that one answer is fully dealt with before the next one arrives.
      await loads[at]
    }
    expect(store.shop?.shop_id).toBe(8)
    // The comparison also covers the length of the list: the visit is reported once, and for shop
    // 8 only.
    await vi.waitFor(() => expect(sentTo('/api/radar/action')).toMatchObject([{ shop_id: '8' }]))
  })

  it('keeps the whole record of the own shop when the user is in it already', async () => {
    const answers = {
      '/api/shop/info': { data: { shop: { shop_id: 6, phone: '400' }, my_shop: { shop_id: 6 } } },
    }
    const { store } = freshServices({ answers }).services
    store.homeConfig = agent
    // my_shop holds nothing but the id. Taking it over for shop 6 would lose the phone number that
    // the full record has.
    expect((await store.getShop({ toMyShop: true })).phone).toBe('400')
  })

  it.each([
    ['a shop that they were going to', { shop: { shop_id: 5 } }, { flag: true, shop_id: 8 }],
    ['the shop of a page that is being loaded anew', { shop: null }, {}],
  ])('leaves the next user out of %s that comes after the logout', async (_, before, options) => {
    const { waiting, take } = held()
    const answers = { '/api/home/conf': take, '/api/user/logout': {} }
    const { store, token } = freshServices({ token: 't', answers }).services
    // In both cases the link supplies the 8 that is asked for; the second case names no shop in
    // its options.
    store.followLink({ shop_id: '8' })
    Object.assign(store, { homeConfig: {}, ...before })
    const late = store.getShop(options)
    await vi.waitFor(() => expect(waiting).toHaveLength(1))
    expect(waiting[0]?.request.params.shop_id).toBe('8')
    token.logout()
    waiting[0]?.answer({ data: { shop: { shop_id: 8 } } })
    // After the logout the link's shop is forgotten, so the repeated request names none. Until its
    // answer comes, the store shows no shop, and the old answer with shop 8 is gone.
    await vi.waitFor(() => expect(waiting).toHaveLength(2))
    expect([waiting[1]?.request.params.shop_id, store.shop]).toEqual([undefined, null])
    waiting[1]?.answer({ data: { shop: { shop_id: 1 } } })
    expect((await late).shop_id).toBe(1)
  })

  it('knows a shop that somebody has chosen from one that the server has picked', async () => {
    // Answers with the shop that was asked for, and with shop 1 where the request names none, as a
    // server would that picks one itself.
    const answer = ({ params }: SentRequest) => ({ data: { shop: { shop_id: Number(params.shop_id ?? 1) } } })
    const { store } = freshServices({ answers: { '/api/shop/info': answer } }).services
    store.followLink({ picked_shop: '1' })
    store.homeConfig = agent
    await store.reloadShop()
    const chosen: unknown[] = []
    // Shop 1 was picked by the server, and asking for it while being in it makes no choice of it,
    // so shopId stays empty twice. Going to shop 2 with the flag makes it '2', which the last
    // call, without a flag, leaves alone.
    for (const options of [{}, { flag: true, shop_id: 1 }, { flag: true, shop_id: 2 }, { shop_id: 2 }]) {
      await store.getShop(options)
      await store.reloadShop()
      chosen.push(store.queryVal?.shopId)
    }
    expect([chosen, store.shop?.shop_id]).toEqual([['', '', '2', '2'], 2])
  })

  // Each row gives the launch parameters, the shops asked for in turn and the shopId that remains.
  // A shop picked by the server is entered again without becoming a choice.
  it.each([
    ['that the user had come to', { shop_id: '7' }, [7], '7'],
    ['that the server had picked', { picked_shop: '7' }, [7], ''],
    ['of the page, where that one is gone', { shop_id: '404' }, [404, 3], '3'],
  ])('enters after a reload the shop %s', async (_, launch, asked, shopId) => {
    const answer = ({ params }: SentRequest) =>
      params.shop_id === '404' ? { code: 404 } : { data: { shop: { shop_id: Number(params.shop_id) } } }
    const { services, sentTo } = freshServices({ answers: { '/api/shop/info': answer } })
    const { store } = services
    store.followLink(launch)
    store.homeConfig = agent
    // The page asks for shop 3, but the shop of the launch goes first. Only when that one answers
    // 404 is shop 3 asked for, and then it counts as chosen.
    await store.getShop({ shop_id: 3 })
    expect(sentTo('/api/shop/info').map(({ shop_id }) => Number(shop_id))).toEqual(asked)
    expect(store).toMatchObject({ queryVal: { shopId }, shop: { shop_id: asked.at(-1) } })
  })

  // Unlike a 404, neither a busy server nor a lapsed login says that the shop is gone. The second
  // call must therefore ask for shop 7 again instead of going on without it.
  it.each([{ code: 500, msg: '系统繁忙' }, { code: -23 }])(
    'gives up no shop for a refusal that may pass: %o',
    async (refusal) => {
      let answer: object = refusal
      const { services, sentTo } = freshServices({ answers: { '/api/shop/info': () => answer } })
      const { store } = services
      store.followLink({ shop_id: '7' })
      store.homeConfig = agent
      await expect(store.getShop()).rejects.toBeUndefined()
      answer = { data: { shop: { shop_id: 7 } } }
      await store.getShop()
      expect(sentTo('/api/shop/info')).toMatchObject([{ shop_id: '7' }, { shop_id: '7' }])
    },
  )

  it('asks for the one shop that the tenant pins', async () => {
    const { services, sent } = withShop({ mine: { agent: { shopId: 88 } } })
    // The pinned shop 88 goes before the 3 that the caller names, even with the flag set.
    await services.store.getShop({ flag: true, shop_id: 3 })
    expect(sent[0]).toMatchObject({ path: '/api/home/conf', params: { shop_id: '88', onlyshop: '1' } })
  })
})

it('recommends what is sold in the shop that is asked about', async () => {
  const answer = ({ params }: SentRequest) => ({ data: [{ list: [{ goods_id: Number(params.shop_id) }] }] })
  const { services, sentTo } = freshServices({ answers: { '/api/goods/recommend/new': answer } })
  const { store } = services
  Object.assign(store, { homeConfig: {}, shop: { shop_id: 5 } })
  const held = () => store.recommend?.[0]?.list?.[0]?.goods_id
  // Without an id the shop in use is meant, which is 5. The second call therefore finds its list
  // held, and only the third sends another request.
  for (const shop_id of [undefined, 5, 6]) await store.getRecommend({ shop_id })
  expect([held(), sentTo('/api/goods/recommend/new').length]).toEqual([6, 2])
  // The list now held is that of shop 6, so going back to the shop in use has to load again.
  await store.getRecommend()
  expect(held()).toBe(5)
})

it('recommends anew to a visitor who has signed in, and shows the old list until then', async () => {
  const answer = ({ headers }: SentRequest) => {
    // Notes what is on display at the moment of each request. held and shown are declared further
    // down, which works because no request is sent before them.
    shown.push(held())
    return { data: [{ list: [{ goods_id: headers['X-User-Token'] ? 2 : 1 }] }] }
  }
  const { store, token } = freshServices({ answers: { '/api/goods/recommend/new': answer } }).services
  Object.assign(store, { homeConfig: {}, shop: { shop_id: 5 } })
  const held = () => store.recommend?.[0]?.list?.[0]?.goods_id
  const shown: unknown[] = []
  await store.getRecommend()
  token.set('t')
  // Runs twice: the first call asks anew for the signed-in user, the second finds that list held.
  for (const _ of 'ab') await store.getRecommend()
  // Nothing was shown at the first request and list 1 at the second, which proves that the old
  // list was not cleared early. Three entries mean that there were just two requests.
  expect([...shown, held()]).toEqual([undefined, 1, 2])
})

it('recommends to the next user what is theirs', async () => {
  const { waiting, take } = held()
  const { store, token } = freshServices({
    token: 't',
    answers: { '/api/goods/recommend/new': take },
  }).services
  Object.assign(store, { homeConfig: {}, shop: { shop_id: 5 } })
  const asked = store.getRecommend()
  await vi.waitFor(() => expect(waiting).toHaveLength(1))
  // The login changes while the answer for the former user is still open. That answer is thrown
  // away, and the same caller receives the list of the next user.
  token.set('next')
  const ofUser = (goods_id: number) => ({ data: [{ list: [{ goods_id }] }] })
  waiting[0]?.answer(ofUser(1))
  await vi.waitFor(() => expect(waiting).toHaveLength(2))
  waiting[1]?.answer(ofUser(2))
  expect([await asked, store.recommend]).toMatchObject([ofUser(2).data, ofUser(2).data])
})

describe('getCartList', () => {
  // A line uses its id for the goods as well. Its spec has a picture without a thumbnail, which
  // has to come from the head.
  const line = (id: number, spec_id: number) => ({
    id,
    goods_id: id,
    shop_id: 5,
    num: 2,
    head: [{ pic_thumb: 'head' }],
    spec: { spec_id, price: 100, img: [{ pic_origin: 'own' }] },
  })

  // Without a policyId the tenant has no pools, while 0 stands for a pool whose cart is the
  // ordinary one. isDown is asked at each request, so a test can cut the network midway, and
  // stored hands over what an earlier session has kept.
  function withCart(policyId?: number, isDown = () => false, stored = {}) {
    const fresh = freshServices({
      token: 't',
      stored,
      answers: {
        '/api/cart/goods/list': () =>
          isDown() ? new HttpFailure('network') : { data: [line(1, 7), line(2, 8)] },
        '/api/policy/cart/list': { data: [line(3, 7)] },
        '/api/policy/bank/allaccount': { data: { policyList: [{ policyId, policyEnable: 1 }] } },
      },
    })
    const mine: MineConfig = {
      warehouse: { hasPolicy: policyId !== undefined, showBtn: 1 },
      category: { addNumberToCart: 1 },
    }
    fresh.services.store.homeConfig = { app: { purpose: 'dealer' }, mine }
    fresh.services.store.shop = { shop_id: 5 }
    return fresh
  }

  it('keeps ticks by spec until the stock mode changes', async () => {
    const { services, sent } = withCart()
    const { store, warehouse } = services
    await store.getCartList({ id: 7 })
    // The ids are those of specs, not of lines. The second call reloads, adds a tick for spec 8
    // and has to carry over the one for spec 7.
    await store.getCartList({ id: 8 })
    expect([...store.cartList]).toMatchObject([
      { _check: true, _num: 2, spec: { img: [{ pic_thumb: 'head', pic_origin: 'own' }] } },
      { _check: true },
    ])
    expect(store.cartObj).toMatchObject({ 1: { 7: { id: 1, num: 2 } }, 2: { 8: { id: 2 } } })
    // Answered from the held list, which is why only three requests are counted at the end.
    await store.getCartList()
    // The key changes from 'purchase,5,' to 'reserve,5,'. The same specs come back, but their
    // ticks belong to the other cart.
    warehouse.setDHType('online')
    await store.getCartList()
    expect(store.cartList.some(({ _check }) => _check)).toBe(false)
    expect(sent.map(({ params }) => params.cart_type)).toEqual(['purchase', 'purchase', 'reserve'])
  })

  it.each([
    [5, [true, false]],
    [6, [false, false]],
  ])('finds the ticks of shop 5 after a reload in shop %i', async (shop_id, ticks) => {
    const before = withCart()
    await before.services.store.getCartList({ id: 7 })
    // The watcher writes the ticks a moment after the list has changed. Without this wait,
    // before.kept would be read too early.
    await nextTick()
    const { store } = withCart(undefined, () => false, Object.fromEntries(before.kept)).services
    // Before the shop is known, the cart is empty.
    store.shop = null
    // An empty cart passes through the store here and must not overwrite the stored ticks, which
    // are needed only once the shop is known.
    await store.getCartList()
    store.shop = { shop_id }
    expect((await store.getCartList()).map(({ _check }) => _check)).toEqual(ticks)
  })

  it('passes no tick on to the same spec in another unit', async () => {
    const byBox = { ...line(2, 7), goods_id: 1, buy_unit: { unit_id: 3, unit_num: 12 } }
    const { services } = freshServices({
      token: 't',
      answers: { '/api/cart/goods/list': { data: [line(1, 7), byBox] } },
    })
    const { store } = services
    store.homeConfig = { mine: { category: { addNumberToCart: 1 } } }
    store.shop = { shop_id: 5 }
    const ticks = async (chosen: { id: number; unit_id?: number } | true) =>
      (await store.getCartList(chosen)).map(({ _check }) => _check)
    expect(await ticks({ id: 7 })).toEqual([true, false])
    expect(await ticks(true)).toEqual([true, false])
    // Both units need an entry of their own under goods 1; keyed by spec alone, one would replace
    // the other.
    expect(Object.values(store.cartObj?.[1] ?? {})).toHaveLength(2)
    expect(await ticks({ id: 7, unit_id: 3 })).toEqual([true, true])
  })

  it('keeps the cart of one pool apart from that of another', async () => {
    const { services, sent } = withCart(4)
    const { store, warehouse } = services
    await store.getCartList({ id: 7 })
    warehouse.setPolicyList([4, 6].map((policyId) => ({ policyId, policyEnable: 1 })))
    // Both pools answer with the same line, so the tick would carry over if the key of the cart
    // did not contain the pool.
    warehouse.setPolicy({ policyId: 6 })
    expect((await store.getCartList()).map(({ _check }) => _check)).toEqual([false])
    expect(sent.at(-1)?.params).toMatchObject({ policyId: '6' })
  })

  // The pool's cart is asked for with names in camel case, the ordinary one with underscores. An
  // id of 0 leads to the latter although the tenant has pools.
  it.each([
    [4, { path: '/api/policy/cart/list', params: { policyId: '4', shopId: '5', cartType: 'purchase' } }],
    [0, { path: '/api/cart/goods/list', params: { shop_id: '5', cart_type: 'purchase' } }],
  ])('asks for the cart of the policy %i', async (policyId, request) => {
    const { services, sent } = withCart(policyId)
    await services.store.getCartList()
    expect(sent.at(-1)).toMatchObject(request)
  })

  it("never shows one stock mode's lines under the other", async () => {
    const { waiting, take } = held()
    const { services } = freshServices({ token: 't', answers: { '/api/cart/goods/list': take } })
    const { store, warehouse } = services
    store.homeConfig = { app: { purpose: 'dealer' }, mine: { warehouse: { showBtn: 1 } } }
    store.shop = { shop_id: 5 }
    const early = store.getCartList()
    await vi.waitFor(() => expect(waiting).toHaveLength(1))
    // The request for 'purchase' is still open. Its lines would fit the screen but belong to the
    // other mode, so the loader drops them and asks once more.
    warehouse.setDHType('online')
    waiting[0]?.answer({ data: [line(1, 7)] })
    await vi.waitFor(() => expect(waiting).toHaveLength(2))
    waiting[1]?.answer({ data: [line(2, 8)] })
    expect((await early).map(({ id }) => id)).toEqual([2])
    // The last place of the key is empty because there is no pool.
    expect(store.cartList._cart).toBe('reserve,5,')
  })

  it('takes no lines that were asked for before a quantity has changed', async () => {
    const { waiting, take } = held()
    const { services } = freshServices({
      token: 't',
      answers: { '/api/cart/goods/list': take, '/api/cart/goods/update': {} },
    })
    const { store, $ajax } = services
    store.homeConfig = {}
    store.shop = { shop_id: 5 }
    store.setCartList([{ ...line(1, 7), _check: false, _left: 0, _num: 2 }])
    const lines = store.getCartList(true)
    await vi.waitFor(() => expect(waiting).toHaveLength(1))
    // A list counts as outdated only if a change was noted and the quantities differ. This request
    // stands for the first condition, and holdQuantity below, which turns 2 into 3, for the
    // second.
    await $ajax('/api/cart/goods/update', { id: 1, num: 1, cart_type: 'default' }, { type: 'post' }).promise()
    holdQuantity(store, 1, 3)
    // This answer still says 2. Holding it would undo the change on the screen, so the lines are
    // asked for again.
    waiting[0]?.answer({ data: [line(1, 7)] })
    await vi.waitFor(() => expect(waiting).toHaveLength(2))
    waiting[1]?.answer({ data: [{ ...line(1, 7), num: 3 }] })
    expect((await lines).map(({ num }) => num)).toEqual([3])
  })

  it('asks once when the login has lapsed, and opens no login page', async () => {
    const { services, sent, pages } = freshServices({
      token: 't',
      answers: { '/api/cart/goods/list': { code: -23 } },
    })
    services.store.homeConfig = {}
    services.store.shop = { shop_id: 5 }
    services.store.setLoginStatus(2)
    expect(await services.store.getCartList()).toHaveLength(0)
    // The lapsed login also makes the answer outdated, which alone would lead to a second request.
    // The check for a missing token comes first and ends the load with an empty cart.
    expect(sent).toHaveLength(1)
    expect(pages.navigateTo).not.toHaveBeenCalled()
  })

  it('keeps lines and ticks through a failed load, and tells of it until one succeeds', async () => {
    let isDown = false
    const { store } = withCart(undefined, () => isDown).services
    await store.getCartList({ id: 7 })
    isDown = true
    // The held list belongs to the same cart, so it stays as it is and only gains the failure.
    const kept = await store.getCartList(true)
    expect(kept.map(({ _check }) => _check)).toEqual([true, false])
    expect(kept._failure).toMatchObject({ msg: '网络异常' })
    expect(store.cartObj).not.toBeNull()
    isDown = false
    // Needs no argument to ask again: a list with a failure on it no longer counts as held.
    const fresh = await store.getCartList()
    expect(fresh.map(({ _check }) => _check)).toEqual([true, false])
    expect(fresh._failure).toBeUndefined()
  })

  it('asks anew after an answer that was lost, and keeps the ticks', async () => {
    const { services, sentTo } = withCart()
    await services.store.getCartList({ id: 7 })
    services.changes.note()
    // Puts the loss later than the mark at which the lines were asked for, which makes the held
    // list doubtful.
    services.changes.lostAt = services.changes.mark()
    expect((await services.store.getCartList()).map(({ _check }) => _check)).toEqual([true, false])
    // The reload has moved that mark up to the loss, so this call is served from the store and the
    // count stays at two.
    await services.store.getCartList()
    expect(sentTo('/api/cart/goods/list')).toHaveLength(2)
  })

  it("shows no other shop's lines when its cart cannot be read", async () => {
    let isDown = false
    const { store } = withCart(undefined, () => isDown).services
    await store.getCartList()
    isDown = true
    store.shop = { shop_id: 6 }
    // The held lines carry the key of shop 5. As they don't belong to shop 6, an empty list takes
    // their place, and the index goes with them.
    expect(await store.getCartList(true)).toHaveLength(0)
    expect(store.cartList._failure).toBeDefined()
    expect(store.cartObj).toBeNull()
  })
})

// The columns are the shop in use, whether it was chosen, the shop that the link names and the
// shop expected in the end. A chosen shop of company 3 goes before the link; in the other cases
// the link decides, and without one the server picks shop 5.
it.each([
  ['stays in the chosen shop', { shop_id: 6, company_id: 3 }, true, '8', 6],
  ['leaves the default shop', { shop_id: 6, company_id: 3 }, false, undefined, 5],
  ["leaves another company's shop", { shop_id: 6, company_id: 4 }, true, undefined, 5],
  ["leaves it for a link's", { shop_id: 6, company_id: 4 }, true, '8', 8],
])("switches to another company's login and %s", async (_, shop, isChosen, shop_id, held) => {
  const { services, sent } = freshServices({
    config: { isDvBo: true },
    token: 'old',
    answers: {
      '/api/user/login_by_company': { data: { token: 'new' } },
      [CONFIG]: { data: {} },
      [PROFILE]: { data: { info: { user_id: 1 } } },
      '/api/home/conf': ({ params }) => ({
        data: { shop: { shop_id: Number(params.shop_id ?? 5), phone: 'new' } },
      }),
    },
  })
  services.store.followLink({ shop_id: isChosen ? '6' : '' })
  services.store.shop = shop
  await services.store.loginByToken({ company_id: '3', shop_id })
  // The phone number shows that the record was loaded anew under the new login, even where the
  // shop itself stays the same.
  await vi.waitFor(() => expect(services.store.shop).toEqual({ shop_id: held, phone: 'new' }))
  expect(services.token).toMatchObject({ token: 'new', isDv: '3' })
  // The first request is the login and still goes out under the old token. Any later one with that
  // token would ask as the wrong user.
  for (const request of sent.slice(1)) expect(request.headers['X-User-Token']).toBe('new')
})

// The last column holds the company in use and the header kept from the link. Only a profile that
// names a different company clears the header, after which companyCode falls back on the profile.
it.each([
  ['another company', 'entered', ['entered', '']],
  ['the company of the link', 'linked', ['linked', 'linked']],
  ['a company that its profile does not name', undefined, ['linked', 'linked']],
])("goes on from a link to %s, and takes the sharer's code along", async (_, app_code, named) => {
  const { services, sentTo, runtime } = freshServices({
    config: { isDvBo: true },
    token: 'old',
    answers: {
      '/api/user/login_by_company': { data: { token: 'new' } },
      [CONFIG]: { data: {} },
      [PROFILE]: { data: { info: { user_id: 1 }, app_code } },
      '/api/home/conf': { data: { shop: { shop_id: 5 } } },
    },
  })
  const { store } = services
  store.followLink({ header: 'linked', invite_code: 'YX9' })
  // Drops the calls that following the link has made, so that only those of the login are looked
  // at.
  runtime.forgetLaunch.mockClear()
  await store.loginByToken({ company_id: 3 })
  expect([store.companyCode, store.queryVal?.header]).toEqual(named)
  // Each call gets a list of names, and two levels of flattening turn all calls into one list. The
  // header must leave the launch parameters exactly when it leaves queryVal, or a reload would
  // bring back the former company.
  expect(runtime.forgetLaunch.mock.calls.flat(2).includes('header')).toBe(!named[1])
  expect(sentTo('/api/user/login_by_company')).toEqual([{ company_id: '3', invite_code: 'YX9' }])
})
