/*
 * Makes up the reviews a goods had before the world opened, computed anew on each call and not
 * stored. The goods' id picks the voices, and the place's clock sets their dates. Goods without
 * earlier sales get none, and virtual goods get neither photos nor words about parcels.
 */
import type { GoodsReview } from '@/common/api/review'
import { avatar, photoOf } from '../../media'
import { DAY, now, timeText } from '../../model/clock'
import type { Goods } from '../../model/goods'
import type { Place } from '../../world'

const VOICES: [name: string, face: string, score: number, words: string][] = [
  [
    '小满',
    'girl',
    5,
    '第三次回购了，品质一直很稳定。包装很用心，送人也拿得出手，隔天就收到了，客服回复也快，下次还来。之前在别家也买过几次，对比下来还是这家的最合心意，细节处理得很到位，拆箱的时候一点磕碰都没有。家里人本来还嫌我乱花钱，试过之后都说好，现在反倒催着我再囤一些。赶上活动价格也很实在，还在犹豫的朋友可以放心入手。',
  ],
  ['老周', 'man', 4, '东西不错，和图片一样，就是快递稍微慢了一点。'],
  ['爱喝茶的猫咪今天也在晒太阳', 'cat-face', 5, '朋友推荐的，果然没让人失望！'],
  ['Momo妈妈', 'woman-teacher', 5, '家里老人小孩都喜欢，活动价很划算。'],
  ['南山南', 'man-technologist', 3, '中规中矩，对得起这个价格。'],
  ['阿May', 'woman-office-worker', 5, '和介绍的一样，已经推荐给同事了。'],
  ['大厨老李', 'man-cook', 4, '比超市的好，会再买。'],
]

/** What was never sent has neither a parcel to speak of nor a picture. */
const OF_PARCELS = /快递|拆箱/

const LATER_WORDS = ['过了一阵子再来说两句，确实不错，已经又下了一单。', '客服主动回访了，服务很周到。']

/** Written before this world began: between none and all of the voices, by the goods' id. */
export function earlierReviews(place: Place, goods: Goods): GoodsReview[] {
  const {
    id,
    specs,
    pictures: [cover = ''],
    soldBefore,
    isVirtual,
  } = goods
  if (!soldBefore) return []
  const views = isVirtual ? [] : [0, 1, 2, 3]
  const photos = views.map((view) => photoOf(cover, view % 2 ? 'tall' : 'square', id + view))
  // Two voices mention a parcel or its unpacking, so five are left for virtual goods. The slice
  // below counts with what is left: virtual goods 6 gets all five, other goods 6 only the last
  // one.
  const voices = isVirtual ? VOICES.filter(([, , , words]) => !OF_PARCELS.test(words)) : VOICES
  // Rounded down to a whole day, so the dates don't move with each request.
  const today = Math.floor(now(place) / DAY) * DAY
  // Dates reach further back with each review: 11.43 days, then 22.8, then 56.91, which keeps the
  // newest first. The first review shows four photos, the second none, the third two, the fourth
  // one. Reviews 0, 3 and 6 have a follow-up, after 7, 10 and 13 days, and only the first of these
  // carries a picture.
  return voices.slice(id % (voices.length + 1)).map(([username, face, score, desc], at) => ({
    id: id * 1000 + at,
    username,
    score,
    desc,
    avatar: avatar(face),
    specName: specs[at % specs.length]?.name,
    createdAt: timeText(today - (11.43 + at * at * 11.37) * DAY),
    pic: photos.slice(0, [4, 0, 2, 1][at] ?? 0),
    additional:
      at % 3 ? null : { addRemarkDays: 7 + at, desc: LATER_WORDS[at % 2], pic: at ? [] : photos.slice(-1) },
  }))
}
