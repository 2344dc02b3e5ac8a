/*
 * Answers the review list of a goods from a fixed set of voices, without storing anything. The id
 * of the goods decides how many voices it gets, so the same goods shows the same reviews on each
 * request.
 */
import type { Review } from '@/common/api/review'
import { type Area, endpoint, flag, id, optional, paged, paging } from '../endpoint'
import { avatar } from '../media'
import { findGoods, type Goods } from '../model/goods'

/**
 * The order matters, since slicing drops voices from the front: goods 5 keeps the last two, goods
 * 7 has none and goods 8 has all seven again. Review ids count from the goods' id times 100, so
 * goods 5 gets 500 and 501.
 */
const VOICES: [name: string, face: string, score: number, words: string][] = [
  [
    '小满',
    'girl',
    5,
    '第三次回购了，品质一直很稳定。包装很用心，送人也拿得出手，隔天就收到了，客服回复也快，下次还来。',
  ],
  ['老周', 'man', 4, '东西不错，和图片一样，就是快递稍微慢了一点。'],
  ['爱喝茶的猫咪今天也在等快递', 'cat-face', 5, '朋友推荐的，果然没让人失望！'],
  ['Momo妈妈', 'woman-teacher', 5, '家里老人小孩都喜欢，活动价很划算。'],
  ['南山南', 'man-technologist', 3, '中规中矩，对得起这个价格。'],
  ['阿May', 'woman-office-worker', 5, '分量足，日期新，已经推荐给同事了。'],
  ['大厨老李', 'man-cook', 4, '比超市的好，会再买。'],
]

/** Written before this world began: between none and all of the voices, by the goods' id. */
const earlierReviews = ({ id }: Goods): Review[] =>
  VOICES.slice(id % (VOICES.length + 1)).map(([username, face, score, desc], at) => ({
    ...{ id: id * 100 + at, username, score, desc },
    avatar: avatar(face),
  }))

export const endpoints: Area = {
  'GET /api/goods/remark/list': endpoint({
    login: 'optional',
    params: { ...paging, goodsId: id(), additional: optional(flag()) },
    answer: (call) => paged(earlierReviews(findGoods(call, call.params.goodsId)), call.params),
  }),
}
