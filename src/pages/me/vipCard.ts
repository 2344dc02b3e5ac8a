/*
 * Builds two head entries, one for levels 1 to 5 and one for level 0, each a list of elements
 * placed by left and top over a card picture. Both begin with the same elements for the user's
 * picture, name and phone, and then add their own texts and buttons. The shared style objects are
 * spread before an element's own fields, so that those can add to them or override them.
 */
import type { MeHeadEntry } from '@/common/api/home/me'
import type { PeltoElement } from '@/common/api/layout'

/**
 * The background of the highlighted buttons. The fill of the progress bar has a colour of its own
 * and doesn't follow a change here.
 */
const gold = '#C89E75'
/**
 * An element that needs another size or type has to name it after the spread, or this one wins.
 */
const small = { type: 'text', size: 22 }
/**
 * What both heads have in common. The url belongs to the whole head; elements with a url of their
 * own name another target.
 */
const page = { color: '#333', url: '/pages/me/account' }

/** Who the user is, on the picture of a card. */
const person = (card: string, phoneMark: string): PeltoElement[] => [
  { type: 'img', img: card, bg: 1, left: 0, top: 0, width: 750 },
  {
    type: 'img',
    lei: 'avatar',
    left: 50,
    top: 158,
    width: 100,
    height: 100,
    radius: 50,
    brw: 4,
    brc: 'rgba(255, 255, 255, 0.3)',
  },
  // A longer name would reach the button beside it, or the phone number below.
  { type: 'text', lei: 'nickname', left: 179, top: 175, size: 34, bold: 1, maxlength: 10 },
  { type: 'text', lei: 'phone', left: 179, top: 226, size: 24 },
  { type: 'img', img: phoneMark, left: 340, top: 224, width: 30, height: 30, show: 'userInfo.info.phone' },
]

/**
 * The three buttons that spread this lie on the same spot, so they need different values of
 * showVal to keep from covering one another. The login button overrides pl with 28, as its label
 * has two characters instead of four.
 */
const upgrade = { ...small, left: 580, top: 320, color: '#fff', radius: 6, pt: 4, pl: 8 }
/**
 * Ties a button to one value of the state: 1 for the grey button with a tip, 2 for the free
 * upgrade, and '' for the login.
 */
const upgradeState = (showVal: number | '') => ({ show: 'userInfo.progress.state', showVal })

/** The heads for members and for those who aren't yet, from the pictures on the static host. */
export function getVipCards(staticHost: string): MeHeadEntry[] {
  // With the host 'H', picture('vip') gives 'H/static/image/me/vip.svg'. The host must come
  // without a trailing slash, or the path gets two.
  const picture = (name: string) => `${staticHost}/static/image/me/${name}.svg`
  return [
    {
      level: [1, 2, 3, 4, 5],
      content: {
        ...page,
        height: 710,
        position: [
          ...person(picture('vip_card'), picture('phone')),
          {
            type: 'text',
            text: '会员中心>',
            left: 578,
            top: 175,
            width: 200,
            size: 26,
            color: '#fff',
            bgc: gold,
            radius: 60,
            pt: 15,
            align: 'center',
            url: '/pages/member/index',
          },
          { ...small, text: '账户余额', left: 60, top: 354 },
          {
            type: 'text',
            parent: 'userInfo',
            pn: 'account.amt_balance',
            isMoney: 1,
            text: '0',
            left: 60,
            top: 400,
            size: 60,
            bold: 1,
          },
          {
            ...small,
            text: '去提现>',
            left: 60,
            top: 480,
            color: '#fff',
            bgc: gold,
            radius: 6,
            pt: 8,
            pl: 8,
            url: '/pages/member/balance',
          },
          { ...small, text: '邀请码：', left: 60, top: 580 },
          { ...small, lei: 'invite_code', left: 150, top: 574, copy: {} },
          { ...small, text: '邀请好友赚取奖励 去邀请>', left: 360, top: 580, url: '/pages/member/invite' },
        ],
      },
    },
    {
      level: [0],
      content: {
        ...page,
        height: 500,
        position: [
          ...person(picture('vip_upgrade'), picture('phone')),
          { type: 'img', img: picture('vip'), left: 60, top: 320, width: 30, height: 30 },
          { type: 'text', text: '升级VIP', left: 100, top: 326, size: 28, bold: 1 },
          { ...small, text: '累计消费399 免费升级VIP', left: 220, top: 326 },
          {
            type: 'bar',
            parent: 'userInfo',
            pnChu: ['progress.current', 'progress.expected'],
            left: 220,
            top: 390,
            width: 166,
            height: 10,
            radius: 4,
            bgc: '#ccc',
            child: { height: 10, radius: 4, bgc: 'rgba(215,179,123,1)' },
          },
          // Between the buttons a tap doesn't open the account page.
          { type: 'text', text: ' ', left: 25, top: 280, width: 700, height: 150, stopClick: 1 },
          {
            type: 'text',
            parent: 'userInfo',
            pn: 'progress.current',
            unit: '/399',
            left: 396,
            top: 386,
            size: 18,
          },
          { ...upgrade, text: '马上升级', bgc: '#ccc', tip: '未满足条件', ...upgradeState(1) },
          { ...upgrade, text: '免费升级', bgc: gold, showChangShen: 1, ...upgradeState(2) },
          { ...upgrade, text: '登录', bgc: gold, pl: 28, login: 1, ...upgradeState('') },
        ],
      },
    },
  ]
}
