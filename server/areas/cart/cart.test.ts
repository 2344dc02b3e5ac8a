/*
 * Runs the cart requests against a freshly opened place and checks both the refusals and what the
 * cart holds afterwards. A helper gives a user together with shortcuts that add to the plain cart
 * and read it back as pairs of spec id and count. Refusals are matched by a part of their message,
 * so the wording around it may change.
 */
import { expect, it } from 'vitest'
import { allGoods } from '../../model/goods'
import { openPlace } from '../../model/testing'
import { SAMPLES, type Sample } from '../../tenants/catalogue/samples'
import { callAs } from '../../testing'

const plain = { shop_id: 1001, cart_type: 'default' } as const
/**
 * Ids are built by position: a sample numbered 160 gives goods 10160, and its specs are 101600,
 * 101601 and so on. The dealer's goods start from 20000 instead.
 */
const choiceOf = (sample: Sample, spec = 0, first = 10000) => {
  const goods_id = first + SAMPLES[sample]
  return { goods_id, spec_id: goods_id * 10 + spec }
}

/** A user of the mall whose cart is empty. */
function shopper() {
  const user = { ...openPlace(), userId: 1002 }
  return {
    user,
    add: (choice: { goods_id: number; spec_id: number; unit_id?: number }, num: number) =>
      callAs(user, 'POST /api/cart/goods/add', { ...plain, ...choice, num }),
    lines: () => callAs(user, 'GET /api/cart/goods/list', plain).map(({ spec_id, num }) => [spec_id, num]),
  }
}
const refusal = (msg: string) => expect.objectContaining({ msg: expect.stringContaining(msg) })

// The columns are the sample, the index of its spec, the count asked for, and a part of the
// expected message.
it.each<[Sample, number, number, string]>([
  ['soldOut', 0, 1, '库存不足'],
  ['offSale', 0, 1, '已下架'],
  ['virtual', 0, 1, '不能加入购物车'],
  ['limited', 0, 3, '最多还可购2件'],
  ['levelRules', 0, 8, '倍数为6'],
  ['levelRules', 2, 1, '当前等级限制购买'],
  ['properties', 0, 1.5, '数量不正确'],
])('refuses %s, spec %i, %d pieces, and keeps nothing of it', (sample, spec, num, msg) => {
  const { add, lines } = shopper()
  expect(() => add(choiceOf(sample, spec), num)).toThrow(refusal(msg))
  expect(lines()).toEqual([])
})

it('counts what the cart holds already, and updates by differences', () => {
  const { user, add, lines } = shopper()
  const limited = choiceOf('limited')
  const { id } = add(limited, 2)
  // The num sent here is a difference, not the new count.
  const update = (num: number, userId = user.userId) =>
    callAs({ ...user, userId }, 'POST /api/cart/goods/update', { id, num, cart_type: 'default' })
  // The cart holds 2 already, so a single piece more makes 3 and breaks the limit.
  expect(() => add(limited, 1)).toThrow(refusal('限购'))
  expect(() => update(1)).toThrow(refusal('限购'))
  // 2 - 2 leaves 0, which is below the least count of 1.
  expect(() => update(-2)).toThrow(refusal('不能少于1'))
  expect(() => update(-1, 1001)).toThrow(refusal('没有该商品'))
  // Another user names the line's id. The removal passes without an error but must not touch this
  // line, which the update below still finds.
  callAs({ ...user, userId: 1001 }, 'POST /api/cart/goods/remove', { ids: String(id) })
  update(-1)
  expect(lines()).toEqual([[limited.spec_id, 1]])
})

it('joins two lines when one takes the spec of the other', () => {
  const { user, add, lines } = shopper()
  const { id } = add(choiceOf('properties', 0), 1)
  add(choiceOf('properties', 1), 2)
  // The 3 pieces move onto the spec that already holds 2, so one line of 5 remains.
  callAs(user, 'POST /api/cart/goods/change', { ...plain, ...choiceOf('properties', 1), cart_id: id, num: 3 })
  expect(lines()).toEqual([[choiceOf('properties', 1).spec_id, 5]])
})

it("keeps a dealer's goods to its pool and stock", () => {
  const dealer = { ...openPlace('dealer'), userId: 2001 }
  const { goods_id: goodsId, spec_id: specId } = choiceOf('otherPool', 0, 20000)
  const add = (policyId: number, cartType: 'purchase' | 'reserve') =>
    callAs(dealer, 'POST /api/policy/cart/add', { goodsId, specId, num: 1, cartType, policyId })
  // The same goods meet three obstacles in turn: a pool they don't belong to, a cart type that
  // doesn't fit their stock, and a disabled pool.
  expect(() => add(501, 'reserve')).toThrow(refusal('不属于当前销售政策'))
  expect(() => add(502, 'purchase')).toThrow(refusal('云仓'))
  expect(() => add(504, 'reserve')).toThrow(refusal('已停用'))
  expect(add(502, 'reserve')).toMatchObject({ specId, num: 1 })
})

it('settles loose pieces by the pack, in the cart too', () => {
  const { user, add, lines } = shopper()
  const goodsId = allGoods(user).find(({ name }) => name.startsWith('黑巧克力'))?.id ?? 0
  const [loose, pack] = [goodsId * 10, goodsId * 10 + 1]
  add({ goods_id: goodsId, spec_id: loose }, 7)
  const { specListForSettle } = callAs(user, 'POST /api/goods/spec/transform', {
    cartType: 'default',
    goodsSpecList: [{ goodsId, specId: loose, num: 7 }],
  })
  // The pack holds 3 pieces, so 7 loose ones become 2 packs with 1 left over.
  const settled = [
    [loose, 1],
    [pack, 2],
  ]
  expect(specListForSettle?.map(({ specId, num }) => [specId, num])).toEqual(settled)
  expect(lines()).toEqual(settled)
})
