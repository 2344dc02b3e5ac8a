/*
 * Lists the membership, level, review and identity pages, many of them for more than one visitor.
 */
import type { Addresses } from '.'

/**
 * Both member pages get the same four visitors, which makes eight visits: the main user, the
 * commission company, user 1008 and no user.
 */
export const addresses: Addresses = [
  ...['/pages/member/index', '/pages/member/invite'].flatMap((address) => [
    address,
    { address, company: 'commission' as const },
    { address, user: 1008 },
    { address, user: 'none' as const },
  ]),
  '/pages/member/strategy',
  '/pages/member/strategy?t=即将上线&btn=回首页',
  '/pages_four/member/gift_package',
  '/pages_sub/member/trade_intro',
  { address: '/pages_third/level/index', company: 'commission' },
  { address: '/pages_sub/me/partner_award', company: 'commission' },
  { address: '/pages_third/examine/index', user: 1200 },
  '/pages_third/examine/index?type=shop',
  '/pages_sub/account/auth',
  { address: '/pages_sub/account/auth', user: 1006 },
]
