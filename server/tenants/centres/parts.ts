import type { MineConfig } from '@/common/api/home'
import type { MeBlock } from '@/common/api/home/me'
import type { MenuItem, PeltoContent, PeltoElement, PeltoLayout, PeltoRule } from '@/common/api/layout'
import { glyph } from './glyph'

export const ink = '#1f1f24'
export const grey = '#6e6e7a'
const paper = '#ffffff'
const alarm = '#d02b31'

/** Stands for a number that isn't known. */
const UNKNOWN = '--'

/** The cards leave a margin on both sides of the screen. */
const MARGIN = 24
const WIDTH = 702

/** A place to tap, over what it shows. */
export const area = (
  left: number,
  top: number,
  width: number,
  height: number,
  url?: string,
): PeltoElement => ({
  type: 'text',
  text: ' ',
  left,
  top,
  width,
  height,
  radius: 16,
  url,
})

/** A rounded ground for what follows. */
export const card = (top: number, height: number, more?: PeltoElement): PeltoElement => ({
  type: 'text',
  text: ' ',
  left: MARGIN,
  top,
  width: WIDTH,
  height,
  radius: 24,
  bgc: paper,
  ...more,
})

export const icon = (name: string, more: PeltoElement): PeltoElement => ({
  type: 'text',
  text: glyph(name),
  iconfont: 1,
  ...more,
})

export const text = (words: string, more: PeltoElement): PeltoElement => ({
  type: 'text',
  text: words,
  ...more,
})

/** A card's title, with a link to all that it is about. */
const heading = (title: string, all?: string): PeltoElement[] => [
  text(title, { left: 48, top: 28, size: 30, lh: 40, bold: 1, color: ink }),
  ...(all
    ? [
        text('全部', { left: 402, top: 32, width: 280, size: 24, lh: 32, align: 'right', color: grey }),
        icon('right', { left: 682, top: 34, size: 28, color: grey }),
        area(482, 14, 236, 68, all),
      ]
    : []),
]

interface Entry {
  name: string
  icon: string
  url: string
  /** The path of a count in the user's profile. */
  count?: string
}

interface Look {
  columns?: number
  /** Of the icons. */
  color?: string
  /** The page that has everything that the card is about. */
  all?: string
  /** Who sees the card; none: everybody. */
  audience?: PeltoRule
}

const ROW = 148

/** Icons with their names, and a count at the corner of those that have one. */
function grid(top: number, entries: Entry[], { columns = 4, color = ink }: Look): PeltoElement[] {
  const width = WIDTH / columns
  return entries.flatMap((entry, index) => {
    const left = MARGIN + (index % columns) * width
    const y = top + Math.floor(index / columns) * ROW
    return [
      icon(entry.icon, { left, top: y + 20, width, size: 52, lh: 52, align: 'center', color }),
      text(entry.name, { left, top: y + 86, width, size: 24, lh: 34, align: 'center', color: '#44444d' }),
      ...badge(left + width / 2 + 12, y + 8, entry),
      area(left + 8, y + 4, width - 16, ROW - 12, entry.url),
    ]
  })
}

/** How many of an entry's things wait for the user. */
const badge = (left: number, top: number, { count }: Entry): PeltoElement[] =>
  count
    ? [
        {
          type: 'text',
          parent: 'userInfo',
          pn: count,
          show: count,
          left,
          top,
          size: 20,
          lh: 30,
          pl: 9,
          radius: 17,
          brw: 2,
          brc: paper,
          color: paper,
          bgc: alarm,
        },
      ]
    : []

interface Figure {
  name: string
  url?: string
  /** Where the number comes from. */
  value: PeltoContent
}

interface Figures {
  top: number
  figures: Figure[]
  color?: string
  nameColor?: string
  size?: number
}

/** Numbers over their names, side by side. */
export function row({ top, figures, color = ink, nameColor = grey, size = 38 }: Figures) {
  const share = WIDTH / figures.length
  return figures.flatMap(({ name, url, value }, index): PeltoElement[] => {
    const place = { left: MARGIN + index * share, width: share, align: 'center' } as const
    return [
      text(UNKNOWN, { ...place, top: top + 8, size, lh: 48, bold: 1, color, ...value }),
      text(name, { ...place, top: top + 62, size: 22, lh: 32, color: nameColor }),
      ...(url ? [area(place.left + 8, top, share - 16, 104, url)] : []),
    ]
  })
}

const account = '/pages/me/account'
const visitors = { show: 'userInfo.info.user_id', showVal: '' }

/** Who the user is, with the level on a ground of its own. Visitors are asked to log in. */
export function person(levelGround: string, levelColor = paper): PeltoElement[] {
  const below = { top: 216, size: 22, lh: 32 }
  return [
    {
      type: 'img',
      lei: 'avatar',
      left: 32,
      top: 152,
      width: 112,
      height: 112,
      radius: 56,
      brw: 4,
      brc: paper,
      url: account,
    },
    {
      type: 'text',
      parent: 'userInfo',
      pn: 'info.nickname',
      text: '登录 / 注册',
      maxlength: 8,
      left: 168,
      top: 160,
      size: 38,
      lh: 48,
      bold: 1,
      url: account,
      child: {
        type: 'text',
        lei: 'level_name',
        maxlength: 6,
        size: 20,
        lh: 32,
        pl: 14,
        radius: 16,
        color: levelColor,
        bgc: levelGround,
      },
    },
    text('邀请码', { ...below, left: 168, show: 'userInfo.info.invite_code' }),
    text('', { ...below, left: 246, lei: 'invite_code', copy: {}, show: 'userInfo.info.invite_code' }),
    text('登录后查看订单与权益', { ...below, left: 168, ...visitors }),
    { ...area(32, 152, 480, 112), login: 1, ...visitors },
    ...corner,
  ]
}

/** The buttons in the corner of the head, above the user's name. */
const corner = [
  { name: '消息', icon: 'message', url: '/pages/message/index', count: 'stations.un_read_total' },
  { name: '设置', icon: 'settings', url: account },
].flatMap((entry, index) => {
  const left = 550 + index * 88
  return [
    icon(entry.icon, { left: left + 22, top: 100, size: 44, lh: 44 }),
    ...badge(left + 48, 88, entry),
    area(left, 80, 88, 80, entry.url),
  ]
})

/** A round button at the right of a card. */
export const pill = (name: string, top: number, color: string, url: string) =>
  text(name, {
    left: 546,
    top,
    width: 148,
    size: 26,
    lh: 60,
    align: 'center',
    radius: 30,
    color,
    bgc: paper,
    url,
  })

/** The amount that a wallet card is about, in fen, under its name. */
export const amount = (name: string, top: number, nameColor: string, value: PeltoContent): PeltoElement[] => [
  text(name, { left: 56, top, size: 24, lh: 32, color: nameColor }),
  text(UNKNOWN, { left: 56, top: top + 40, size: 60, lh: 72, bold: 1, color: paper, isMoney: 1, ...value }),
]

/** A block of the personal centre as wide as the screen. */
export const block = (content: PeltoLayout): MeBlock => ({
  type: 'pelto',
  noPadding: 1,
  content: { mb: 20, ...content },
})

/** A menu as the app draws it by itself. Its counts hide while they are 0. */
export const menu = (title: string, list: MenuItem[], more?: Partial<MeBlock>): MeBlock => ({
  type: 'icons',
  title,
  list,
  ...more,
})

/** How long a list is, for the entry that leads to it. */
export const lengthOf = (api: string): MenuItem => ({ api, returnAll: 1, pn: 'page.total' })

/** A card of icons under its title. */
export function service(title: string, entries: Entry[], look: Look = {}) {
  const rows = Math.ceil(entries.length / (look.columns ?? 4))
  const height = 84 + rows * ROW + 12
  return block({
    ...look.audience,
    height,
    position: [card(0, height), ...heading(title, look.all), ...grid(84, entries, look)],
  })
}

/** The money of a shop, and what else is for its owner alone. */
export const ownShop = (...more: Entry[]) =>
  service(
    '我的店铺',
    [
      { name: '店铺余额', icon: 'store-fill', url: '/pages/member/balance?shop=1' },
      { name: '资金管理', icon: 'money-fill', url: '/pages_third/funds/index' },
      ...more,
    ],
    { audience: { show: 'userInfo.identity', showVal: 'seller' } },
  )

const orderPage = (state: string) => `/pages/me/order_list?w=me&t=${state}`

export const orders = (title = '我的订单') =>
  service(
    title,
    [
      { name: '待付款', icon: 'to-pay', url: orderPage('to_pay'), count: 'order.to_pay' },
      { name: '待发货', icon: 'to-deliver', url: orderPage('to_deliver'), count: 'order.to_deliver' },
      { name: '待收货', icon: 'truck', url: orderPage('delivering'), count: 'order.delivered' },
      { name: '已完成', icon: 'order', url: orderPage('received') },
      { name: '售后', icon: 'return', url: '/pages/me/apply_list' },
    ],
    { columns: 5, all: orderPage('all') },
  )

const ORDER_LISTS = {
  group: { name: '拼团订单', icon: 'comments' },
  overgroup: { name: '我的拼团', icon: 'user-check' },
  resale: { name: '我的转售', icon: 'exchange' },
  crowd: { name: '众筹订单', icon: 'seedling' },
  other: { name: '团队订单', icon: 'team' },
  next: { name: '成员订单', icon: 'files' },
  transfer: { name: '我的转单', icon: 'swap' },
  delivery: { name: '配送订单', icon: 'send' },
  'seller&tc=0': { name: '店铺订单', icon: 'store' },
  'me&f=pos': { name: '门店消费', icon: 'receipt' },
} as const

export const orderLists = (...lists: (keyof typeof ORDER_LISTS)[]): Entry[] =>
  lists.map((list) => ({ ...ORDER_LISTS[list], url: `/pages/me/order_list?w=${list}` }))

/** Pictures that turn by themselves. */
export const carousel = (slides: { img: string; url: string }[], dotsColor: string) =>
  block({
    height: 200,
    position: [
      {
        type: 'swiper',
        left: MARGIN,
        width: WIDTH,
        height: 200,
        circular: 1,
        autoplay: 1,
        dots: 1,
        dotsColor,
        list: slides.map((slide) => ({
          list: [{ type: 'img', width: WIDTH, height: 200, radius: 24, ...slide }],
        })),
      },
    ],
  })

/** The settings of a personal centre whose head shows the wallet itself. */
export const centre = (
  head: PeltoLayout,
  blocks: MeBlock[],
): Required<Pick<MineConfig, 'meHead' | 'meBlock'>> => ({
  meHead: { hideAccount: 1, topBgColor: paper, pelto: [{ content: head }] },
  meBlock: blocks,
})

/** A picture in a round ground at the left of a card. */
export const emblem = (name: string, top: number, color: string, bgc: string) =>
  icon(name, { left: 48, top, width: 72, size: 36, lh: 72, align: 'center', radius: 36, color, bgc })
