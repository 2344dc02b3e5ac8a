/*
 * Stores the reviews buyers write on their orders and serves them, for a goods together with the
 * earlier ones and for an order to its buyer. A submission passes the order's rights check and
 * then write, which treats the whole list as first reviews or as follow-ups. A review is tied to
 * an order line, and order.notes.reviews tells how many rounds are done. Importing the order seeds
 * runs that module before the listener here is added, which gives words to orders already marked
 * as reviewed.
 */
import type { OrderReview, ReviewSubmission, ReviewWords } from '@/common/api/review'
import {
  type Area,
  endpoint,
  flag,
  id,
  json,
  listOf,
  optional,
  paged,
  paging,
  Refusal,
  text,
} from '../../endpoint'
import { operation } from '../../model/atomically'
import { DAY, now, timeText } from '../../model/clock'
import { findGoods } from '../../model/goods'
import { nextId } from '../../model/ids'
import { type Order, type OrderItem, orders } from '../../model/orders'
import { worldOpened } from '../../model/signal'
import { findPerson } from '../../people'
import { memory, type Place } from '../../world'
import { findOrderTo } from '../order/rights'
import { findOwnOrder, isBuyer } from '../order/roles'
import '../order/seeds'
import { earlierReviews } from './earlier'

interface Review extends ReviewWords {
  id: number
  orderId: number
  /**
   * Reviews hang on the line and not on the goods, as two lines of an order can hold the same
   * spec.
   */
  lineId: number
  score: number
  isAnonymous: boolean
  time: number
  followUp?: ReviewWords & { time: number }
}

const MOST_PICTURES = 9
const LONGEST_TEXT = 500

const reviews = memory((): Review[] => [])

function toRecord(place: Place, order: Order, line: OrderItem, review: Review): OrderReview {
  const { id, score, desc, pic, time, followUp } = review
  // Without a writer, the record falls back to the anonymous name and has no avatar. The same
  // happens when the buyer can't be found.
  const writer = review.isAnonymous ? undefined : findPerson(place, order.buyerId)?.info
  const { goodsId, specId, specName } = line
  return {
    id,
    score,
    desc,
    pic,
    orderId: order.id,
    createdAt: timeText(time),
    goodsId,
    specId,
    specName,
    username: writer?.nickname ?? '匿名用户',
    avatar: writer?.avatar,
    additional: followUp && {
      desc: followUp.desc,
      pic: followUp.pic,
      addRemarkDays: Math.floor((followUp.time - time) / DAY),
    },
  }
}

const reviewOf = (place: Place, line: OrderItem) => reviews(place).find(({ lineId }) => lineId === line.id)

/**
 * A line without a review adds an empty list, which flatMap drops, so the result can be shorter
 * than the order.
 */
const reviewsOf = (place: Place, order: Order) =>
  order.lines.flatMap((line) => {
    const review = reviewOf(place, line)
    return review ? toRecord(place, order, line, review) : []
  })

/**
 * The submission arrives as plain JSON, so the text is turned into a string and the pictures are
 * read as a list of texts. Exactly 500 characters and 9 pictures still pass. Length counts UTF-16
 * units, so many emoji count as two.
 */
function readWords({ desc = '', pic }: ReviewWords) {
  const words = { desc: String(desc), pic: optional(listOf(text())).read(pic) ?? [] }
  if (words.desc.length > LONGEST_TEXT) throw new Refusal(400, `评价内容不能超过${LONGEST_TEXT}字`)
  if (words.pic.length > MOST_PICTURES) throw new Refusal(400, `最多可上传${MOST_PICTURES}张图片`)
  return words
}

type Written = Partial<ReviewSubmission>

function addReview(place: Place, order: Order, given: Written) {
  // Takes the first line of this spec that has no review yet. If two lines share a spec, two
  // entries fill them one after the other, and a third is refused.
  const line = order.lines.find((one) => one.specId === given.specId && !reviewOf(place, one))
  // Only the whole numbers 0 to 5 match; 4.5 or the string "5" gives undefined. The check below
  // compares with undefined because 0 is a valid score.
  const score = [0, 1, 2, 3, 4, 5].find((one) => one === given.score)
  if (!line) throw new Refusal(400, '订单中没有该商品')
  if (score === undefined) throw new Refusal(400, '请为商品评分')
  const { desc, pic } = readWords(given)
  reviews(place).push({
    id: nextId(place),
    orderId: order.id,
    lineId: line.id,
    time: now(place),
    score,
    pic,
    desc: desc || '此用户没有填写评价',
    isAnonymous: !!given.anonymity,
  })
}

/** Gives whether anything was said. */
function addFollowUp(place: Place, order: Order, given: Written) {
  // The order must match as well, so a follow-up can't land on a review of another order.
  const review = reviews(place).find((one) => one.id === given.parentId && one.orderId === order.id)
  if (!review) throw new Refusal(404, '评价不存在')
  const words = readWords(given)
  // Empty words leave the review as it was.
  if (words.desc || words.pic.length) review.followUp = { ...words, time: now(place) }
  return !!review.followUp
}

/** An order is reviewed once, and followed up once. */
const write = operation((place, order: Order, list: Written[]) => {
  // A single entry with a parentId turns the whole list into follow-ups.
  const round = list.some(({ parentId }) => parentId) ? 2 : 1
  // After the first round the count is 1, which refuses another first review but lets a follow-up
  // through. At 2 both are refused. A follow-up sent before any review passes here and fails in
  // addFollowUp, which finds no review.
  if ((order.notes.reviews ?? 0) >= round) throw new Refusal(1, '该订单已评价，请勿重复提交')
  // The filter runs through the whole list, whereas some would stop at the first entry with words
  // and leave the rest unsaved. Entries without words are fine as long as one has some.
  if (round === 1) for (const given of list) addReview(place, order, given)
  else if (!list.filter((given) => addFollowUp(place, order, given)).length)
    throw new Refusal(400, '请填写追评内容')
  // Set last, so that an entry refused above keeps the round from being counted.
  order.notes.reviews = round
})

// Orders that are seeded as reviewed get their words.
worldOpened.listen((place) => {
  for (const order of orders(place).filter(({ notes }) => notes.reviews))
    for (const { id: lineId, picture } of order.lines)
      reviews(place).push({
        id: nextId(place),
        orderId: order.id,
        lineId,
        time: order.times.completed ?? now(place),
        score: 5,
        desc: '发货很快，包装完好，很满意。',
        pic: [picture],
        isAnonymous: false,
      })
})

export const endpoints: Area = {
  'GET /api/goods/remark/list': endpoint({
    login: 'optional',
    params: { ...paging, goodsId: id(), additional: optional(flag()) },
    answer(call) {
      const goods = findGoods(call, call.params.goodsId)
      // Goes through the orders because a record needs the order and the line besides the review.
      const written = orders(call)
        .flatMap((order) => reviewsOf(call, order))
        .filter(({ goodsId }) => goodsId === goods.id)
        .sort((a, b) => b.id - a.id)
        // Readers don't learn the order: it would tell who an anonymous writer is.
        .map(({ orderId, goodsId, specId, ...review }) => review)
      // Both kinds are joined before paging, so a page can begin with written reviews and end with
      // earlier ones.
      return paged([...written, ...earlierReviews(call, goods)], call.params)
    },
  }),
  'GET /api/goods/remark/list/by_order': endpoint({
    params: { orderId: id() },
    answer(call) {
      const order = findOwnOrder(call, call.params.orderId)
      // Someone who may see the order without being its buyer gets an empty list, not a refusal.
      return isBuyer(call, order) ? reviewsOf(call, order) : []
    },
  }),
  'POST /api/goods/remark/create': endpoint({
    params: { param: listOf(json<ReviewSubmission>()) },
    answer(call) {
      const { param } = call.params
      if (!param.length) throw new Refusal(400, '请选择要评价的商品')
      // The first entry names the order for the whole list, so the check above has to rule out an
      // empty one. The other entries are matched by spec or parentId within that order.
      write(call, findOrderTo(call, 'review', Number(param[0]?.orderId)), param)
    },
  }),
}
