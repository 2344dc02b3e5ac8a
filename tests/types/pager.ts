// Checked by `npm run types`, never run.
import type { Coupon } from '@/common/api/coupon'
import type { createPager } from '@/components/list/pager'

declare const { init }: ReturnType<typeof createPager<Coupon>>
const url = '/api/user/coupon/list'

init({ url, parm: { state: 0 }, fn: ({ list }) => list })
init({ url, parm: { state: 0 }, transfer: 'camel', fn: (data) => (data.nUsed ? [] : undefined) })
init({ url: '/api/coupon/goods/list', parm: { goodsId: 1 } })
// @ts-expect-error: its data isn't the rows
init({ url, parm: { state: 0 } })
// @ts-expect-error: rows of another kind
init({ url: '/api/goods/list' })
// @ts-expect-error: `fn` makes rows of another kind
init({ url, parm: { state: 0 }, fn: () => [{ goods_id: 1 }] })
// @ts-expect-error: a parameter is missing
init({ url, fn: ({ list }) => list })
// @ts-expect-error: no such parameter
init({ url, parm: { state: 0, shop_id: 1 }, fn: ({ list }) => list })
// @ts-expect-error: it isn't posted
init({ url, type: 'post', parm: { state: 0 }, fn: () => [] })
// @ts-expect-error: no such option
init({ url, pageNum: 5, parm: { state: 0 }, fn: ({ list }) => list })
