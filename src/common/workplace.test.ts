import { beforeEach, expect, test } from 'vitest'
import { freshServices, type SentRequest } from '../../tests/support/services'

beforeEach(() => localStorage.clear())

const GUIDES = '/api/worker/guide/list'
const IN_SHOP = '/api/user/in_shop'
const SHOPS = [{ shop_id: 4, identity: 'clerk' }, { shop_id: 5 }]

function visit({ own, answer = {} }: { own?: number; answer?: object } = {}) {
  const fresh = freshServices({
    token: 't',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'agent' } } },
      '/api/shop/info': ({ params }: SentRequest) => ({
        data: { shop: { shop_id: Number(params.shop_id ?? 9) }, my_shop: own ? { shop_id: own } : null },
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

test('nobody gets the guides of another store where the server could not be told of theirs', async () => {
  const { services, ask, sentTo } = visit({ own: 3, answer: { code: 500, msg: '系统繁忙' } })
  await services.store.getShop({ flag: true, shop_id: 9 })
  expect([await ask(), sentTo(GUIDES)]).toEqual(['refused', []])
})
