/*
 * Checks that the server knows in which store a user works before it gets a request that depends
 * on it, and that it is led back to the shop on show when the user buys. `visit` builds a
 * signed-in user with the stores and answers of the case. `ask` then sends a request that needs
 * the store, and `told` lists the stores named to the server so far, in order. Most of the tests
 * compare that list, so a store named twice fails them just as a missing one does.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { type Answer, freshServices, type SentRequest } from '../../tests/support/services'
import { POST_JSON } from './ajax/options'
import { serverPath } from './ajax/path'

// The browser's storage is shared by the tests, and a store chosen in one would decide the next.
beforeEach(() => localStorage.clear())
// Some tests stop the clock. Left that way, the waits of the next test would never end.
afterEach(() => void vi.useRealTimers())

const GUIDES = '/api/worker/guide/list'
const IN_SHOP = '/api/user/in_shop'
/**
 * Store 4 comes first, so it is the one where a user with neither an own nor a chosen store works.
 */
const SHOPS = [{ shop_id: 4, identity: 'clerk' }, { shop_id: 5 }]

/** The server says in which store the user is by now. */
const enter = ({ params }: SentRequest) => ({ data: { shopId: Number(params.shopId) } })

/**
 * By default the user owns no store, may work in 4 and 5, and the server enters whichever store it
 * is told. `is_delete` marks the own store as closed.
 */
function visit({
  own,
  is_delete,
  answer = enter,
  shops = { data: SHOPS },
}: {
  own?: number
  is_delete?: number
  answer?: Answer<'/api/user/in_shop'>
  shops?: Answer<'/api/seller/shops'>
} = {}) {
  const fresh = freshServices({
    token: 't',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'agent' } } },
      '/api/shop/info': ({ params }: SentRequest) => ({
        data: {
          shop: { shop_id: Number(params.shop_id ?? 9) },
          my_shop: own ? { shop_id: own, is_delete } : null,
        },
      }),
      '/api/radar/action': {},
      '/api/seller/shops': shops,
      [GUIDES]: { data: [] },
      [IN_SHOP]: answer,
    },
  })
  fresh.services.store.followLink({})
  // Gives a word for either outcome, so that a refusal can be compared and doesn't break off a
  // `Promise.all`.
  const ask = () =>
    fresh.services
      .$ajax(GUIDES)
      .promise()
      .then(
        () => 'answered',
        () => 'refused',
      )
  // Ids may be sent as text, so they are made numbers before they are compared.
  const told = () => fresh.sentTo(IN_SHOP).map(({ shopId }) => Number(shopId))
  return { ...fresh, ask, told }
}

test.each([
  ['their own store', 3, null, 3],
  ['the store that they have chosen', 3, 5, 5],
  ['the store that has taken them on', undefined, null, 4],
])('a visitor of another shop works in %s, and buys where they look', async (_, own, chosen, works) => {
  const { services, ask, told } = visit({ own })
  await services.store.getShop({ flag: true, shop_id: 9 })
  if (chosen) services.workplace.choose(chosen)
  // Two requests at once must share one naming of the store.
  await Promise.all([ask(), ask()])
  expect(told()).toEqual([works])
  await services.workplace.leave()
  // The server is already back in shop 9, so leaving again must send nothing.
  await services.workplace.leave()
  expect(told()).toEqual([works, 9])
  await ask()
  // The server has heard nothing of that from the next user.
  services.token.set('next')
  await ask()
  // Another window may have named another shop while this one was hidden.
  services.workplace.forget()
  await ask()
  // After the first stay and the return to 9, the store is named three more times: on going back
  // to work, for the next login, and after `forget`.
  expect(told()).toEqual([works, 9, works, works, works])
})

test.each([
  ['in the one that the server has led them to', { picked_shop: '5' }, 5],
  ['in their own, where a link has led them to the other', { shop_id: '5' }, 3],
  ['in their own, where they are no guide of the other', { picked_shop: '9' }, 3],
])('an owner who sees another store works %s', async (_, launch, works) => {
  const { services } = visit({ own: 3 })
  // A picked store counts only if it is among the user's stores: 5 is, 9 isn't. A plain `shop_id`
  // in the link says what is on show and not where the owner works.
  services.store.followLink(launch)
  expect(await services.workplace.find()).toBe(works)
})

test.each([
  ['has let them go', { data: [{ shop_id: 4 }] }, 4, null],
  ['still has them', { data: SHOPS }, 5, 5],
  ['cannot be asked about', new HttpFailure('network'), 5, 5],
])('of a chosen store that %s', async (_, shops, works, chosen) => {
  const { services, kept, sentTo } = visit({ shops })
  services.workplace.choose(5)
  // A store missing from a list that did arrive is given up, and its stored choice with it. A
  // failed request proves nothing, so 5 stays chosen.
  expect([await services.workplace.find(), kept.get('workplace')]).toEqual([works, chosen])
  // The list isn't asked for twice, not even in the row where the first request failed.
  await services.workplace.find()
  expect(sentTo('/api/seller/shops')).toHaveLength(1)
})

test('nothing is guessed while the stores are unknown', async () => {
  const { ask, told } = visit({ own: 3, shops: new HttpFailure('network') })
  // The elements are evaluated in order, so `told` is read once `ask` is over. No store may be
  // named, although the user has one of their own.
  expect([await ask(), told()]).toEqual(['refused', []])
})

test('the last user’s late list of stores doesn’t decide where the next one works', async () => {
  let reply = () => {}
  // An answer that the test holds back until it calls `reply`.
  const late = new Promise<object>((resolve) => {
    reply = () => resolve({ data: [{ shop_id: 4 }] })
  })
  const shops = ({ headers }: SentRequest) =>
    headers['X-User-Token'] === 't' ? late : { data: [{ shop_id: 5 }] }
  const { services, sentTo } = visit({ shops })
  const last = services.workplace.find()
  // The first request must be on its way before the token changes, or it would go out as the next
  // user's.
  await vi.waitFor(() => expect(sentTo('/api/seller/shops')).toHaveLength(1))
  services.token.set('next')
  expect(await services.workplace.find()).toBe(5)
  reply()
  await last
  // The late list holds only store 4. Had it been kept, this would give 4 and no longer 5.
  expect(await services.workplace.find()).toBe(5)
})

test('the owner of a closed store works in the one that has taken them on', async () => {
  // Store 3 is closed and therefore passed over, which leaves the first store on the list.
  const { ask, told } = visit({ own: 3, is_delete: 1 })
  expect([await ask(), told()]).toEqual(['answered', [4]])
})

test.each([
  ['could not be told of theirs', { code: 500, msg: '系统繁忙' }],
  ['takes nobody into theirs, which is closed', { data: { shopId: null } }],
])('nobody gets the guides of another store where the server %s', async (_, answer) => {
  const { services, ask, sentTo } = visit({ own: 3, answer })
  await services.store.getShop({ flag: true, shop_id: 9 })
  // The request for the guides must not even be sent, since the server would answer it for the
  // wrong store.
  expect([await ask(), sentTo(GUIDES)]).toEqual(['refused', []])
})

test('the store is named again once another window of the user has named one', async () => {
  const { ask, told, kept } = visit({ own: 3 })
  await ask()
  await ask()
  expect(told()).toEqual([3])
  // Overwrites the mark of which window named the store last. This window's memory of having named
  // 3 no longer counts then.
  kept.set('shop_named_by', 'another window')
  await ask()
  expect(told()).toEqual([3, 3])
})

test('the store is named after whichever call still tells the server of another', async () => {
  const { services, ask, sent, told } = visit({ own: 3 })
  services.workplace.choose(5)
  // Both start together: loading shop 9 moves the server there while `ask` needs it in 5.
  const loads = [services.store.getShop({ flag: true, shop_id: 9 }), ask()]
  await Promise.all(loads)
  const named = sent.filter(({ path }) => ['/api/shop/info', IN_SHOP, GUIDES].includes(path))
  // The last two of these calls must be the naming and then the guides. A shop loaded between them
  // would bring the guides of 9.
  expect([told(), named.at(-2)?.path, named.at(-1)?.path]).toEqual([[5], IN_SHOP, GUIDES])
})

test('at work the store is named again after a while: another phone of the user may have named one', async () => {
  vi.useFakeTimers()
  const { services, ask, told } = visit({ own: 3 })
  // Loading the own store has already put the server there, so the first `ask` names nothing.
  await services.store.getShop({ flag: true, shop_id: 3 })
  await ask()
  vi.advanceTimersByTime(5000)
  await services.workplace.leave()
  expect(told(), 'by nobody who only buys').toEqual([])
  // Five seconds later that knowledge is too old for work. The two requests at once and the one
  // after them name the store a single time.
  await Promise.all([ask(), ask()])
  await ask()
  expect(told()).toEqual([3])
})

test("after a minute, goods are priced in the shop that is shown, whatever the user's other phone has opened", async () => {
  vi.useFakeTimers()
  const { services, told } = visit()
  await services.store.getShop({ flag: true, shop_id: 9 })
  // After 50 seconds the shop is still taken as known. The next step makes it 70, which is past
  // the minute.
  vi.advanceTimersByTime(50_000)
  await services.workplace.leave({ isBuying: true })
  vi.advanceTimersByTime(20_000)
  // The home page may be entering the shop of a link.
  await services.workplace.leave()
  expect(told()).toEqual([])
  // Only a call that says the user is buying renews the shop, and the second one finds it fresh.
  await services.workplace.leave({ isBuying: true })
  await services.workplace.leave({ isBuying: true })
  expect(told()).toEqual([9])
})

test.each([
  ['whoever has worked in another store waits to be taken back', true],
  ['a buyer waits for the answer, but for a second at most', false],
])('after a look at another app, %s', async (_, hasWorked) => {
  vi.useFakeTimers()
  // Set only when a held request arrives, so it also shows that the request has been sent.
  let reply: (() => void) | undefined
  const hold = (request: SentRequest) =>
    new Promise<object>((resolve) => {
      reply = () => resolve(enter(request))
    })
  // Read anew for each request, so the server can turn slow in the middle of the test.
  let answer: (request: SentRequest) => object = enter
  const { services, ask, told } = visit({ own: 3, answer: (request) => answer(request) })
  await services.store.getShop({ flag: true, shop_id: 9 })
  if (hasWorked) await ask()
  services.workplace.forget()
  await services.workplace.leave()
  expect(told().at(-1)).toBe(9)

  // Puts the worker back into store 3, so that the next `leave` has a store to come back from. The
  // buyer has been in 9 all along.
  if (hasWorked) await ask()
  answer = hold
  services.workplace.forget()
  let isBack = false
  const leaving = services.workplace.leave().then(() => {
    isBack = true
  })
  // At 900 milliseconds both still wait. At 1000 the buyer goes on without the answer, while the
  // worker, whom the server may still have in store 3, doesn't.
  await vi.advanceTimersByTimeAsync(900)
  expect([isBack, !!reply]).toEqual([false, true])
  await vi.advanceTimersByTimeAsync(100)
  expect(isBack).toBe(!hasWorked)
  // For the worker only this answer ends the wait.
  reply?.()
  await leaving
})

test.each([
  ['the members at the till', '/api/vip/list', {}, [3]],
  ['a code that is scanned at the till', '/api/securityCode/scan', {}, [3]],
  [
    'a code that is scanned for an order, which may be a closed store’s',
    '/api/securityCode/scan',
    { orderId: 1 },
    [],
  ],
])(
  'the server hears of the store before it is asked for %s, if it needs one',
  async (_, path, params, heard) => {
    const { services, sentTo, told } = visit({ own: 3 })
    // The result doesn't matter here. Once the request itself is seen, a naming that had to
    // precede it is already in the list.
    services.$ajax(serverPath(path), params, POST_JSON)
    await vi.waitFor(() => expect(sentTo(path)).toHaveLength(1))
    expect(told()).toEqual(heard)
  },
)
