/*
 * Checks from which source the invitation page takes shop, code and deadline when it asks about
 * the inviter.
 */
import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import Invite from './shoppers_invite.vue'

const INVITER = '/api/shop/manage/manager/info'

// In the first row shop_id beats sid; in the second sid names the shop and the rest comes from the
// earlier link; in the third everything does.
it.each([
  ['sid=1&shop_id=2&invite_code=A1&ddl=17', { shopId: '2', inviteCode: 'A1', ddl: '17' }],
  ['sid=1', { shopId: '1', inviteCode: 'B2', ddl: '9' }],
  ['', { shopId: '3', inviteCode: 'B2', ddl: '9' }],
])('the invitation at "%s" counts before whatever has opened the app', async (query, asked) => {
  const answers = { [INVITER]: { data: { name: '陈掌柜' } } }
  const { services, sentTo } = freshServices({ answers })
  // Shop 9 is a decoy that no request may name.
  Object.assign(services.store, { homeConfig: {}, shop: { shop_id: 9 } })
  services.store.followLink({ shop_id: '3', invite_code: 'B2', ddl: '9' })
  mountComponent(Invite, services, { url: `/pages_third/shop/shoppers_invite?${query}` })
  await vi.waitFor(() => expect(sentTo(INVITER)).toEqual([asked]))
})
