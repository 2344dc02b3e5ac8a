/*
 * Checks how the warehouse store settles the stock mode, fetches the agent's record and chooses a
 * selling pool. Each case builds its own services with canned answers, puts the home configuration
 * and the user straight into the store, and calls one method or a short run of them. It then looks
 * at the store's state and at what went past it: values kept in storage, pages opened, requests
 * sent. The cases about logins change the token midway, because the store must tell one login's
 * answers from another's.
 */
import { describe, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { freshServices } from '../../../tests/support/services'
import type { SellingPolicy } from '../api/dealer'
import type { CompanyType, HomeConfig, MineConfig } from '../api/home'

const POOLS = '/api/policy/bank/allaccount'

describe('the stock mode', () => {
  // The columns are the case, the warehouse settings, the agent's level and the mode that the
  // getter must give.
  it.each<[string, MineConfig['warehouse'], number | undefined, string]>([
    ['without the switch', { showBtn: 0 }, undefined, 'offline'],
    ['for a level that is not let in', { showBtn: 1, showCloudLevel: [2, 3] }, 1, 'offline'],
    ['for a level that is let in', { showBtn: 1, showCloudLevel: [2, 3] }, 3, 'online'],
    ['while the level is unknown', { showBtn: 1, showCloudLevel: [2, 3] }, undefined, 'online'],
  ])('%s', (_, warehouse, level, mode) => {
    // The stored choice is online in each row, so an offline result can only come from the
    // settings and the level.
    const { services, kept } = freshServices({ stored: { dhType: 'online' } })
    services.store.homeConfig = { app: { purpose: 'dealer' }, mine: { warehouse } }
    // Without a level no agent is set at all, which is how the last row gets an unknown level.
    // That counts as let in until the record says otherwise.
    if (level) services.warehouse.setAgent({ level })
    expect(services.warehouse.dhTypeGetter).toBe(mode)
    // The getter only masks the choice. Were it overwritten, the user would stay offline even
    // after the switch came back.
    expect(kept.get('dhType')).toBe('online')
  })
})

it('the member chosen for a shift outlasts a reload, and is none of the next user', () => {
  const { services, kept } = freshServices()
  const { warehouse } = services
  warehouse.setMember({ user_id: 2, shop_id: 8 })
  // Rebuilds the state from storage as a reload would, so the member can only come back from the
  // window's storage.
  warehouse.forget()
  expect(warehouse.shiftMember).toEqual({ user_id: 2, shop_id: 8 })
  // The next user's storage holds none.
  kept.clear()
  warehouse.forget()
  expect(warehouse.shiftMember).toBeNull()
})

describe('getAgent', () => {
  // The columns are the case, the company type, the server's answer, the outcome of the promise
  // and the page that must replace the current one. An `activated` of 0 is still a record, so the
  // promise resolves although the user is sent on to the first purchase. An `activated` of null is
  // no record, so it rejects.
  it.each<[string, CompanyType, object, string, string | undefined]>([
    ['an active agent', 'dealer', { data: { activated: 1 } }, 'resolved', undefined],
    [
      'an agent before the first purchase',
      'commission',
      { data: { activated: 0 } },
      'resolved',
      '/pages_sub/warehouse/purchase_number',
    ],
    ['half a record', 'dealer', { data: { activated: null } }, 'rejected', '/pages_sub/agent/index'],
    ['no agent', 'dealer', { data: null }, 'rejected', '/pages_sub/agent/index'],
    ['a refusal', 'dealer', { code: 5 }, 'rejected', '/pages_sub/agent/index'],
    ['no network', 'dealer', new HttpFailure('network'), 'rejected', undefined],
    ['no agent of a commission company', 'commission', { data: {} }, 'rejected', undefined],
  ])('%s', async (_, purpose, answer, outcome, page) => {
    const { services, pages } = freshServices({ token: 't', answers: { '/api/agent/detail': answer } })
    services.store.homeConfig = { app: { purpose } }
    services.store.userInfo = { info: { user_id: 1 } }
    const result = services.warehouse.getAgent()
    // Folds both outcomes into a word, so that one table can hold resolved and rejected rows.
    expect(
      await result.then(
        () => 'resolved',
        () => 'rejected',
      ),
    ).toBe(outcome)
    if (page) expect(pages.redirectTo).toHaveBeenCalledExactlyOnceWith(page)
    else expect(pages.redirectTo).not.toHaveBeenCalled()
  })
})

it('goes back to the join page from which the login has come', async () => {
  const { services, pages } = freshServices({ token: 't', answers: { '/api/agent/detail': { code: 5 } } })
  // The login page is on top and the join page right below it. Going back reaches that one, while
  // a redirect would put a second join page above it.
  Object.assign(pages, { entries: [{ route: 'pages_sub/agent/index' }, { route: 'pages/login/index' }] })
  services.store.homeConfig = { app: { purpose: 'dealer' } }
  services.store.userInfo = { info: { user_id: 1 } }
  await expect(services.warehouse.getAgent()).rejects.toBeDefined()
  expect([pages.navigateBack.mock.calls.length, pages.redirectTo.mock.calls.length]).toEqual([1, 0])
})

it('keeps an agent whose record is refused for once, and lets go of one who has none any more', async () => {
  // Two answers that each serve once: the record, then a refusal. The third answer is set further
  // down.
  const answer = vi
    .fn()
    .mockReturnValueOnce({ data: { activated: 1 } })
    .mockReturnValueOnce({ code: 5 })
  const { services, pages } = freshServices({ token: 't', answers: { '/api/agent/detail': answer } })
  services.store.homeConfig = { app: { purpose: 'dealer' } }
  services.store.userInfo = { info: { user_id: 1 } }
  await services.warehouse.getAgent()
  // Needs `force`, as a held agent is otherwise returned without a request. The refusal reaches
  // the caller, but the record stays and no page opens.
  await expect(services.warehouse.getAgent(true)).rejects.toMatchObject({ code: 5 })
  expect([services.warehouse.agent, pages.redirectTo.mock.calls]).toEqual([{ activated: 1 }, []])
  // Unlike a refusal, a successful answer without a record is proof that the user is no agent: the
  // held one is dropped and the join page opens.
  answer.mockReturnValue({ data: null })
  await expect(services.warehouse.getAgent(true)).rejects.toBeUndefined()
  expect([services.warehouse.agent, pages.redirectTo.mock.calls.length]).toEqual([null, 1])
})

it('never takes a user without an agent record for an agent later', async () => {
  const { services } = freshServices({ token: 't', answers: { '/api/agent/detail': { data: { level: 0 } } } })
  services.store.userInfo = { info: { user_id: 1 } }
  await expect(services.warehouse.getAgent()).rejects.toBeUndefined()
  // The second call is the point. Had the first stored `{ level: 0 }`, which lacks `activated`,
  // this one would find it held and resolve with it.
  await expect(services.warehouse.getAgent()).rejects.toBeUndefined()
})

it('leaves a dealer whose login is gone on the login page', async () => {
  const { services, pages } = freshServices()
  services.store.homeConfig = { app: { purpose: 'dealer' } }
  services.store.userInfo = { info: { user_id: 1 } }
  services.store.setLoginStatus(0)
  // The failure of a missing login must not pass for a refusal. Otherwise the join page would
  // replace the login page that has just been opened.
  await expect(services.warehouse.getAgent()).rejects.toMatchObject({ code: -23 })
  expect(pages.navigateTo).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
  expect(pages.redirectTo).not.toHaveBeenCalled()
})

describe('the selling pools', () => {
  // Both pools are enabled, but `b` has `rechargeShow` 0. So both can be bought in, and only `a`
  // is listed among the accounts.
  const a: SellingPolicy = { policyId: 1, policyEnable: 1 }
  const b: SellingPolicy = { policyId: 2, policyEnable: 1, rechargeShow: 0 }
  const config: HomeConfig = { mine: { warehouse: { hasPolicy: 1 } } }

  it('prefer the one chosen last, as long as it is there', async () => {
    // The id is the text '2' here and the number 2 in storage, so the match must hold across both
    // types. The pool has only a `name`, from which `policyName` is filled.
    let pools = [a, { ...b, policyId: '2', name: '新品' }]
    const { services, kept } = freshServices({
      token: 't',
      stored: { policy_id: 2 },
      answers: { [POOLS]: () => ({ data: { policyList: pools, amtTotal: 900 } }) },
    })
    const { warehouse, store } = services
    store.homeConfig = config
    expect(await warehouse.getPolicy()).toMatchObject({ policyId: '2', policyName: '新品' })
    expect(warehouse.allPolicyList?.amtTotal).toBe(900)
    expect(warehouse.accountPolicyList).toEqual([a])
    // The answer is a function that reads this variable, so the next request gets the shorter
    // list. Pool 2 is gone from it, the choice falls to the first pool, and id 1 is stored in
    // place of 2.
    pools = [a]
    await warehouse.getPolicyList(true)
    expect(warehouse.policy).toEqual(a)
    expect(kept.get('policy_id')).toBe(1)
  })

  it("are asked for again after a visitor's login", async () => {
    // An empty list is a complete answer for a visitor and is held as one. Only the change of
    // login can make the second call ask again.
    const { services } = freshServices({
      answers: { [POOLS]: ({ headers }) => ({ data: { policyList: headers['X-User-Token'] ? [a] : [] } }) },
    })
    services.store.homeConfig = config
    expect(await services.warehouse.getPolicy()).toBeNull()
    services.token.set('t')
    expect(await services.warehouse.getPolicy()).toEqual(a)
  })

  it('that come late for the login before are not kept for the next one', async () => {
    const { services } = freshServices({
      token: 'before',
      answers: {
        // Signs in the next user while the first request is being answered. That answer belongs to
        // the login before, so the store must drop it and ask again, which brings `b`.
        [POOLS]({ headers }) {
          if (headers['X-User-Token'] === 'next') return { data: { policyList: [b] } }
          services.token.set('next')
          return { data: { policyList: [a] } }
        },
      },
    })
    services.store.homeConfig = config
    expect(await services.warehouse.getPolicy()).toMatchObject(b)
    expect(services.warehouse.allPolicyList).toHaveLength(1)
  })

  it("that a visitor sees take no dealer's choice away", async () => {
    const answers = { [POOLS]: { data: { policyList: [a, b] } } }
    const { services, kept } = freshServices({ answers })
    const { warehouse, store } = services
    store.homeConfig = config
    expect(await warehouse.getPolicy()).toEqual(a)
    // The visitor is shown the first pool, but nothing is written that a later login could take
    // for its own choice.
    expect(kept.has('policy_id')).toBe(false)
    // The user's own storage comes with the login.
    kept.set('policy_id', 2)
    // Chooses afresh from the list already held, without a request: the stored id 2 now picks `b`.
    warehouse.readChoices()
    expect(warehouse.policy).toEqual(b)
  })

  it('stay as they are when the server fails', async () => {
    const { warehouse, store } = freshServices().services
    store.homeConfig = config
    warehouse.setPolicy(a)
    // No answer is set up for the pools, so the forced request fails. `getPolicy` then hides the
    // failure and returns the pool held before.
    await expect(warehouse.getPolicyList(true)).rejects.toBeDefined()
    expect(await warehouse.getPolicy()).toEqual(a)
  })

  it('are none without the feature', async () => {
    const { services, sent } = freshServices()
    services.store.homeConfig = {}
    expect(await services.warehouse.getPolicy()).toBeNull()
    // Without `hasPolicy` the method returns before it asks for the pools.
    expect(sent).toEqual([])
  })
})
