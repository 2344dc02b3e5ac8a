import { version } from '../../package.json'
import { type Area, type Call, endpoint, flag, id, oneOf, optional, Refusal, text } from '../endpoint'

function findShop({ tenant }: Pick<Call, 'tenant'>, { shop_id }: { shop_id?: number }) {
  const shop = shop_id ? tenant.shops.find((known) => known.shop_id === shop_id) : tenant.shops[0]
  if (!shop) throw new Refusal(404, '店铺不存在')
  return shop
}

/** The shop of a user, as agents have one. */
export const findOwnShop = ({ tenant, userId }: Pick<Call, 'tenant' | 'userId'>) =>
  userId ? tenant.shops.find(({ user_id }) => user_id === userId) : undefined

/** What a printed or shared code leads to: "s" and a shop, or "g" and a goods. */
function pageOfCode({ tenant }: Pick<Call, 'tenant'>, code: string) {
  const number = Number(code.slice(1))
  if (code[0] === 's' && tenant.shops.some(({ shop_id }) => shop_id === number))
    return `/pages/index?shop_id=${number}`
  const goods = tenant.goods.find(({ goods_id }) => goods_id === number)
  if (code[0] === 'g' && goods) return `/pages/goods/detail?goods_id=${number}&shop_id=${goods.shop_id}`
  throw new Refusal(404, '二维码已失效')
}

export const home: Area = {
  'GET /api/app/config/template': endpoint({
    login: 'optional',
    params: { templateId: optional(id()) },
    answer: ({ tenant }) => tenant.config,
  }),
  'GET /api/home/conf': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()), company_id: optional(id()), onlyshop: optional(flag()) },
    answer: (call) => ({ shop: findShop(call, call.params) }),
  }),
  'GET /api/shop/info': endpoint({
    login: 'optional',
    params: { shop_id: optional(id()), company_id: optional(id()) },
    answer(call) {
      const own = findOwnShop(call)
      const isOpen = own && !own.is_delete && own.user_state !== 2
      // Owners begin in their own shop.
      return {
        shop: !call.params.shop_id && isOpen ? own : findShop(call, call.params),
        my_shop: own ?? null,
      }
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
  /** The newest app package. */
  'GET /api/app/version': endpoint({
    login: 'optional',
    params: { platform: oneOf('android', 'ios'), version: text(/^\d+(\.\d+)*$/) },
    answer: () => ({ latest: { version, url: '', note: '' } }),
  }),
}
