import { beforeEach, expect, test } from 'vitest'
import { type Answer, freshServices, type SentRequest } from '../../tests/support/services'

beforeEach(() => localStorage.clear())

const GUIDES = '/api/worker/guide/list'
const IN_SHOP = '/api/user/in_shop'
const SHOPS = [{ shop_id: 4, identity: 'clerk' }, { shop_id: 5 }]

/** The server says in which store the user is by now. */
const enter = ({ params }: SentRequest) => ({ data: { shopId: Number(params.shopId) } })

function visit({
  own,
  is_delete,
  answer = enter,
}: {
  own?: number
  is_delete?: number
  answer?: Answer<'/api/user/in_shop'>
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
      '/api/seller/shops': { data: SHOPS },
      [GUIDES]: { data: [] },
      [IN_SHOP]: answer,
    },
  })
  const ask = () =>
    fresh.services
      .$ajax(GUIDES)
      .promise()
      .then(
        () => 'answered',
        () => 'refused',
      )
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
  if (chosen) services.store.setVal({ key: 'workplace', val: chosen })
  await Promise.all([ask(), ask()])
  expect(told()).toEqual([works])
  await services.workplace.leave()
  await services.workplace.leave()
  expect(told()).toEqual([works, 9])
  await ask()
  // The server has heard nothing of that from the next user.
  services.token.set('next')
  await ask()
  // Another window may have named another shop while this one was hidden.
  services.workplace.forget()
  await ask()
  expect(told()).toEqual([works, 9, works, works, works])
})

test('the owner of a closed store works in the one that has taken them on', async () => {
  const { ask, told } = visit({ own: 3, is_delete: 1 })
  expect([await ask(), told()]).toEqual(['answered', [4]])
})

test.each([
  ['could not be told of theirs', { code: 500, msg: '系统繁忙' }],
  ['takes nobody into theirs, which is closed', { data: { shopId: null } }],
])('nobody gets the guides of another store where the server %s', async (_, answer) => {
  const { services, ask, sentTo } = visit({ own: 3, answer })
  await services.store.getShop({ flag: true, shop_id: 9 })
  expect([await ask(), sentTo(GUIDES)]).toEqual(['refused', []])
})

test('the store is named again once another window of the user has named one', async () => {
  const { ask, told, kept } = visit({ own: 3 })
  await ask()
  await ask()
  expect(told()).toEqual([3])
  kept.set('shop_named_by', 'another window')
  await ask()
  expect(told()).toEqual([3, 3])
})

test('the store is named after whichever call still tells the server of another', async () => {
  const { services, ask, sent, told } = visit({ own: 3 })
  services.store.setVal({ key: 'workplace', val: 5 })
  const loads = [services.store.getShop({ flag: true, shop_id: 9 }), ask()]
  await Promise.all(loads)
  const named = sent.filter(({ path }) => ['/api/shop/info', IN_SHOP, GUIDES].includes(path))
  expect([told(), named.at(-2)?.path, named.at(-1)?.path]).toEqual([[5], IN_SHOP, GUIDES])
})
