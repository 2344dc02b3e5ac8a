import type { DetailSettings } from '@/common/api/goods'
import { banner } from '../media'

/** The goods page of most companies. */
export const usualGoodsPage: DetailSettings = {
  headFull: 1,
  showComment: 1,
  address: 1,
  ztip: [
    { title: '正品保证', desc: '品牌直供，假一赔十。' },
    { title: '七天无理由', desc: '签收七天内，商品完好即可申请退货；生鲜、定制与虚拟商品除外。' },
    { title: '48小时发货', desc: '付款后48小时内发出，预售商品以页面说明为准；虚拟商品付款后即可使用。' },
  ],
  preSellTip: ['定金支付后不予退还，请在约定时间内支付尾款。', '预售商品按付款顺序发货，不与现货合并寄出。'],
  overGroupZip: [
    { title: '人满开奖', desc: '成团后抽出拼中的团员，为其发货。' },
    { title: '未中全额退', desc: '未拼中或超时未成团，款项全额退回。' },
  ],
  vipimg: banner(['crown', 'wrapped-gift'], '开通会员', '自购省钱，分享赚钱', 3),
}
