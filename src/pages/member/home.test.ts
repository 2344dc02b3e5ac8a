/*
 * Tests the member home in two ways: the whole page on faked answers, and its helpers and smaller
 * components with values handed in directly. The page tests cover logins that lapse and figures
 * that are renewed. They change what an answer function returns and then emit onShow, which has to
 * make the page ask again.
 */
import { expect, test, vi } from 'vitest'
import { ACCOUNT_CELLS, fillCells } from '@/areas/member/figures'
import { picturesFor } from '@/areas/member/giftOffer'
import TeamPerformance from '@/areas/member/TeamPerformance.vue'
import type { MemberTagRule } from '@/common/api/member/settings'
import { HttpFailure } from '@/platform/http'
import { emit } from '@/platform/pages'
import { mountComponent } from '../../../tests/support/mount'
import { freshServices } from '../../../tests/support/services'
import HomeOffers from './component/homeOffers.vue'
import { getTagImg, scrollSeconds, teamRows } from './homeFigures'
import Home from './index.vue'
import { listedLevels, shareTitle } from './invitation'

// Both rows leave the page without a profile. Only the code -23 says that the login is gone, so
// only that row expects a logout; a network failure says nothing about the token.
test.each([
  ['cannot be reached keeps', new HttpFailure('network'), 0],
  ['says that it has lapsed ends', { code: -23, msg: '请先登录' }, 1],
])('a server that %s the login of a commission member', async (_, profile, logouts) => {
  const { services } = freshServices({
    token: 't',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'commission' } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/info': { data: { shop: { shop_id: 1 } } },
      '/api/user/profile': () => profile,
    },
  })
  // The spy replaces the real logout, so the token stays in place and the number of calls is all
  // that is measured.
  const logout = vi.spyOn(services.token, 'logout').mockResolvedValue()
  const { element } = mountComponent(Home, services, { url: '/pages/member/index' })
  // Both failures end in this text. The logout is decided before the page learns that it has no
  // profile, so the calls can be counted once the text is there.
  await vi.waitUntil(() => element.textContent?.includes('点击授权'))
  expect(logout).toHaveBeenCalledTimes(logouts)
})

test('who comes back with a login that has lapsed is asked for another', async () => {
  // The answer below reads this variable anew for each request, so an assignment changes what the
  // next one gets.
  let figures: object = { data: { info: {} } }
  const { services } = freshServices({
    token: 't',
    answers: {
      '/api/app/config/template': { data: { app: { purpose: 'social_mall' } } },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/info': { data: { shop: { shop_id: 1 } } },
      '/api/user/profile': { data: { info: { user_id: 1, nickname: '林晓晴' } } },
      '/api/vip/index': () => figures,
    },
  })
  const { element, page } = mountComponent(Home, services, { url: '/pages/member/index' })
  await vi.waitUntil(() => element.textContent?.includes('林晓晴'))
  // From here on only the member record is refused, while the profile still answers. That one
  // failure is enough to bring the prompt back.
  figures = { code: -23, msg: '请先登录' }
  emit(page, 'onShow')
  await vi.waitUntil(() => element.textContent?.includes('点击授权'))
})

test('what has been settled today is asked for on each show', async () => {
  // Amounts are in hundredths of what is shown: 100 reads 1.00 and 200 reads 2.00. The request
  // goes out only for a commission company with showSettlementIncome set, hence both in the
  // answers.
  let amount = 100
  const { services } = freshServices({
    token: 't',
    answers: {
      '/api/app/config/template': {
        data: { app: { purpose: 'commission' }, mine: { member: { showSettlementIncome: 1 } } },
      },
      '/api/home/conf': { data: { shop: { shop_id: 1 } } },
      '/api/shop/info': { data: { shop: { shop_id: 1 } } },
      '/api/user/profile': { data: { info: { user_id: 1, can_invite: 1 } } },
      '/api/vip/index': { data: {} },
      '/api/vip/award/settlement': () => ({
        data: { details: [{ award_name: '直推奖', amt_award: amount, status: 0 }] },
      }),
    },
  })
  const { element, page } = mountComponent(Home, services, { url: '/pages/member/index' })
  await vi.waitUntil(() => element.textContent?.includes('1.00'))
  amount = 200
  emit(page, 'onShow')
  await vi.waitUntil(() => element.textContent?.includes('2.00'))
})

test('the gift packages are sold to a visitor in the shop that they see, and not in the head shop', () => {
  const { services, pages } = freshServices()
  const rights = { data: { goods_list: [{ goods_id: 5, shop_id: 1, goods_name: '礼包' }] } }
  const { element } = mountComponent(HomeOffers, services, { props: { home: { settings: {}, rights } } })
  element.querySelector<HTMLElement>('.goods-cell')?.click()
  // The package names shop 1 as its own, yet the address mustn't carry that over: shop_id stays
  // empty.
  expect(pages.navigateTo.mock.calls).toEqual([['/pages/goods/detail?goods_id=5&shop_id=&action=common']])
})

// The first rule tries to step below the number 0 and finds nothing. The second reaches 0, but its
// map knows only 1. The third matches, and the fourth isn't looked at.
test('the first tag rule whose whole path leads to a value of its map wins', () => {
  const tag: MemberTagRule[] = [
    { key: 'info.vip_level.deeper', val: { 0: 'broken path' } },
    { key: 'info.vip_level', val: { 1: 'other level' } },
    { key: 'info.vip_level', val: { 0: 'first' } },
    { key: 'info.vip_level', val: { 0: 'second' } },
  ]
  expect(getTagImg({ info: { vip_level: 0 } }, { tag })).toBe('first')
  // In an empty record each path breaks at its first step, so no rule gives a picture.
  expect(getTagImg({}, { tag })).toBeUndefined()
})

// The first row adds 2 + 0 + 1 = 3, as an entry without num counts as zero. The second shows
// n_members, 9, although its list would add up to 3.
test('new members are added up, but the total is the server’s own', () => {
  const list = [{ level: 1, num: 2 }, { level: 2 }, { level: 3, num: 1 }]
  const rows = teamRows({ add_member_statistics: list, member_statistics: list, n_members: 9 }, {})
  expect(rows.map(({ title, total }) => `${title} ${total}`)).toEqual(['今日新增 3', '团队总数 9'])
})

// A text of 600 in a box of 300 takes 600 / 300 * 8 = 16 seconds. Equal widths stand still, and a
// box without a width gives 0 instead of a division by zero.
test('only a notice wider than its box moves', () => {
  expect([scrollSeconds(300, 300), scrollSeconds(600, 300), scrollSeconds(600, 0)]).toEqual([0, 16, 0])
})

// A bound that is null or absent is open, so 'c' appears at each level tried. A maxLevel of 0
// still is a bound and keeps 'a' from level 1 upwards.
test('the bounds of an opening picture include their levels, also 0', () => {
  const pictures = [
    { img: 'a', maxLevel: 0 },
    { img: 'b', minLevel: 1, maxLevel: 2 },
    { img: 'c', minLevel: null },
  ]
  const seen = (level: number) =>
    picturesFor(pictures, level)
      .map(({ img }) => img)
      .join('')
  expect([0, 1, 2, 3].map(seen)).toEqual(['ac', 'bc', 'bc', 'c'])
})

// Levels above 0 are members, 0 and -1 are not. Outside a commission company nothing is filtered,
// and the order of the team is kept in each case.
test.each([
  [true, true, '2,1'],
  [true, false, '0,-1'],
  [false, true, '2,0,1,-1'],
])('commission %s, member %s: the invitees of levels %s are listed', (isCommission, isMember, levels) => {
  const team = [2, 0, 1, -1].map((level) => ({ level }))
  expect(listedLevels(team, isCommission, isMember)).toBe(levels)
})

// In a plain replacement string '$&' would insert the matched text again. Only the first %name% is
// replaced, so the second one stays.
test('a nickname goes into the share title once, as it is written', () => {
  expect(shareTitle('%name%和%name%', '$&晴')).toBe('$&晴和%name%')
})

test('figures that have not come are dashes, and no zeros', () => {
  const totals = (given?: object) => teamRows(given, {}).map(({ total }) => total)
  expect([totals(), totals({})]).toEqual([
    ['--', '--'],
    [0, 0],
  ])
  // Undefined stands for figures still on their way, null for an answer that held nothing; only
  // the former gives dashes.
  const figures = (statics?: object | null) => {
    const { element } = mountComponent(TeamPerformance, freshServices().services, { props: { statics } })
    return [...element.querySelectorAll('.figures b')].slice(0, 2).map(({ textContent }) => textContent)
  }
  expect([figures(), figures(null)]).toEqual([
    ['--', '--'],
    ['0.00', '0'],
  ])
  const read = (figures?: object) => fillCells(ACCOUNT_CELLS, figures).map(({ value }) => value)
  expect([read(), read({ profit: 150 })]).toEqual([
    ['--', '--', '--'],
    ['1.50', '0', '0.00'],
  ])
})
