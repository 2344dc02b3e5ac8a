import { banner, CLIP, square } from '../../media'
import type { Goods } from '../../model/goods'

/**
 * The goods that each show one thing. A sample's id is ten times the company's plus its number here, and that of
 * its activity or promotion the company's plus the number: in the mall, 10130 is in the flash sale 1130.
 */
export const SAMPLES = {
  properties: 100,
  units: 101,
  levelRules: 102,
  limited: 103,
  soldOut: 104,
  offSale: 105,
  opensSoon: 106,
  opensLater: 107,
  virtual: 108,
  giveaway: 109,
  combined: 110,
  card: 111,
  crossBorder: 112,
  course: 113,
  story: 114,
  soldElsewhere: 115,
  onlyShown: 116,
  vip: 117,
  gift: 118,
  gift2: 119,
  otherPool: 120,
  sharedLimit: 121,

  seckill: 130,
  seckillEnding: 131,
  seckillSoon: 132,
  seckillOver: 133,
  seckillSoldOut: 134,
  group: 135,
  groupSoon: 136,
  groupOver: 137,
  overGroup: 138,
  overGroupSoon: 139,
  overGroupOver: 140,
  crowd: 141,
  crowdSoon: 142,
  crowdWon: 143,
  crowdLost: 144,
  share: 145,
  shareSoon: 146,
  shareOver: 147,
  newUser: 148,
  newUserOnly: 149,
  newUserSoon: 150,
  resale: 151,

  rebate: 160,
  rebate2: 161,
  rebateLoop: 162,
  discount: 163,
  discount2: 164,
  present: 165,
  presentLoop: 166,
  package: 167,
  package2: 168,
  package3: 169,
  packageAny: 170,
  swap: 171,
  period: 172,
  periodSoon: 173,
  preSale: 174,
  preSaleDeposit: 175,
  forNew: 176,
  forLevel: 177,
  usedUp: 178,
  promotionSoon: 179,
  promotionOver: 180,
  // Sold by the piece and by the box, each in two specs.
  unitsPeriod: 181,
  unitsPreSale: 182,
  unitsPresent: 183,
  // No other shop than the company's has them yet.
  arrival: 189,
  arrival2: 199,
}

export type Sample = keyof typeof SAMPLES

const NEW = { id: 2, code: 'new', name: '新品' }

const LEVELS = [0, 1, 2, 3]

/** By spec: in sixes, from five on, and only for a level that nobody has. */
const LEVEL_RULES = [
  LEVELS.map((level) => ({ level, type: 2, num: 6, limit: 60 })),
  LEVELS.map((level) => ({ level, type: 1, num: 5 })),
  [{ level: 9 }],
]

function story({ name, summary }: Goods, look: string): string {
  const [title = '', line = ''] = name.split(' ')
  return (
    `<p><img src="${banner([look], title, line)}" width="750" height="320"></p><h3>从源头说起</h3><p>${summary}</p>` +
    '<p>我们走访了十二个产区，只留下<strong>风味与品质都稳定</strong>的一家。每一批都经过三道检验，随货附检测报告。</p>' +
    `<p><img src="${square(look, 3)}" width="600" height="600"></p>` +
    '<h3>保存方法</h3><ul><li>密封、避光、置于阴凉干燥处</li><li>开封后请在三个月内用完</li></ul>'
  )
}

const inBoxes = ({ id }: Goods): Partial<Goods> => ({
  units: [
    { id: id * 10 + 1, name: '件', pieces: 1, percent: 100 },
    { id: id * 10 + 2, name: '箱', pieces: 12, percent: 90 },
  ],
})

/** What sets a sample apart from a plain goods, where that doesn't depend on the time. */
export const TRAITS: { [S in Sample]?: (goods: Goods, look: string) => Partial<Goods> } = {
  units: inBoxes,
  unitsPeriod: inBoxes,
  unitsPreSale: inBoxes,
  unitsPresent: inBoxes,
  levelRules: ({ specs }) => ({ specs: specs.map((spec, at) => ({ ...spec, levelRules: LEVEL_RULES[at] })) }),
  limited: () => ({ limit: { period: 'weekily', count: 2 } }),
  sharedLimit: ({ id }) => ({
    limit: { period: 'daily', count: 5, sharedWith: [id - SAMPLES.sharedLimit + SAMPLES.limited] },
  }),
  offSale: () => ({ isOnSale: false }),
  virtual: () => ({ isVirtual: true, freight: 0, summary: '付款后卡号以短信发到预留手机，三年内有效。' }),
  giveaway: () => ({ type: 'free', limit: { period: 'permanent', count: 1 } }),
  combined: () => ({ isCombined: true }),
  card: (_, look) => ({
    isVirtual: true,
    isCombined: true,
    freight: 0,
    summary: '到店出示核销码即可使用，可与家人共享。',
    services: [
      {
        name: '到店体验',
        image: square(look, 1),
        spec_list: [
          { name: '工作日', price: 5800, num: 4 },
          { name: '周末', price: 7800, num: 2 },
        ],
      },
      { name: '手作课堂', image: square('cook', 2), spec_list: [{ name: '60分钟', price: 6800, num: 1 }] },
      {
        name: '当季饮品',
        image: square('tropical-drink', 3),
        spec_list: [{ name: '中杯', price: 1800, num: 6 }],
      },
    ],
  }),
  crossBorder: ({ name }) => ({
    imported: {
      trade_type: 'bonded_area',
      price_type: 'list_price',
      rate: 0.091,
      supplier_name: '宁波保税仓',
      country: name.match(/^(西班牙|法国)/)?.[0],
    },
  }),
  course: () => ({ isVirtual: true, freight: 0, summary: '每节十分钟，购买后可反复观看。' }),
  story: (goods, look) => ({
    richText: story(goods, look),
    video: { cover: square(look, 5), url: CLIP },
    summary:
      '坚持小批量生产，从原料到成品的每一步都由老师傅把关。不添加香精和色素，保留本来的气息。' +
      '包装可完全回收，自用、送礼都合适；收到后如不满意，七天内可无理由退换。',
  }),
  soldElsewhere: () => ({ soldElsewhere: '该商品仅限门店购买' }),
  onlyShown: () => ({ onlyShown: '定制商品请联系客服' }),
  vip: () => ({ type: 'vip' }),
  gift: () => ({ isHidden: true }),
  gift2: () => ({ isHidden: true }),
  arrival: () => ({ tag: NEW, type: NEW.code }),
  arrival2: () => ({ tag: NEW, type: NEW.code }),
  // Flash sales show their progress by what has been sold.
  seckill: () => ({ soldBefore: 126 }),
  seckillEnding: () => ({ soldBefore: 188 }),
}
