/*
 * Taps a row in both activity lists and reads from the opened address which shop sells it, for a
 * visitor and for a user with a token.
 */
import { describe, expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import CrowdList from './crowdList.vue'
import SharegroupList from './sharegroupList.vue'

describe.each([
  ['a crowd funding', CrowdList, { crowd_id: 3 }],
  ['a share group', SharegroupList, { gb_id: 3 }],
])('%s', (_, component, activity) => {
  it.each([
    ['a visitor in the shop that they see, and not in the head shop', undefined, null],
    ['others in the shop that it names', 'token', '1'],
  ])('sells to %s', (_who, token, shopId) => {
    const { services, pages } = freshServices({ token })
    // Shop 9 is the one on view, shop 1 the one that the row names. A visitor's address has no
    // `shop_id`, which reads as null; with a token it carries the row's 1.
    services.store.shop = { shop_id: 9 }
    const list = [{ goods_id: 5, shop_id: 1, ...activity }]
    const { element } = mountComponent(component, services, { props: { list } })
    element.querySelector<HTMLElement>('.activity-row')?.click()
    const [address] = vi.mocked(pages.navigateTo).mock.calls[0] ?? []
    const query = new URLSearchParams(String(address).split('?')[1])
    expect([query.get('goods_id'), query.get('shop_id')]).toEqual(['5', shopId])
  })
})
