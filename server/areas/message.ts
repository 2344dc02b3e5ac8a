/*
 * Stores the station messages of a place, writes the main user's first ones, and serves them as
 * groups, lists and unread counts. When a world opens, the listener joins news of the user's
 * orders with fixed texts, sorts them and pushes them into one shared list. Every endpoint reads
 * that list through messagesOf, which narrows it to the caller. Marking as read changes the stored
 * objects themselves, so later counts see it.
 */
import type { MessageGroup, StationMessage } from '@/common/api/message'
import { type Area, endpoint, id, oneOf, paged, paging, Refusal } from '../endpoint'
import { HOUR, now, timeText } from '../model/clock'
import { nextId } from '../model/ids'
import { type OrderState, orders } from '../model/orders'
import { worldOpened } from '../model/signal'
import { memory, type Place } from '../world'

const NAMES = { 1: '系统公告', 2: '交易物流', 3: '账户信息', 4: '团队信息', 5: '服务信息', 7: '互动信息' }
type TypeId = keyof typeof NAMES
type Reader = Place & { userId: number }

/** The newest first. */
const messages = memory((): { userId?: number; typeId: TypeId; message: StationMessage }[] => [])

/**
 * The array is new but the messages in it are the stored ones, which is what lets the clearing
 * endpoints write to them. Without a wanted type it gives the messages of all types, in stored
 * order.
 */
const messagesOf = (reader: Reader, wanted?: TypeId) =>
  messages(reader)
    .filter(({ userId, typeId }) => userId === reader.userId && (!wanted || typeId === wanted))
    .map(({ message }) => message)

export const countUnread = (reader: Reader, typeId?: TypeId) =>
  messagesOf(reader, typeId).filter(({ readState }) => !readState).length

const UNREAD_SEEDS = 6

type Text = [TypeId, title: string, content: string]

/**
 * The time stays a number until the news are sorted, and becomes text when the message is stored.
 */
interface News {
  text: Text
  toPage?: string
  time: number
}

/** Told when an order has come so far. */
const ORDER_NEWS: Partial<Record<OrderState, Text>> = {
  unpaid: [2, '订单待付款', '您有一笔订单尚未付款，超时将自动取消。'],
  shipped: [2, '订单已发货', '您的包裹已交给快递，正在向您飞奔而来。'],
  completed: [2, '订单已完成', '感谢您的惠顾，欢迎评价本次购物。'],
}

/** Each is some hours older than the one before. */
const OTHER_NEWS: [...Text, toPage?: string][] = [
  [3, '余额到账提醒', '一笔款项已存入您的余额账户，点击查看明细。', '/pages/member/balance'],
  [7, '周大伟评论了你的笔记', '<p>看着就很不错，<b>已经下单啦</b></p>'],
  [1, '春节期间发货安排', '除夕至初三快递停运，期间的订单将于初四起按付款顺序发出。\n祝您新春愉快！'],
  [4, '新成员加入', '周大伟通过您的邀请加入了团队。', '/pages/member/team'],
  [5, '请完善收货地址', '设置默认地址后，下单更快捷。', '/pages/me/address_list'],
  [1, '隐私政策更新', '我们更新了隐私政策，进一步说明了个人信息的使用方式。'],
]

// The main user's, of which the newest are unread.
worldOpened.listen((place) => {
  const userId = place.tenant.people[0]?.info.user_id
  const own = orders(place).filter(({ buyerId }) => buyerId === userId)
  // A state for which the user has no order gives an empty array, which flatMap drops, so a
  // company without such orders simply has fewer messages.
  const ofOrders = Object.entries(ORDER_NEWS).flatMap(([state, text]): News | [] => {
    // Takes the last such order in the store. Since the order is still in that state, the message
    // agrees with the page it leads to.
    const order = own.findLast((one) => one.state === state)
    // The moment at which the order came to its present state is used as the time of the message.
    const time = order?.times[order.state]
    return order && time ? { text, toPage: `/pages/me/order_detail?id=${order.id}`, time } : []
  })
  // The gaps widen with the square of the position: 0.4 * 2.3 = 0.92 hours ago for the first, 1.4
  // * 2.3 = 3.22 for the second, and 25.4 * 2.3 = 58.42 for the sixth.
  const others = OTHER_NEWS.map(
    ([typeId, title, content, toPage], at): News => ({
      text: [typeId, title, content],
      toPage,
      time: now(place) - (at * at + 0.4) * 2.3 * HOUR,
    }),
  )
  // The store must be filled in this order, because paging and the group headings take its first
  // entries as the newest.
  const newestFirst = [...ofOrders, ...others].sort((one, other) => other.time - one.time)
  for (const [at, { text, toPage, time }] of newestFirst.entries()) {
    const [typeId, title, content] = text
    // With news of three orders and the six fixed texts there are nine messages: positions 0 to 5
    // are unread and 6 to 8 read.
    const readState = at < UNREAD_SEEDS ? 0 : 1
    const createTime = timeText(time)
    messages(place).push({
      userId,
      typeId,
      message: { id: nextId(place), title, content, toPage, createTime, readState },
    })
  }
})

function toGroup(reader: Reader, msgTypeId: TypeId): MessageGroup {
  // The first message is the newest of its type. A group without messages falls back to an empty
  // object, so its title and time are undefined and its count is 0.
  const { title, createTime } = messagesOf(reader, msgTypeId)[0] ?? {}
  return { msgTypeId, name: NAMES[msgTypeId], unReadNum: countUnread(reader, msgTypeId), title, createTime }
}

/**
 * Must list the same numbers as NAMES, in which there is no 6.
 */
const msgTypeId = oneOf(1, 2, 3, 4, 5, 7)

export const endpoints: Area = {
  'GET /api/notice/station/home/list': endpoint({
    answer(call) {
      const groups = (...typeIds: TypeId[]) => typeIds.map((typeId) => toGroup(call, typeId))
      return { horizontals: groups(2, 3, 7), verticals: groups(1, 4, 5) }
    },
  }),
  'GET /api/notice/station/clearUnRead': endpoint({
    answer(call) {
      // Covers every type at once, but just the caller's own messages.
      for (const message of messagesOf(call)) message.readState = 1
      return null
    },
  }),
  'GET /api/notice/station/listByMsgTypeId': endpoint({
    params: { ...paging, msgTypeId },
    answer: (call) => paged(messagesOf(call, call.params.msgTypeId), call.params),
  }),
  'GET /api/notice/station/clearById': endpoint({
    params: { id: id(), msgTypeId },
    answer(call) {
      // The type has to fit as well as the id. A message of another user or of another type is
      // answered like one that does not exist.
      const message = messagesOf(call, call.params.msgTypeId).find(({ id }) => id === call.params.id)
      if (!message) throw new Refusal(404, '消息不存在')
      message.readState = 1
    },
  }),
}
