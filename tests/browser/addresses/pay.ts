/*
 * Lists the payment pages: results, the alipay page and the app payment.
 */
import type { Addresses } from '.'

/**
 * Encoding the whole record keeps an & inside a value, as in `1&order_type=x`, from starting a new
 * parameter.
 */
const obj = (record: object) => `/pages/cart/apppay?obj=${encodeURIComponent(JSON.stringify(record))}`

export const addresses: Addresses = [
  '/pages/cart/success?id=100101&pay_state=3',
  '/pages/cart/success?id=100100&pay_state=1&err=%E4%BD',
  '/pages/cart/success?id=null',
  `/pages_third/alipay?orderId=100100&url=${encodeURIComponent('https://pay.example.com/trade?no=1&sign=a')}`,
  '/pages_third/alipay?url=javascript%3Aalert(1)%',
  // Without a way it is refused, and so comes to rest.
  obj({ order_id: 100100, goods_name: '氨基酸洁面乳', num: 1, total: 89 }),
  obj({ order_no: '1&order_type=x' }),
  '/pages/cart/apppay?obj=%7B',
]
