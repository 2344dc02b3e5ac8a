/*
 * Checks how the goods draft is filled: setGoods starts it over, setCombinedGoods adds to it, and
 * both drop members outside the known list, such as goodsName.
 */
import { expect, it } from 'vitest'
import { freshServices } from '../../../tests/support/services'
import type { GoodsDraft } from '../api/shelf/own'

it('shares the lists of the form that a draft comes from, but not its records', () => {
  const { goods } = freshServices().services
  const form = { goodsName: '苹果', specList: [{ price: 1 }], expressTpl: { name: '包邮' } }
  goods.setGoods(form as object)
  // The array is shared, so the draft gains this spec. The template is a copy and keeps its name.
  form.specList.push({ price: 2 })
  form.expressTpl.name = '到付'
  expect(goods.createGoods).toEqual({ specList: [{ price: 1 }, { price: 2 }], expressTpl: { name: '包邮' } })

  goods.setCombinedGoods({ catId: 5, goodsName: '梨' } as GoodsDraft)
  expect(goods.createGoods).toMatchObject({ catId: 5, expressTpl: { name: '包邮' } })
  expect(goods.createGoods).not.toHaveProperty('goodsName')

  goods.setGoods()
  expect(goods.createGoods).toMatchObject({ catId: '', detailImage: [], logisticsExpress: 0 })
  expect(goods.createGoods).not.toHaveProperty('specList')
})
