/*
 * Checks the rules of the spec chooser without mounting a component. Each case gives a few fields
 * of a goods record; open turns them into a choice, termsOf derives price, limits and rule from
 * it, and the assertions look at those terms or at the objection, buttons or checkout line made
 * from them. The base is one bottle at 10000 fen with a stock of 50, seen by a member of level 3.
 * Expected numbers follow from that base, so changing it shifts many cases at once.
 */
import { describe, expect, it } from 'vitest'
import type { GoodsRecord, LevelRule } from '@/common/api/goods'
import { toGoodsDetail } from '../toGoodsDetail'
import { marketTypeTag, marketWarningMsg } from './activities'
import { type ButtonSettings, chooserButtons } from './buttons'
import { toCheckoutLine, transformLine } from './checkoutLine'
import { type Choice, isOptionGone, type OpeningChoice, openChoice, toggleOption } from './choice'
import { quantityNote } from './limits'
import { filterSpecName } from './prices'
import { levelRuleFor, type Occasion, objectionTo, termsOf } from './terms'

type Given = Partial<GoodsRecord>

/**
 * The stock of 50 is the edge for the first two cases below: 50 passes and 51 does not.
 */
const spec = { spec_id: 11, spec_name: '小瓶', price: 10000, profit: 500, n_available: 50 }
const member: Occasion = { companyType: 'social_mall', level: 3 }
/**
 * All rights are given, so the permission check never hides the objection a case is about. The
 * invite code turns up again in the share object of the checkout line.
 */
const company = {
  companyType: 'social_mall' as const,
  permission: { order: 1 as const, operate: 1 as const, invite: 1 as const },
  mine: { warehouse: {} },
  shop: null,
  queryVal: { invite_code: 'A1' },
}

/**
 * `given` is spread last and can replace any of the defaults, the spec list included. `before` is
 * the earlier choice, from which the quantity is carried over.
 */
function open(given: Given, opening: OpeningChoice = {}, before?: Choice) {
  const goods = toGoodsDetail({
    goods_id: 1,
    shop_id: 7,
    allow_cart: 1,
    allow_buy: 1,
    spec: [spec],
    ...given,
  })
  // The starting quantity comes from the level rule, so openChoice gets a function that looks it
  // up for the goods as opened.
  return openChoice(goods, opening, before, (shown) => levelRuleFor(shown, member).num)
}
const termsFor = (given: Given, opening?: OpeningChoice, occasion?: Partial<Occasion>) =>
  termsOf(open(given, opening), { ...member, ...occasion })

/**
 * An entry may be a bare level or a rule with numbers. A level that the list leaves out may not
 * buy, as `ruled(1, 2)` shows for level 3.
 */
const ruled = (...vipLevelList: (LevelRule | number)[]): Given => ({
  spec: [{ ...spec, spec_config: { vipLevelList } }],
})
/**
 * With type 2 the 6 is both the least quantity and the step, so 4 and 8 are refused for different
 * reasons.
 */
const sixes = ruled({ level: 3, num: 6, type: 2, limit: 20 })
const team = { state: 1 as const, spec: [{ spec_id: 11, group_price: 1999, profit: 100 }] }
/**
 * 3 allowed minus 1 bought leaves 2, well below the stock of 9, so the limit decides and not the
 * stock.
 */
const seckill: Given = {
  seckill: {
    state: 1,
    is_limited: 1,
    n_limit: 3,
    n_purchased: 1,
    spec: [{ spec_id: 11, price: 8000, n_available: 9 }],
  },
}
/**
 * The flag tells whether the user is new; `allow_all` tells whether others may buy at the normal
 * price.
 */
const newUser = (new_user_flag: 0 | 1, allow_all: 0 | 1 = 1): Given => ({
  new_user_flag,
  new_user_act: { state: 1, allow_all, spec_list: [{ spec_id: 11, price: 100 }] },
})
/**
 * The window ends 2 ** 33 seconds after 1970, in the 23rd century, so the discount counts as
 * running whenever the tests run. Its 8500 fen are 85 percent of the base price.
 */
const discount = (more: Given['common_market'] = {}): Given => ({
  common_market: {
    market_id: 5,
    market_type: 'period_discount',
    market_state: 1,
    market_config: { trepeat_begin: 1, trepeat_end: 2 ** 33 },
    threshold: { discount: 85 },
    spec: [{ spec_id: 11, price: 8500 }],
    ...more,
  },
})
const preSale: Given = { common_market: { market_id: 6, market_type: 'pre_sell', market_state: 1 } }
/**
 * The crowd price of 7000 differs from both the support of 100 and the base price, so a mix-up of
 * the three would show.
 */
const crowd = (state: -1 | 1, support_type: number): Given => ({
  crowd: {
    state,
    support_type,
    part_support_amount: 100,
    spec: [{ spec_id: 11, crowd_price: 7000, is_support: 1 }],
  },
})
/**
 * A box costs 110000 fen, less than the 120000 of twelve single bottles, so a price taken from the
 * wrong source cannot pass by chance.
 */
const boxed: Given = {
  unit_list: [
    { unit_id: 1, unit_name: '瓶', spec_list: [{ spec_id: 11, price: 10000, n_available: 50 }] },
    { unit_id: 2, unit_name: '箱', spec_list: [{ spec_id: 11, price: 110000, n_available: 4 }] },
  ],
  goods_packages: [{ unit_id: 2, unit_count: 1, unit: '箱', convert_unit_count: 12, convert_unit: '瓶' }],
}
/**
 * 950 fen is shown as '9.5', which sorts after '100' as a text; the range test relies on that.
 */
const twoSpecs: Given = { spec: [spec, { ...spec, spec_id: 12, price: 950 }] }

// Each row gives the goods, the quantity and the expected refusal, undefined where the purchase
// may go on. Where a limit was lowered after purchases, 1 minus 4 would be -3, but the text has to
// say 0. An over-group without a limit lifts that of the flash sale, so 3 pass there.
it.each<[string, Given, number, string | undefined]>([
  ['a plain goods', {}, 50, undefined],
  ['more than the stock', {}, 51, '库存不足'],
  ['no spec', twoSpecs, 1, '还未选择规格'],
  ['a flash sale', seckill, 3, '剩余可购2件'],
  [
    'an over-group without a limit decides first',
    { ...seckill, over_group: { ...team, n_limited: -1 } },
    3,
    undefined,
  ],
  ['an over-group order', { over_group: { ...team, n_single_limited: 2 } }, 3, '拼团单次限购2件'],
  ['a used-up week', { limited_type: 'weekily', n_limited: 2, can_buy_num: 0 }, 1, '本周剩余可购0件'],
  [
    'a limit that was lowered since',
    { limited_type: 'daily', n_limited: 1, n_purchased: 4 },
    1,
    '当天剩余可购0件',
  ],
  ['a crowd funding lifts the limit', { limited_type: 'daily', n_limited: 1, ...crowd(1, 0) }, 2, undefined],
  ['a shared limit', { mutex_goods_act: { limited_type: 'monthly', n_limited: 4 } }, 5, '本月剩余可购4件'],
  ['off the step', sixes, 8, '购买数量倍数为6'],
  ['below the least', sixes, 4, '购买数量至少为6'],
  ['above the most', sixes, 24, '单次最多可购买20件'],
  ['another level', ruled(1, 2), 1, '该商品不可购买'],
  ['a new user', newUser(1), 2, '新人活动商品限购1件'],
  ['an old user', newUser(0), 2, undefined],
  ['an old user, shut out', newUser(0, 0), 1, '该商品不可购买'],
])('checks %s', (_, given, num, error) => {
  // `error && { error }` leaves undefined for rows without a refusal, which is what objectionTo
  // returns then.
  expect(objectionTo(termsFor(given, { num }), company)).toEqual(error && { error })
})

it('lets an exchange past the rules that each kind is free of', () => {
  // Asks for 8, which breaks the step of 6, from pool 1, while the goods below lie in pool 2.
  const objection = (given: Given, action?: string) =>
    objectionTo(termsFor(given, { num: 8 }, { action, policyId: 1 }), company)
  // 'exchange' is free of the level rule altogether, while 'exchange2' still has to keep the step.
  // The latter does get past a foreign pool and a goods that is not for sale.
  expect(objection(sixes, 'exchange')).toBeUndefined()
  expect(objection(sixes, 'exchange2')).toEqual({ error: '购买数量倍数为6' })
  expect(objection({ allow_buy: 0, policy_id: 2 }, 'exchange2')).toBeUndefined()
  expect(objection({ policy_id: 2 })).toEqual({ error: '该商品不可购买' })
  expect(objection({ allow_buy: 0 })).toEqual({ notice: '该商品不可购买' })
})

it('tells a new user of a spec that has gone', () => {
  // A new user's most is fixed at 1 whatever the stock, so the quantity check lets this pass and
  // the last check, on the stock, has to answer.
  const terms = termsFor({ ...newUser(1), spec: [{ ...spec, n_available: 0 }] }, { spec_id: 11 })
  expect(objectionTo(terms, company)).toEqual({ error: '该规格已售罄' })
})

// The note joins rule and limit with '|' when both apply. A rule that restricts nothing gives an
// empty text, and the message of a goods that is only on display goes before its rule.
it.each<[Given, string]>([
  [sixes, '起购倍数:6 上限:20'],
  [{ ...ruled({ level: 3, num: 5 }), ...seckill }, '最低起购量:5|还可购2件'],
  [ruled({ level: 3, num: 1, limit: 10 }), '单次限购10件'],
  [ruled(3), ''],
  [{ spec: [{ ...spec, spec_config: {} }] }, '当前等级限制购买'],
  [{ allow_buy: 0, allow_cart: 0, buy_limit_msg: '仅供展示', ...sixes }, '仅供展示'],
])('notes the rule beside the quantity %#', (given, note) => {
  const { goods, rule, limit } = termsFor(given)
  expect(quantityNote(goods, rule, limit)).toBe(note)
})

// The shown price is in yuan, that of the line in fen. For a period discount they differ on
// purpose: the head says 85 while the line keeps 10000 and carries the promotion beside it.
it.each<[string, Given, shown: string, linePrice: number, tag: string]>([
  ['plain', {}, '100', 10000, ''],
  ['flash sale', seckill, '80', 8000, ''],
  ['team', { group: team }, '19.99', 1999, ''],
  ['alone', { group: { ...team, group_type: 'single' } }, '100', 10000, ''],
  ['new user', newUser(1), '1', 100, '新人专享价'],
  ['old user', newUser(0), '100', 10000, ''],
  ['discount', discount(), '85', 10000, '限时折扣'],
  ['discount for others', discount({ level_limit: 1 }), '100', 10000, ''],
  ['partial support', crowd(1, 1), '1', 100, ''],
  ['ended crowd funding', crowd(-1, 1), '100', 10000, ''],
])('prices: %s', (_, given, shown, linePrice, tag) => {
  const terms = termsFor(given)
  expect(terms.headline._price).toBe(shown)
  expect(lineOf(terms)?.spec.price).toBe(linePrice)
  expect(marketTypeTag(terms.goods, terms.activities)).toBe(tag)
})

it('shows a range until spec and unit are chosen, then the unit', () => {
  // The ends are sorted as numbers, from 950 and 10000 fen.
  expect(termsFor(twoSpecs).headline._price).toBe('9.5-100')
  // Opening picks the first unit by itself, as the next assertion shows, so the unit is taken away
  // again to get the undecided state.
  expect(termsOf({ ...open(boxed), unitIndex: undefined }, member).headline._price).toBe('100-1100')
  expect(termsFor(boxed).currentSpec?.buy_unit?.unit_id).toBe(1)
  const undecided = { ...open({ ...boxed, ...discount() }), unitIndex: undefined }
  // The discount counts per bottle: 8500 for one and 12 × 8500 = 102000 for the box.
  expect(termsOf(undecided, member).headline._price).toBe('85-1020')
  const terms = termsFor({ ...boxed, ...discount() }, { unit_id: '2' })
  // The box shows 1020 against its own 1100, and the bottle's earning of 5 times 12.
  expect(terms.headline).toMatchObject({ _price: '1020', _origin: '1100', _earn: '60' })
  expect(lineOf(terms)).toMatchObject({
    buy_unit: { unit_id: 2, unit_num: 12 },
    spec: { price: 110000, _changeNumName: '1箱=12瓶' },
  })
  // The stock of the box, not the 50 of the bottle, bounds the quantity.
  expect(terms.inputMax).toBe(4)
  expect(filterSpecName(terms.headline.spec_name)).toBe('已选: "小瓶" "箱" ')
})

it('finds the packing and the promotion of a spec also by ids that are texts', () => {
  // `as never` gets a text id past the types, as a server may send it. If ids were compared
  // strictly, the packing would be missed and the box would count as a single bottle.
  const goods_packages = boxed.goods_packages?.map((one) => ({ ...one, unit_id: '2' as never }))
  const promoted = discount({ spec: [{ spec_id: '11' as never, price: 8500 }] })
  const box = termsFor({ ...boxed, goods_packages, ...promoted }, { unit_id: 2 })
  expect(box.currentSpec).toMatchObject({ price: 102000, buy_unit: { unit_num: 12 } })
  expect(termsFor(promoted).headline._price).toBe('85')
})

it('starts at the least of the level, and later at the quantity before', () => {
  const first = open(sixes)
  expect(first.num).toBe(6)
  // The second goods has no rule, so its 6 can only come from the choice before.
  expect(open({}, {}, first).num).toBe(6)
})

// Labels are joined in the order of the buttons, so a swapped pair fails too, and an empty text
// means no button at all. The setting for the cart alone gives way where the goods cannot go into
// the cart, as with a pre-sale or `allow_cart: 0`.
it.each<[Given, ButtonSettings, string]>([
  [{}, {}, '加入购物车 立即下单'],
  [{}, { onlyAddCart: true }, '加入购物车'],
  [newUser(1), { onlyAddCart: true }, '加入购物车'],
  [preSale, { onlyAddCart: true }, '立即下单'],
  [{}, { onlyAddCart: true, hasPolicy: true, isForOther: true }, '立即下单'],
  [{ allow_cart: 0 }, { onlyAddCart: true }, '立即下单'],
  [{}, { hasPolicy: true }, '加入购物车'],
  [preSale, { hasPolicy: true }, '立即下单'],
  [{ allow_cart: 0 }, { hasPolicy: true }, '立即下单'],
  [{ allow_cart: 0, allow_buy: 0 }, { hasPolicy: true }, ''],
  [{ regular_sale: { tips: { title: '明日开售' } }, group: team }, {}, '加入购物车'],
  [{ allow_cart: 0, allow_buy: 0 }, {}, '敬请期待'],
  [{ goods_type: 'free', ...newUser(1) }, {}, '立即领取'],
  [crowd(1, 2), { onlyAddCart: true }, '立即支持'],
  [crowd(-1, 2), {}, '原价购买'],
  [{ group: team }, {}, '拼团购买'],
  [{ over_group: team }, {}, '一键拼团'],
  [{ over_group: { ...team, state: 0 } }, {}, ''],
  [
    { over_group: { ...team, group_type: 'single', permit_purchased_separately: 1 } },
    {},
    '加入购物车 立即下单',
  ],
])('offers its buttons %#', (given, settings, labels) => {
  const buttons = chooserButtons(termsFor(given), settings)
  expect(buttons.map(({ label }) => label).join(' ')).toBe(labels)
})

/**
 * Used by tests further up as well. That works because their callbacks run only after the whole
 * module has been evaluated.
 */
const lineOf = (terms: ReturnType<typeof termsOf>) =>
  terms.currentSpec && toCheckoutLine(terms, terms.currentSpec, company)

describe('the checkout line', () => {
  // The given 7 counts for type 2 only; type 1 always joins once, and type 3 is sent as -1.
  it.each([
    [1, 1],
    [2, 7],
    [3, -1],
  ] as const)('tells how often to join: type %i', (type, join_num) => {
    const choice = { ...open({ over_group: { ...team, market_id: 9 } }), pinxuan: { type, num: 7 } }
    expect(lineOf(termsOf(choice, member))?._over_group).toEqual({ market_id: 9, og_id: '', join_num })
  })

  it('carries a promotion only for those who may take part', () => {
    expect(lineOf(termsFor(discount()))?._market).toMatchObject({ _id: 5, _type: 'period_discount' })
    // Same discount, but for new users only. The line must leave the promotion out, or the
    // checkout would be asked for a price the user cannot have.
    const shutOut = termsFor(discount({ role_limit: 1, role_type: 'new' }))
    expect(lineOf(shutOut)?._common_market).toBeUndefined()
    expect(marketWarningMsg(shutOut.goods, shutOut.activities)).toBe(
      '该活动仅限新用户才可参与，其余用户只可原价购买！',
    )
  })

  it('brings its gifts once, in however many specs it is settled', () => {
    const market_id = 8
    const present: Given = {
      common_market: {
        market_id,
        market_type: 'present',
        market_state: 1,
        reduction: { minus_type: 'NUM_DISCOUNT', present_map: { 1: [{ goods_id: 2, spec_id: 21, num: 1 }] } },
      },
    }
    const terms = termsFor({ ...twoSpecs, ...present }, { spec_id: 11 })
    // One line is settled in two specs. Both lines keep the promotion's id, but a second
    // `_present` would bring the gifts twice.
    const specListForSettle = [11, 12].map((specId) => ({ specId, num: 2 }))
    const lines = [lineOf(terms)].flatMap((line) =>
      line ? transformLine(line, terms.goods, { specListForSettle }) : [],
    )
    expect(lines.map(({ _common_market: market }) => [market?.market_id, !!market?._present])).toEqual([
      [market_id, true],
      [market_id, false],
    ])
  })

  it('names the support, the sharer and the resale listing', () => {
    // A partial support is made once, so the 4 asked for become 1.
    expect(lineOf(termsFor(crowd(1, 1), { num: 4 }))).toMatchObject({
      num: 1,
      _crowd: { support_type: 'part' },
    })
    const shared = termsFor({ share: { state: 1, gb_id: 3, group: { group_id: 4 } } })
    expect(lineOf(shared)?._shareObj).toEqual({ invite_code: 'A1', gb_id: 3, group_id: 4 })
    expect(lineOf(termsFor({ market_id: 8 }, {}, { action: 'resale' }))?._specilObj).toEqual({
      resale_market_id: 8,
    })
  })
})

it('chooses by options, and never another spec than they make', () => {
  const made = (spec_id: number, n_available: number, ...properties: string[]) => ({
    ...spec,
    spec_id,
    n_available,
    properties,
  })
  // Red in L is sold out, and no blue in S exists.
  const blank = open({
    spec_properties: [{ name: '颜色' }, { name: '尺码' }],
    spec: [made(1, 5, 'red', 'S'), made(2, 0, 'red', 'L'), made(3, 5, 'blue', 'L')],
  })
  const red = toggleOption(blank, 0, 'red')
  // L is still open while no colour is chosen, because blue has it. Once red is chosen, the only L
  // left is sold out.
  expect([isOptionGone(blank, 1, 'L'), isOptionGone(red, 1, 'L')]).toEqual([false, true])
  const small = toggleOption(red, 1, 'S')
  expect([red, small].map(({ goods }) => goods.activeIndex)).toEqual([null, 0])
  // Blue and S make no spec, so the choice becomes empty instead of keeping the red one.
  expect(toggleOption(small, 0, 'blue').goods.activeIndex).toBeNull()
  // Toggling an option that is already chosen takes it back, and the spec with it.
  expect(toggleOption(small, 1, 'S')).toMatchObject({
    muiltIndex: ['red', undefined],
    goods: { activeIndex: null },
  })
})
