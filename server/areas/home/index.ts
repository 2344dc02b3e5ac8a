import { type Area, endpoint, id, optional, Refusal, text } from '../../endpoint'
import { allGoods } from '../../model/goods'
import { shops } from '../../model/shops'
import type { Place } from '../../world'
import { isApplicant } from '../member/audit'

/** What a printed or shared code leads to: "s" and a shop, or "g" and a goods. */
function pageOfCode(place: Place, code: string) {
  const number = Number(code.slice(1))
  if (code[0] === 's' && shops(place).some(({ shop_id }) => shop_id === number))
    return `/pages/index?shop_id=${number}`
  const goods = allGoods(place).find(({ id }) => id === number)
  if (code[0] === 'g' && goods) return `/pages/goods/detail?goods_id=${number}&shop_id=${goods.shopId}`
  throw new Refusal(404, '二维码已失效')
}

export const endpoints: Area = {
  'GET /api/app/config/template': endpoint({
    login: 'optional',
    params: { templateId: optional(id()) },
    answer(call) {
      const { config } = call.tenant
      // The audit is on for applicants alone, so that everybody else can try the mall.
      const vipAudit = { enable: isApplicant(call), allowPreview: true }
      return { ...config, config: { ...config.config, vipAudit } }
    },
  }),
  'GET /api/company/business/config': endpoint({
    login: 'optional',
    answer: ({ tenant }) => tenant.companyConfig,
  }),
  'GET /api/qrcode/info': endpoint({
    login: 'optional',
    params: { code: text() },
    answer: (call) => ({ page: pageOfCode(call, call.params.code) }),
  }),
}
