import { expect, it } from 'vitest'
import { followCode } from './launch'

it('puts the page of a scanned code in the place of what the address named', () => {
  const page = '/pages/goods/detail?goods_id=3&shop_id=5&invite_code=AB12&header=t&src=a%26b'
  const { query, parameters } = followCode({ scene: 'x', shop_id: '9', company_id: '2', name: 'me' }, page)
  expect(decodeURIComponent(query.url ?? '')).toBe(page)
  expect(query).toMatchObject({ shop_id: '5', name: 'me', header: 't' })
  expect(query).not.toHaveProperty('company_id')
  expect(parameters).toEqual({ shopId: '5', header: 't', invite_code: 'AB12', _firstData: true })
})

it('keeps the shop of the address when the page names nothing', () => {
  expect(followCode({ shop_id: '9' }, 'page_12')).toEqual({
    query: { shop_id: '9', url: 'page_12' },
    parameters: {},
  })
})
