/*
 * Answers questions about a scanned code: whether it belongs to a single piece, whether the digits
 * under its label match, and which way the goods travelled. Each handler first turns the scanned
 * value into a code with `findCode` and builds its answer from that. Successful checks of the
 * digits are counted per code in `queries`, while the travel record gets one `toCirculation` entry
 * for each hop of the code.
 */
import type { CirculationRecord } from '@/common/api/code/tracing'
import { type Area, type Call, endpoint, Refusal, text } from '../../endpoint'
import { timeText } from '../../model/clock'
import { type Code, findCode, type Hop, hopsOf, piecesIn } from '../../model/codes'
import { findOrder } from '../../model/orders'
import { findShop } from '../../model/shops'
import { findPerson, me } from '../../people'
import { qrCode } from '../../qrCode'
import { memory, type Place } from '../../world'
import { nameOf } from './checks'

/** Under the coating of every piece's label. A box has none. */
const SECRET = '6688'

/** By the code's id. */
const queries = memory(() => new Map<number, number>())

const brandOf = (place: Place) => findShop(place).company?.company_name
const pictureOf = (call: Pick<Call, 'headers' | 'tenant'>, { value }: Code) =>
  qrCode(call, `/pages_sub/fake/index?sn=${value}`)

/**
 * With `move` 'self' the sender is shown as the receiver too, and the hop's own `receiverId` is
 * not read. Where `nameOf` has no name for a person, the hop's `buyerName` stands in.
 */
function toCirculation(place: Place, hop: Hop): CirculationRecord {
  const order = hop.orderId ? findOrder(place, hop.orderId) : undefined
  const receiverId = hop.move === 'self' ? hop.senderId : hop.receiverId
  const [sender, receiver] = [hop.senderId, receiverId].map((userId) => findPerson(place, userId))
  // A hop with an order counts as received once the order has a completion time; until then
  // `receiverTime` is undefined and `orderState` is 3. A hop without an order is received the
  // moment it is made, so its state is 4.
  const received = order ? order.times.completed : hop.time
  return {
    orderNo: order?.no,
    logistics: hop.move,
    appPurpose: place.tenant.config.app?.purpose,
    delivery: nameOf(place, hop.senderId) ?? hop.buyerName,
    deliveryLevel: sender?.agent?.level_name,
    deliveryAvatar: sender?.info.avatar,
    deliverTime: timeText(hop.time),
    receiver: nameOf(place, receiverId) ?? hop.buyerName,
    receiverLevel: receiver?.agent?.level_name,
    receiverAvatar: receiver?.info.avatar,
    receiverTime: received ? timeText(received) : undefined,
    orderState: received ? 4 : 3,
  }
}

export const endpoints: Area = {
  'GET /api/securityCode/antiFake/goods/info': endpoint({
    login: 'optional',
    params: { codeValue: text() },
    answer(call) {
      const { isBox, goods, spec } = findCode(call, call.params.codeValue)
      return { result: !isBox, pic_origin: spec.picture, goods_name: goods.name, company_name: brandOf(call) }
    },
  }),
  'GET /api/securityCode/antiFake/bySecret': endpoint({
    login: 'optional',
    params: { codeValue: text(), secretCode: text() },
    answer(call) {
      const { id, sn, isBox, goods, spec } = findCode(call, call.params.codeValue)
      if (!/^\d{4}$/.test(call.params.secretCode)) throw new Refusal(400, '防伪密钥为4位数字')
      // A box is refused exactly like a piece with the wrong digits.
      if (isBox || call.params.secretCode !== SECRET) throw new Refusal(51706, '防伪码验证失败')
      // Raised only after the refusals above, so failed attempts do not count: the first match
      // answers 1, the second 2.
      const request_time = (queries(call).get(id) ?? 0) + 1
      queries(call).set(id, request_time)
      return {
        sn,
        request_time,
        company_name: brandOf(call),
        goods_name: goods.name,
        pic_middle: spec.picture,
      }
    },
  }),
  // Where goods went is told to the channel only; a consumer gets the public query.
  'GET /api/securityCode/delivery/record/detail': endpoint({
    params: { codeValue: text() },
    answer(call) {
      const code = findCode(call, call.params.codeValue)
      // A caller without an agent record gets null, not a refusal.
      if (!me(call).agent) return null
      const sn = piecesIn(code).map((piece) => ({
        sn: piece.sn,
        codeValue: piece.value,
        codeImg: pictureOf(call, piece),
      }))
      return {
        qrCode: pictureOf(call, code),
        codeType: code.isBox ? '箱码' : '单品码',
        snCode: code.sn,
        goods: { pic: code.spec.picture, goodsName: code.goods.name },
        companyName: brandOf(call),
        childCode: code.isBox ? [{ type: '单品码', sn }] : [],
        circulation: hopsOf(call, code).map((hop) => toCirculation(call, hop)),
      }
    },
  }),
}
