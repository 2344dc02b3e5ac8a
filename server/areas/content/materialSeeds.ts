/*
 * Builds the tabs, series and materials shown to shoppers from a tenant's goods. Tabs are
 * flattened into SHELVES, and the seeds refer to a shelf by its position there, so reordering the
 * tabs moves contents to other ones. Series and materials are tied only by that shelf: both keep
 * its tab id or type, and the list endpoints match on them.
 */
import type { Material, MaterialPicture, MaterialTab } from '@/common/api/content/materials'
import type { ContentSeries } from '@/common/api/content/search'
import { avatar, banner, CLIP, splash, square, terms } from '../../media'
import { HOUR, timeText } from '../../model/clock'
import type { Goods } from '../../model/goods'
import { memory } from '../../world'

/** The last is reached by links only. */
export const MATERIAL_TABS: (MaterialTab & { isHidden?: boolean })[] = [
  {
    type: 'product',
    tab_id: 1,
    content: '产品素材',
    children: [
      { type: 'product', tab_id: 11, content: '新品' },
      { type: 'product', tab_id: 12, content: '爆款' },
      { type: 'product', tab_id: 13, content: '买家秀' },
    ],
  },
  { type: 'daily', tab_id: 2, content: '每日发圈' },
  { type: 'brand', tab_id: 3, content: '品牌故事' },
  { type: 'staff', tab_id: 4, content: '内部资料', isHidden: true },
]

/** The tabs that hold the materials, each with the type of the one above it. */
const SHELVES = MATERIAL_TABS.flatMap((tab) => tab.children ?? [tab])

/**
 * Five themes are cycled over eight series, so the sixth series has the first theme again.
 */
const THEMES = ['新品上市海报', '朋友圈文案合集', '真实买家秀', '一分钟讲解视频', '节日促销素材']
/**
 * Positions in SHELVES, one for each of the first eight goods. Position 0 is tab 11 and position 3
 * is tab 2; the hidden tab, at position 5, gets no series.
 */
const SERIES_SHELVES = [0, 3, 2, 4, 1, 0, 1, 3]
/** By tab; the others have two columns. */
const SERIES_FORMATS: Record<number, number> = { 2: 4, 3: 1, 13: 3 }
/** A series each under the daily tab, which so has a second page. */
const SOLAR_TERMS = [
  ['seedling', '立春 雨水 惊蛰 春分 清明 谷雨'],
  ['sunflower', '立夏 小满 芒种 夏至 小暑 大暑'],
  ['maple-leaf', '立秋 处暑 白露 秋分 寒露 霜降'],
  ['snowflake', '立冬 小雪 大雪 冬至 小寒 大寒'],
].flatMap(([icon = '', names = '']) => names.split(' ').map((name) => ({ icon, name })))

/**
 * Keeps the part of the name before the first space.
 */
const shortName = (goods?: Goods) => goods?.name.split(' ')[0] ?? ''

/** The fifth is only a link, to its goods. */
export const series = memory(({ goods, companyId }) => {
  // The entry at index 4 has a link and therefore becomes a 'content_link' below; the others
  // become 'content'.
  const aboutGoods = SERIES_SHELVES.map((place, at) => ({
    shelf: SHELVES[place],
    title: `${shortName(goods[at])}·${THEMES[at % THEMES.length]}`,
    tag_icon: goods[at]?.detailPictures[0],
    link: at === 4 ? `/pages/goods/detail?goods_id=${goods[at]?.id}` : '',
  }))
  // Adds 24 series to the two that goods already have under the daily tab, which makes 26.
  const greetings = SOLAR_TERMS.map(({ icon, name }, at) => ({
    shelf: SHELVES[3],
    title: `${name}问候`,
    tag_icon: square(icon, at),
    link: '',
  }))
  // Ids follow the joined order, so inserting a series in the middle renumbers those after it.
  return [...aboutGoods, ...greetings].map(({ shelf, ...shown }, at) => {
    const tag_id = Number(shelf?.tab_id)
    const card: ContentSeries = {
      ...shown,
      series_id: companyId * 10 + 800 + at,
      series_type: shown.link ? 'content_link' : 'content',
      tag_id,
      tag_name: shelf?.content,
      show_format: SERIES_FORMATS[tag_id] ?? 2,
    }
    // The type stays beside the card, not in it, so that the series list can also be filtered by a
    // tab's type.
    return { card, type: shelf?.type }
  })
})

const plain = (address: string): MaterialPicture => ({ pic_thumb: address, pic_origin: address })

/**
 * The price is passed on undivided, unlike in the community seeds, where it is divided by 100 and
 * turned into text.
 */
const ofGoods = ({ id, shopId, pictures: [cover = ''], specs }: Goods): MaterialPicture => ({
  ...plain(cover),
  good_id: id,
  shop_id: shopId,
  price: specs[0]?.price,
})

/** One of each kind, about some goods. */
const KINDS: ((about: Goods, more: Goods[]) => Omit<Material, 'moment_id'>)[] = [
  (about) => ({
    type: 'image',
    content: `${shortName(about)}到货啦！\n${about.summary}\n想要的朋友私信我，今天下单明天发。`,
    image: about.detailPictures.map(plain),
  }),
  (about, more) => ({
    type: 'image',
    show_css: 3,
    content: `本周回购榜，${shortName(about)}又是第一，闭眼入不踩雷。`,
    image: [about, ...more].map(ofGoods),
  }),
  (about) => ({
    type: 'video',
    content: `一分钟看懂${shortName(about)}好在哪里。`,
    video: { url: CLIP, cover: about.pictures[0] },
  }),
  () => ({
    type: 'image',
    show_css: 1,
    content: '早安。把每一件小事做好，日子自然会发光。',
    image: [
      splash('sun', '早安', '新的一天，从好心情开始'),
      splash('sunflower', '向阳而生', '认真生活的人最好看', 1),
      splash('rainbow', '好事将近', '今天也要加油呀', 2),
    ].map(plain),
  }),
  (about) => ({
    type: 'text',
    content: `老顾客说：“${shortName(about)}是今年买得最值的一样。”谢谢每一份信任。`,
  }),
  (about) => ({
    type: 'article',
    content: '为什么我们坚持从源头做起？答案都在这篇文章里。',
    article: {
      title: `${shortName(about)}背后的故事`,
      url: terms('品质承诺'),
      image_url: banner(['seedling', 'sun', 'herb'], '从源头说起', '一件好物的来历'),
    },
  }),
  (about) => ({
    type: 'image',
    show_css: 2,
    content: `${shortName(about)}限时特惠，错过再等一年。`,
    image: [plain(banner(['wrapped-gift', 'party-popper'], '限时特惠', shortName(about), 3))],
  }),
]

/** The first shelf is the fullest. */
const MATERIAL_SHELVES = [
  ...Array<number>(12).fill(0),
  ...[1, 2, 3, 4].flatMap((at) => Array<number>(5).fill(at)),
  5,
]

/** Newest first, from 9001 on. */
export const materials = memory(({ goods }) =>
  MATERIAL_SHELVES.flatMap((place, at) => {
    // Takes up to three neighbouring goods and starts over after eight: index 7 uses positions 7
    // to 9, index 8 uses 0 to 2.
    const [about, ...more] = goods.slice(at % 8, (at % 8) + 3)
    const kind = KINDS[at % KINDS.length]
    // Without goods at that position the material is left out. The others keep their ids, since an
    // id comes from the index and not from the number built so far.
    if (!about || !kind) return []
    // Index 0 becomes 9001 and is an hour old, index 1 becomes 9002 and is eight hours old. A
    // higher id thus means an older material, and paging by last_id depends on that. The time is
    // counted back from when the list is built, and its last three characters are cut off.
    const material: Material = {
      ...kind(about, more),
      moment_id: 9001 + at,
      announcer: { nickname: '品牌素材官', avatar: avatar('artist-palette') },
      n_shared: [286, 1093, 57, 0, 12][at % 5],
      t_publish: timeText(Date.now() - (at * 7 + 1) * HOUR).slice(0, -3),
    }
    // The 33 places put indexes 0 to 11 on the first shelf, five on each of the next four, and
    // index 32 on the hidden one.
    return { material, shelf: SHELVES[place] }
  }),
)
