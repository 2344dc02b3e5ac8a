/*
 * Serves what the app needs on starting: the tenant's configuration, its company's configuration,
 * and the page behind a scanned code. All of it comes from the tenant of the call, and login is
 * optional throughout.
 */
import { type Area, type Call, endpoint, id, optional, Refusal, text } from '../endpoint'

/** What a printed or shared code leads to: "s" and a shop, or "g" and a goods. */
function pageOfCode({ tenant }: Pick<Call, 'tenant'>, code: string) {
  // "s12" gives 12. A code whose rest is not a number gives NaN, which equals no id, so it ends in
  // the refusal below.
  const number = Number(code.slice(1))
  if (code[0] === 's' && tenant.shops.some(({ shop_id }) => shop_id === number))
    return `/pages/index?shop_id=${number}`
  const goods = tenant.goods.find(({ goods_id }) => goods_id === number)
  if (code[0] === 'g' && goods) return `/pages/goods/detail?goods_id=${number}&shop_id=${goods.shop_id}`
  throw new Refusal(404, '二维码已失效')
}

export const endpoints: Area = {
  'GET /api/app/config/template': endpoint({
    login: 'optional',
    params: { templateId: optional(id()) },
    answer: ({ tenant }) => tenant.config,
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
