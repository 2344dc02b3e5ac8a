/*
 * Checks that what a user has chosen on a page survives leaving the app and coming back. Each
 * visit names a page, the answers it gets and the steps that change it. The test compares the
 * state of the buttons and the latest parameters of each request path before and after a hide and
 * a show, all on a fake clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { emit } from '@/platform/pages'
import { pass, tapText } from './hands'
import type { Answers, SentRequest } from './services'
import { namedGoods, openInShop } from './shopping'

const SHOP_GOODS = [1, 2].map((goodsId) => ({ goodsId, goodsName: `商品${goodsId}`, state: 1, specs: [] }))
const CATEGORIES = ['茶', '酒'].map((cat_name, at) => ({ cat_id: at + 1, cat_name, num: 1 }))
const info = { user_id: 1, phone: '13800138001', invitor_user_id: 2, vip_auth: 1 }

interface Visit {
  /**
   * Imported only when its own test runs.
   */
  load: () => Promise<{ default: Component }>
  answers: Answers
  /** The names of what is tapped, one after the other; or another step. */
  taps: (string | (() => void))[]
}

/**
 * The scroll event is sent by hand, so that the wheel's listener runs whether or not the position
 * has changed. Without a wheel on the page nothing happens.
 */
function turnWheel() {
  const column = document.querySelector('.wheel-column')
  if (column) column.scrollTop = 0
  column?.dispatchEvent(new Event('scroll'))
}

const VISITS: Record<string, Visit> = {
  'ticked favourites': {
    load: () => import('@/pages_sub/fav/index.vue'),
    answers: { '/api/goods/collection/list': { data: namedGoods(1, 2) } },
    taps: ['管理', '商品2'],
  },
  "ticked goods of one's shop": {
    load: () => import('@/pages_sub/goods/manage_list.vue'),
    answers: { '/api/shop/goods/list': { data: SHOP_GOODS } },
    taps: ['批量管理', '商品2'],
  },
  'ticked goods of a freight template': {
    load: () => import('@/pages_third/freight/good.vue'),
    answers: { '/api/express/template/goods/list': { data: namedGoods(1, 2) } },
    taps: ['批量移除', '商品2'],
  },
  'the category of a stock': {
    load: () => import('@/pages_third/warehouse/manage.vue'),
    answers: {
      '/api/user/profile': { data: { info, shop: { shop_id: 9 } } },
      '/api/goods/category/list': { data: CATEGORIES },
    },
    taps: ['酒'],
  },
  'the day of a calendar': {
    load: () => import('@/pages_third/task/calendar.vue'),
    answers: { '/api/mot/tasks': { data: [] } },
    taps: ['下个月'],
  },
  "an account's period and kind of bills": {
    load: () => import('@/pages_third/funds/bill_calc.vue'),
    answers: { '/api/shop/account/bills': { data: { bills: [] } } },
    taps: ['最近7天', turnWheel, '确定'],
  },
  "an activity's open figures": {
    load: () => import('@/pages_sub/storeCard/card_detail.vue'),
    answers: {
      '/api/store/card/detail': { data: { goodsApplyType: 'all' } },
      '/api/store/activity/list': { data: [{ activityId: 1 }] },
    },
    taps: ['活动数据'],
  },
}

/**
 * A choice that shows only in a class or a colour isn't noticed; it has to be in one of these
 * attributes or in the button's text.
 */
const STATES = ['aria-pressed', 'aria-checked', 'aria-selected', 'aria-expanded']
/** What the controls say of themselves. */
const readControls = () =>
  [...document.querySelectorAll('button')].map((one) =>
    [one.textContent, ...STATES.map((state) => one.getAttribute(state))].join(' '),
  )
/**
 * A later request overwrites an earlier one to the same path. Asking again on return is therefore
 * fine, as long as the parameters are the same.
 */
const lastAsked = (sent: SentRequest[]) => new Map(sent.map(({ path, params }) => [path, params]))

// Has to come before the page opens, so that its timers are on the clock that `pass` moves.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each(Object.entries(VISITS))('%s: kept through a glance at another app', async (_, visit) => {
  const { default: page } = await visit.load()
  const { page: entry, sent } = openInShop(page, '/pages/test', { answers: visit.answers })
  // Lets the first answers arrive, so that `untouched` shows the loaded page and not an empty one.
  await pass(100)
  const untouched = readControls()
  for (const step of visit.taps) await (typeof step === 'string' ? tapText(step) : step())
  await pass(1000)
  const chosen = readControls()
  // Guards the last comparison: had the steps changed nothing, a page that resets itself would
  // pass too.
  expect(chosen).not.toEqual(untouched)
  const asked = lastAsked(sent)
  // The hooks are called on the page's entry directly; the page stays mounted in between.
  emit(entry, 'onHide')
  emit(entry, 'onShow')
  await pass(1000)
  // A lost choice can show in the controls or only in what is asked for anew, so both are
  // compared.
  expect([readControls(), lastAsked(sent)]).toEqual([chosen, asked])
})
