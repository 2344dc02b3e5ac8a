/*
 * Clicks a notice card and checks which page opens and how many requests mark the notice as read.
 * Both notices point to the same `toPage`, but the dealer is led to another address than the
 * agent. Marking is answered with a failure, which must not keep the page from opening.
 */
import { expect, it, vi } from 'vitest'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import List from './list.vue'

it.each([
  ['dealer', 0, '/pages_sub/account/index', 1],
  ['agent', 1, '/pages/member/balance', 0],
])('opens the balance of a %s, even if marking fails', async (purpose, readState, address, markings) => {
  const { services, sent } = freshServices({
    token: 'token',
    answers: {
      '/api/notice/station/listByMsgTypeId': {
        data: [{ id: 1, readState, toPage: '/pages/member/balance' }],
      },
      '/api/notice/station/clearById': { code: 1, msg: '繁忙' },
    },
  })
  Object.assign(services.store, { homeConfig: { app: { purpose } } })
  const goPage = vi.fn()
  Object.assign(services, { goPage })
  const { element } = mountComponent(List, services, { url: '/pages_third/message/list?id=3' })
  ;(await vi.waitUntil(() => element.querySelector<HTMLElement>('.card'))).click()
  await vi.waitFor(() => expect(goPage).toHaveBeenCalledWith(address))
  // Only the notice with `readState` 0 is marked; the one with 1 sends nothing.
  expect(sent.filter(({ path }) => path.endsWith('clearById'))).toHaveLength(markings)
})
