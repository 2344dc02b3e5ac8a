/*
 * Plays through what users of one phone find when they change: after a logout, after a lapsed
 * login, on a restart and in two windows. Each start() builds fresh services over the same stored
 * data, so a second one within a test acts as a restart or another window. signIn() gives the
 * store a profile with just a user_id, which recognise() in person.ts compares with the owner of
 * the storage. The tests then read the store, the storages, the credentials and the mocks of pages
 * and runtime.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { createUserStorage, LOGGED_OUT, phoneStorage } from '@/platform/storage'
import { type FreshOptions, freshServices } from '../../../tests/support/services'
import type { AddressRecord } from '../api/address'
import type { LaunchQuery } from '../api/common'
import type { Services } from '../services'
import { rememberForUser } from './memory'

// The starts of one test share localStorage on purpose; this keeps its users out of the next test.
beforeEach(() => localStorage.clear())

/** What the store holds whoever uses the phone. Any other field has to go when another user signs in. */
const SHARED = [
  ...['emmit', 'navigateToClicked', 'homeConfig', 'shop', 'loginStatus', 'appCheck', 'location'],
  ...['queryVal', 'loginCodeItem', 'titleObj', 'companyConfig'],
]

type State = Record<string, unknown>
const statesOf = ({ store, warehouse, goods }: Services) =>
  [store, warehouse, goods].map((part) => (part as unknown as { $state: State }).$state)

/**
 * Merges the three states into one object to compare. A field added to one of them is compared
 * too, unless SHARED names it.
 */
const personal = (services: Services): State =>
  Object.fromEntries(
    statesOf(services)
      .flatMap((state) => Object.entries(state))
      .filter(([name]) => !SHARED.includes(name)),
  )

/** The app starts on the same phone, which holds what was stored before. */
const start = (options?: FreshOptions) =>
  freshServices({ token: 't', modules: { storage: createUserStorage(), phoneStorage }, ...options })

const signIn = ({ store }: Services, user_id: number) => store.changUserInfo({ info: { user_id } })
const notes = rememberForUser(() => new Set<string>())

/** User 1 has signed in and left something in every place. */
function startWithTraces() {
  // Comes from a start of its own before anybody signs in, as a later one would already read user
  // 1's stored choices.
  const visitors = personal(start().services)
  const phone = start()
  const { services, platform } = phone
  signIn(services, 1)
  for (const state of statesOf(services)) {
    const names = Object.keys(state).filter((name) => !SHARED.includes(name) && name !== 'memories')
    // userInfo and hasLogin are overwritten too, so a field that isn't reset shows up as 'private'
    // in the comparison.
    for (const name of names) state[name] = 'private'
  }
  notes(services).add('private')
  platform.credentials.set('card_form', 'private')
  platform.windowSecrets.set('any key', 'private')
  // Needs the sign-in above, which makes the storage user 1's. 'buyer' differs from the store's
  // 'private', so a choice read from storage can be told from a leftover.
  platform.storage.set('onGoshop', 'buyer')
  platform.storage.set('any key', 'private')
  return { ...phone, visitors }
}

function lapse({ token, store }: Services) {
  token.remove()
  store.changUserInfo(null)
}

// leave() empties the store at once, whereas lapse() keeps it until recognise() meets another id.
// User 2 has to find the same after both.
describe.each<[string, (services: Services) => void]>([
  ['a logout', ({ token }) => token.logout()],
  ['a lapsed login', lapse],
])('after %s', (_, leave) => {
  it('another user finds what a visitor finds', () => {
    const { services, platform, secrets, visitors } = startWithTraces()
    leave(services)
    signIn(services, 2)
    expect(personal(services)).toEqual({ ...visitors, hasLogin: true, userInfo: { info: { user_id: 2 } } })
    expect(notes(services).size).toBe(0)
    expect(platform.windowSecrets.get('any key')).toBeUndefined()
    expect([platform.storage.get('any key'), secrets.size]).toEqual([undefined, 0])
  })

  // User 2 writes under the same key, yet user 1 gets 'private' back. onGoshop was 'private' in
  // the store, so 'buyer' shows that recognise() has read the choices anew.
  it('the same user finds what storage keeps, also when others have used the phone since', () => {
    const { services, platform } = startWithTraces()
    leave(services)
    signIn(services, 2)
    platform.storage.set('any key', 'of 2')
    services.token.logout()
    signIn(services, 1)
    expect([platform.storage.get('any key'), services.store.onGoshop]).toEqual(['private', 'buyer'])
  })
})

// User 1 equals the storage's owner, so recognise() neither forgets nor renews the pages. User 2
// differs from '1', which renews them once.
it('a lapsed login leaves all to its user, in the store too', () => {
  const { services, pages } = startWithTraces()
  lapse(services)
  signIn(services, 1)
  expect([services.store.nowList, services.warehouse.agent]).toEqual(['private', 'private'])
  expect(pages.renew).not.toHaveBeenCalled()
  signIn(services, 2)
  expect(pages.renew).toHaveBeenCalledOnce()
})

// The columns after the title are who signs in, whether a new shop record comes before the
// profile, and the my_shop id expected. recognise() compares store.shop with leftShop by identity:
// user 2 loses my_shop of the old record but keeps shop 6 of the new one.
it.each([
  ['its user', 1, false, 5],
  ['another one, who has no shop', 2, false, undefined],
  ['another one, whose own has come by then', 2, true, 6],
])('a lapsed login leaves the shop to %s', (_, next, hasCome, own) => {
  const { services } = start()
  const { store } = services
  signIn(services, 1)
  store.shop = { shop_id: 5, my_shop: { shop_id: 5 } }
  services.token.remove()
  if (hasCome) store.shop = { shop_id: 5, my_shop: { shop_id: 6 } }
  signIn(services, next)
  expect([store.shop?.shop_id, store.shop?.my_shop?.shop_id]).toEqual([5, own])
})

// The storage still belongs to '', so user 2 doesn't count as another user. The lapse has marked
// the records as known, though, and so forget() runs and clears the address.
it('what a login has loaded without its profile goes with it, too', () => {
  const { services } = start()
  services.store.address = { addr_id: 1 } as AddressRecord
  services.token.remove()
  signIn(services, 2)
  expect(services.store.address).toBeNull()
})

// After the logout isKnown is false, so recognise() skips forget() and shareCode survives the
// login. The stored entry becomes user 2's, and the second logout hides it from the next visitor.
it('a visitor finds nothing of the last user, and takes what they have begun into their login', () => {
  const { services, platform } = startWithTraces()
  services.token.logout()
  expect(platform.storage.get('any key')).toBeUndefined()
  platform.storage.set('any key', 'begun')
  services.store.shareCode = 'begun'
  signIn(services, 2)
  expect([platform.storage.get('any key'), services.store.shareCode]).toEqual(['begun', 'begun'])
  services.token.logout()
  expect(platform.storage.get('any key')).toBeUndefined()
})

// The owner is read back from storage, so user 1's choice is there before any profile. User 2 then
// counts as another one and has stored no choice, which gives 'seller'.
it('a restart knows whose storage it is', () => {
  startWithTraces()
  expect(start().services.store.onGoshop).toBe('buyer')
  const { services, pages } = start()
  signIn(services, 2)
  expect(services.store.onGoshop).toBe('seller')
  expect(pages.renew).toHaveBeenCalledOnce()
})

it('two windows keep two users apart', () => {
  const first = start()
  signIn(first.services, 1)
  const ofFirst = first.platform.storage
  const second = start()
  signIn(second.services, 2)
  ofFirst.set('draft', 'of 1')
  expect([second.platform.storage.get('draft'), ofFirst.get('draft')]).toEqual([undefined, 'of 1'])
})

it.each<[string, (services: Services) => void, boolean]>([
  ['a logout', ({ token }) => token.logout(), true],
  [
    'a logout after the login had lapsed',
    (services) => {
      lapse(services)
      services.token.logout()
    },
    true,
  ],
  [
    'a page that wants another login after a lapsed one',
    ({ token }) => token.logout({ isForced: true }),
    false,
  ],
])('%s tells the other windows of its user until they sign in again', (_, leave, isTold) => {
  const { services } = start()
  signIn(services, 1)
  // Made after the sign-in, so it belongs to user 1 like a second window, and sees a mark written
  // among that user's entries.
  const other = createUserStorage()
  leave(services)
  expect(!!other.get(LOGGED_OUT)).toBe(isTold)
  expect(createUserStorage().user).toBe('')
  signIn(services, 1)
  expect(other.get(LOGGED_OUT)).toBeUndefined()
})

// What a visitor leaves in storage passes into the login, and a mark would too. That is why
// recognise() removes it after belongTo().
it('a visitor who taps a logout leaves nothing to whoever signs in next', () => {
  const { services, platform } = start({ token: undefined })
  services.token.logout()
  signIn(services, 1)
  expect(platform.storage.get(LOGGED_OUT)).toBeUndefined()
})

it.each([
  [
    'keeps it for whoever takes another account, but not as their own',
    { isSamePerson: true },
    { shop_id: 5 },
    '5',
  ],
  ['forgets it for the next user, also after a reload', {}, null, ''],
])('a logout in a shop %s', (_, how, shop, shopId) => {
  const { services, runtime } = start()
  const { store, token } = services
  store.followLink({ shop_id: '5' })
  store.shop = { shop_id: 5, my_shop: { shop_id: 5 } }
  token.logout(how)
  expect(store).toMatchObject({ shop, queryVal: { shopId } })
  // flat(2) joins the names from all calls. With shopId '' the name has to be among them, or a
  // reload would bring the shop back; with '5' it must not be.
  expect(runtime.forgetLaunch.mock.calls.flat(2).includes('shop_id')).toBe(!shopId)
})

// The second logout has no token left: it sends nothing, but still leads to the login page. The
// one request has to take its header 't' before the token goes.
it('a logout tells the server, which a visitor does not', () => {
  const { services, sent, pages } = start()
  services.token.logout()
  services.token.logout()
  const headers = { 'X-User-Token': 't' }
  expect(sent).toMatchObject([{ method: 'POST', path: '/api/user/logout', headers }])
  expect(pages.reLaunch.mock.calls).toEqual([['/pages/login/index'], ['/pages/login/index']])
})

// A change of user alone leaves homeConfig, which is in SHARED. It becomes null here because the
// logout leaves the company 'brand'.
it('a logout also leaves the brand that the user has entered, whose login page offers no other', () => {
  const { services } = start()
  services.store.followLink({})
  services.store.homeConfig = {}
  services.store.changUserInfo({ info: { user_id: 1 }, app_code: 'brand' })
  services.token.logout()
  expect(services.store.homeConfig).toBeNull()
})

describe('the link that has led here', () => {
  const LINK = { invite_code: 'A1', share_time: '17', source: 's', attach: 'a', ddl: 'd', force: '1' }
  // Counts the link's values that the store still holds, 6 for the whole of LINK. Its share_time
  // is held as t_share.
  const left = ({ store }: Services) => {
    const { t_share, invite_code, source, attach, ddl, force } = store.queryVal as LaunchQuery
    return [t_share, invite_code, source, attach, ddl, force].filter(Boolean).length
  }

  function follow(options?: FreshOptions) {
    const phone = start(options)
    phone.services.store.followLink({ ...LINK, header: 'other', shop_id: '3', templateId: '9' })
    return phone
  }

  it('goes with a logout, also from the window, and its company and shop with it', () => {
    const { services, runtime } = follow()
    services.store.homeConfig = {}
    services.token.logout()
    expect([left(services), services.store.queryVal]).toMatchObject([
      0,
      { header: '', shopId: '', templateId: '' },
    ])
    expect(runtime.forgetLaunch.mock.calls[0]?.[0]).toEqual(
      expect.arrayContaining([...Object.keys(LINK), 'header']),
    )
    expect(services.store.homeConfig).toBeNull()
    expect(runtime.forgetLaunch.mock.calls.flat(2)).toContain('templateId')
  })

  it('leaves the design of the own company, which it has named', () => {
    const { services } = start()
    services.store.followLink({ templateId: '8' })
    services.token.logout()
    expect(services.store.queryVal?.templateId).toBe('8')
  })

  // 'test' is the own company's code. The expected shop_id serves twice: 5 also demands that the
  // user is still there, undefined that the user is gone.
  it.each([
    ['the own company', 'test', 5],
    ['another company', 'other', undefined],
  ])('to %s, %s, leaves the shop %s held', (_, header, shop_id) => {
    const { services } = start()
    signIn(services, 1)
    services.store.shop = { shop_id: 5 }
    services.store.followLink({ header })
    const { shop, userInfo } = services.store
    expect([shop?.shop_id, !!userInfo]).toEqual([shop_id, !!shop_id])
  })

  it('is left for the own company by whoever is signed in at the other one', () => {
    const { services } = start()
    services.store.followLink({ header: 'other' })
    services.store.changUserInfo({ info: { user_id: 1 }, app_code: 'other' })
    services.store.leaveLink()
    expect(services.store.companyCode).toBe('test')
  })

  // invite_code is both forgotten with the old link and added as 'B2' with the new one. Values
  // that the new link lacks, such as attach, end up empty.
  it('gives way to that of another company, also after a reload', () => {
    const { services, runtime } = start()
    services.store.followLink({ ...LINK, shop_id: '3', templateId: '9' })
    services.store.followLink({ header: 'other', invite_code: 'B2' })
    expect(services.store.queryVal).toMatchObject({
      invite_code: 'B2',
      attach: '',
      shopId: '',
      templateId: '',
    })
    const forgotten = runtime.forgetLaunch.mock.calls[0]?.[0]
    expect(forgotten).toEqual(expect.arrayContaining([...Object.keys(LINK), 'shop_id', 'templateId']))
    expect(runtime.addToLaunch).toHaveBeenCalledWith({ header: 'other', invite_code: 'B2' })
  })

  it('stays for a newcomer who is only led to the login, and for one who takes another account', () => {
    const newcomer = follow({ token: undefined }).services
    newcomer.token.logout()
    const undecided = follow().services
    undecided.token.logout({ isSamePerson: true })
    expect([left(newcomer), left(undecided)]).toEqual([6, 6])
  })

  // lapse() puts a link aside only for a known user, hence the sign-in before token.remove().
  // handBack() returns it to '1', giving 6 parts, but not to '2', giving 0.
  it.each([
    ['its user', 1, 6],
    ['another one', 2, 0],
  ])('waits while a login has lapsed, for %s only', (_, next, parts) => {
    const { services } = start()
    services.store.followLink(LINK)
    signIn(services, 1)
    services.token.remove()
    expect(left(services)).toBe(0)
    signIn(services, next)
    expect(left(services)).toBe(parts)
  })

  // Both rows keep the link, but not shareCode: a visitor's is taken along, while a lapse of 't'
  // marks the records as known, so forget() resets it for user 9.
  it.each([
    ['a visitor', undefined, 8, 'begun'],
    ['one whose login lapsed at the start', 't', 9, null],
  ])('stays for a newcomer, however often the login page comes: %s', async (_, token, user, shareCode) => {
    const { services } = start({ token })
    services.store.followLink(LINK)
    services.store.shareCode = 'begun'
    for (let time = 0; time < 3; time++) await services.store.getToken(true).catch(() => {})
    expect(left(services)).toBe(6)
    signIn(services, user)
    expect([left(services), services.store.shareCode]).toEqual([6, shareCode])
  })

  // LINK is put aside for user 1 at the lapse, and 'B2' comes after it. User 2 therefore gets one
  // part, the new invite_code.
  it('is the next user’s when it came after the login had lapsed', () => {
    const { services } = start()
    services.store.followLink(LINK)
    signIn(services, 1)
    services.token.remove()
    services.store.followLink({ invite_code: 'B2' })
    signIn(services, 2)
    expect([left(services), services.store.queryVal?.invite_code]).toEqual([1, 'B2'])
  })
})

it("a refusal under another company's code leaves the build's own login stored", () => {
  const { services, secrets } = start()
  services.store.followLink({ header: 'other' })
  services.token.remove()
  // A company that has nothing for visitors leads them to its login so.
  services.token.logout()
  // A logout at the own company leaves 0 credentials. Here 1 stays, as neither call touches the
  // build's own login while the code is 'other'.
  expect([services.token.token, secrets.size]).toEqual([null, 1])
})
