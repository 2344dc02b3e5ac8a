/*
 * Mounts the menu with prepared answers and store contents, and checks where a tap leads, which
 * entries and badges are drawn and how many columns they get. The tap goes to the first button of
 * the rows, which for `agent` is 我是代理 because `getMore` lists it first.
 */
import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { mountComponent } from '../../../tests/support/mount'
import type { Answers } from '../../../tests/support/server'
import { freshServices } from '../../../tests/support/services'
import { getColumns } from './menus'
import VMlist from './VMlist.vue'

const STRATEGY = '/api/agent/get_strategy'

it.each<[string, Answers, string | undefined, string | undefined]>([
  [
    'an agent',
    { '/api/agent/auth': { data: { is_agent: 1, shop: { shop_id: 9 } } } },
    '/pages/index?name=home&shop_id=9',
    '开店成功',
  ],
  ['one who can join', { [STRATEGY]: { data: { process: 3 } } }, '/pages_sub/agent/index', undefined],
  ['anybody else', { [STRATEGY]: { data: { process: 1 } } }, undefined, '我还不是代理'],
  ['nobody without a network', { '/api/agent/auth': new HttpFailure('network') }, undefined, '网络异常'],
])('leads %s from "我是代理" to the right place', async (_, answers, page, message) => {
  const { services, pages, feedback } = freshServices({ token: 't', answers })
  services.store.homeConfig = { app: { purpose: 'agent' }, mine: { meHead: { showInvite: 1 } } }
  services.store.userInfo = { info: { user_id: 1, phone: '13800138001', invitor_user_id: 2 } }
  const { element } = mountComponent(VMlist, services, { props: { dT: 'more' } })
  element.querySelector<HTMLElement>('.menu-rows button')?.click()
  const opened = () => [...pages.navigateTo.mock.calls, ...pages.reLaunch.mock.calls][0]?.[0]
  // Waits for whichever sign comes first, a page or a toast. A case may bring both, as 开店成功 does,
  // so the page is then waited for on its own before the toasts are compared.
  await vi.waitUntil(() => opened() || feedback.toast.mock.calls.length)
  await vi.waitFor(() => expect(opened()).toBe(page))
  expect(feedback.toast.mock.calls.map(([text]) => text)).toEqual(message ? [message] : [])
})

it('hides the way to an own shop from those who have one', () => {
  const { services } = freshServices()
  services.store.homeConfig = { app: { purpose: 'agent' } }
  services.store.shop = { shop_id: 1, my_shop: { shop_id: 2 } }
  const { element } = mountComponent(VMlist, services, { props: { dT: 'more' } })
  // An entry that stays proves that the menu was drawn, so the missing one is not just an empty
  // list.
  expect(element.textContent).toContain('我的粉丝')
  expect(element.textContent).not.toContain('我是代理')
})

it('shows the whole value on a badge, which may be an amount', () => {
  const props = { list: [{ name: '余额' }], getSBData: () => '128.5' }
  const { element } = mountComponent(VMlist, freshServices().services, { props })
  expect(element.querySelector('.menu-badge')?.textContent).toBe('128.5')
})

// Seven entries stop at 4 columns without `col`, and a `col` of 9 lies outside 1 to 5 and becomes
// 5.
it('divides its entries into columns', () => {
  expect(getColumns(5, { dT: 'order' })).toBe(5)
  expect(getColumns(4, { dT: 'order' })).toBe(4)
  expect(getColumns(3, {})).toBe(3)
  expect(getColumns(7, {})).toBe(4)
  expect(getColumns(7, { col: 9 })).toBe(5)
})
