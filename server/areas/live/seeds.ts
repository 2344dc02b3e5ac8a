/*
 * Fills a newly opened place with anchors and fans, past lives with playbacks, previews and two
 * running lives. Goods, audience sizes and times all come from positions and ids, not from chance.
 * The order in the listener counts: the ticket must be on sale before the previews refer to it,
 * and live 1 starts from the last preview. Work wrapped in ago is done as if at that earlier time.
 */
import { square } from '../../media'
import { ago, DAY, HOUR, MINUTE, now, onTheHour } from '../../model/clock'
import { allGoods } from '../../model/goods'
import {
  type Audience,
  anchors,
  endLive,
  fansOf,
  type Live,
  type Plan,
  previews,
  startLive,
} from '../../model/lives'
import { worldOpened } from '../../model/signal'
import { postStock, shopStock } from '../../model/stock'
import { SAMPLES } from '../../tenants/catalogue/samples'
import type { Place } from '../../world'
import { toFace } from './records'

/** People by their last digit: the company, the main user and the owner of a shop go live. */
const [COMPANY, MAIN, OWNER] = [0, 1, 4]
/**
 * None of these digits is an anchor's, so no anchor is in the audience of their own live.
 */
const WATCHERS = [2, 3, 5, 6, 7, 8]

/**
 * Numbered from 1. The main user's order of a ticket is for the first; the second's ticket is on sale, the sixth
 * is overdue, and the last has become the owner's running live.
 */
const PREVIEWS: [anchor: number, title: string, hours: number][] = [
  [COMPANY, '会员专场：创始人面对面', 50],
  [OWNER, '掌柜私享课：一小时学会挑好货', 26],
  [OWNER, '上新专场，整点抽免单', 3],
  [MAIN, '晓晴的年终爱用好物分享', 28],
  [COMPANY, '工厂溯源之旅：带你走进生产线，看一件好物是怎样做出来的', 75],
  [COMPANY, '午间快闪一小时', -2],
  [OWNER, '掌柜宠粉日，全场直播价', -1],
]

/** Their lives are numbered from 11, their playbacks from 101. */
const PAST: [anchor: number, title: string, isShelved: boolean][] = [
  [MAIN, '换季好物清单，照着买就对了', true],
  [MAIN, '新手第一次开播，来聊聊天', false],
  [OWNER, '老顾客回购榜前十名', true],
  [COMPANY, '品牌周年庆典全程回顾', true],
  [MAIN, '返场专场：错过的都在这里，最后一天库存不多先到先得', true],
  [OWNER, '仓库直击，现场打包发货', true],
  [COMPANY, '新品发布会', true],
  [OWNER, '送礼怎么选？掌柜帮你配', true],
  [COMPANY, '答疑专场：你问我答', true],
  [MAIN, '周末闲聊，顺便开个箱', false],
  [OWNER, '清仓捡漏专场', true],
]

const CHAT = [
  '主播好',
  '这个还有货吗？',
  '已下单，坐等收货',
  '能再讲讲 2 号吗',
  '上次买的很好用',
  '今天有券吗',
]
const TICKET = 190

const userOf = ({ tenant }: Place, digit: number) => tenant.companyId + digit

function planOf(place: Place, anchor: number, title: string, number: number): Plan {
  const all = allGoods(place)
  // Six goods, starting two further on for each number: number 3 takes positions 6 to 11.
  const goods = all.slice(number * 2, number * 2 + 6)
  // Every coupon is for one of the first goods.
  const fitting = all[number % 8]
  // For number 3 the good at position 3 isn't in that slice, so it replaces the third one. Number
  // 0 has it already and stays as it is.
  if (fitting && !goods.includes(fitting)) goods.splice(2, 1, fitting)
  const cover = goods[0]?.pictures[0] ?? square('video-camera')
  const goodsIds = goods.map(({ id }) => id)
  return { anchorId: userOf(place, anchor), title, cover, goodsIds, couponIds: [601, 602, 604, 606] }
}

/**
 * Everything scales with size: 3 gives 411 views, 2736 likes and 30 viewers brought by the first
 * sharer. The first watcher's sale is left unpaid, so that paid and total amounts differ.
 */
function draw(place: Place, audience: Audience, size: number) {
  const users = WATCHERS.map((digit) => userOf(place, digit))
  audience.views = size * 137
  audience.likes = size * 912
  audience.brought = new Map([10, 8, 8, 5, 1].map((count, at) => [users[at] ?? 0, count * size]))
  audience.sales = users.map((_, at) => ({ amount: (at + size) * 12_990, isPaid: at > 0 }))
}

function run(place: Place, id: number, plan: Plan): Live {
  const live = startLive(place, { ...plan, id })
  // splice cuts the shelf after its first four goods and returns the rest, which wait to be
  // pushed.
  live.preShelf = live.shelf.splice(4)
  // Sizes run from 3 to 13: live 1 gets 10, live 2 gets 6.
  draw(place, live, 3 + ((id * 7) % 11))
  live.watchers = new Set(WATCHERS.map((digit) => userOf(place, digit)))
  // One line for each watcher; the six watchers match the six lines of CHAT by position.
  live.chat = [...live.watchers].map((fromId, at) => ({
    fromId,
    fromName: toFace(place, fromId).nickname,
    content: CHAT[at],
  }))
  return live
}

function sellTicket(place: Place): number | undefined {
  const [first] = allGoods(place)
  // Without goods, or in an app with another purpose, no ticket is sold. The second preview then
  // has a ticket with no goodsId, and still isn't free.
  if (!first || place.tenant.config.app?.purpose !== 'live') return
  const { shopId, categoryId } = first
  // For company 6000 the ticket is goods 60190 and its spec 601901.
  const [id, picture] = [place.tenant.companyId * 10 + TICKET, square('admission-tickets')]
  const spec = { id: id * 10 + 1, name: '单人票', price: 990, originPrice: 1990, profit: 0, picture }
  allGoods(place).push({
    id,
    shopId,
    categoryId,
    name: '掌柜私享课 直播门票',
    summary: '购票后即可观看本场直播。',
    pictures: [picture],
    detailPictures: [],
    specs: [spec],
    freight: 0,
    soldBefore: 86,
    isOnSale: true,
    isVirtual: true,
    isHidden: true,
  })
  postStock(place, { to: shopStock(shopId), specId: spec.id, count: 500, reason: '期初入库' })
  return id
}

worldOpened.listen((place) => {
  for (const digit of [COMPANY, MAIN, OWNER]) {
    anchors(place).add(userOf(place, digit))
    for (const fan of WATCHERS.slice(0, 4)) fansOf(place, userOf(place, digit)).add(userOf(place, fan))
  }
  // The owner has one fan more than the others, the main user.
  fansOf(place, userOf(place, OWNER)).add(userOf(place, MAIN))

  for (const [at, [anchor, title, isShelved]] of PAST.entries()) {
    // Each live lies a day and an hour further back than the one before: the third began 3 days
    // and 2 hours ago.
    const since = (at + 1) * DAY + at * HOUR
    const live = ago(place, since, () => run(place, 11 + at, planOf(place, anchor, title, at + 8)))
    // Taking minutes off the distance moves the end forward in time, so the third live ran 62 + 34
    // = 96 minutes.
    const { playback } = ago(place, since - (62 + 17 * at) * MINUTE, () => endLive(place, live, 101 + at))
    playback.isShelved = isShelved
    // Unshelved playbacks are given no audience.
    if (isShelved) draw(place, playback, 1 + (at % 3))
  }

  // Matched to previews by position: the first two are paid, the rest get undefined and are free.
  const tickets = [{}, { goodsId: sellTicket(place) }]
  for (const [at, [anchor, title, hours]] of PREVIEWS.entries())
    previews(place).push({
      id: at + 1,
      ...planOf(place, anchor, title, at),
      ticket: tickets[at],
      description: '好物逐件讲解，直播间专享价，还有优惠券不定时发放。记得准时来！',
      startsAt: onTheHour(now(place)) + hours * HOUR,
    })

  // Live 1 has a coupon out, and goods that can't be bought. Live 2 is plain.
  const begun = previews(place).at(-1)
  if (!begun) return
  const live = ago(place, 40 * MINUTE, () => run(place, 1, begun))
  // This link lets the ticket check and the preview find the running live.
  begun.liveId = live.id
  const ids = [SAMPLES.soldOut, SAMPLES.offSale].map((number) => place.tenant.companyId * 10 + number)
  // Only samples that this place really has are put on the shelf.
  const unbuyable = ids.filter((wanted) => allGoods(place).some(({ id }) => id === wanted))
  // The set keeps goods already there from appearing twice, and the next step takes them off the
  // waiting shelf, so that none is on both.
  live.shelf = [...new Set([...live.shelf, ...unbuyable])]
  live.preShelf = live.preShelf.filter((id) => !unbuyable.includes(id))
  live.muted.add(userOf(place, 7))
  // Coupon 602 is held back, so the live has one still to push.
  for (const coupon of live.coupons) coupon.isPushed = coupon.couponId !== 602
  ago(place, 12 * MINUTE, () => run(place, 2, planOf(place, COMPANY, '官方直播间：今日爆款开箱', 7)))
})
