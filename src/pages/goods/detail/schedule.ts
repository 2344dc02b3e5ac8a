import type { GoodsDetail } from '@/areas/goods/goodsDetail'
import { TOLERANCE_MS } from '@/common/clock'
import { timeFilter } from '@/common/filters/time'
import { partsOf } from '@/common/method/instant'
import { getFoDate, getFoTime } from '@/common/method/time'
import { isOn } from './activities'

// Times are in milliseconds by the phone's clock; `now` is when the goods came.

export interface Deadline {
  tip: string
  until: number
}

interface ActivityTimes {
  begin?: number
  countdown?: Deadline
}

interface RegularSaleDetail {
  /** When buying opens; empty once it has. */
  showTime: string
  onSale: boolean
  /** Only when the opening is near. */
  until?: number
}

/** What lies ahead of a goods. At each deadline its prices and buttons change. */
export interface Schedule {
  countdown?: Deadline
  /** When an announced activity starts: "09:30", "27日 09:30". */
  start: string
  regularSale: RegularSaleDetail
  /** When something else begins or ends that no countdown tells of. */
  next?: number
}

const NEAR_SECONDS = 3 * 24 * 3600

const toStart = (until: number): Deadline => ({ tip: '距开始仅剩', until })
const toEnd = (until: number): Deadline => ({ tip: '距结束仅剩', until })

function getBlockTimes(goods: GoodsDetail, now: number): ActivityTimes | undefined {
  const block = [goods.seckill, goods.share, goods.over_group, goods.group, goods.new_user_act].find(isOn)
  if (!block) return undefined
  // Not rounded down: a reload that comes early finds less than a second left, and nothing would follow it.
  const left = (block.count_down ?? 0) * (block === goods.share ? 1000 : 1)
  const isRunning = block.state === 1
  return {
    begin: isRunning ? undefined : block.t_begin,
    countdown: left > 0 ? (isRunning ? toEnd : toStart)(now + left) : undefined,
  }
}

function getMarketTimes({ common_market: market }: GoodsDetail, now: number): ActivityTimes {
  const config = market?.market_state === 1 && market.market_config
  if (!config) return {}
  const during = (begin = 0, end = 0) =>
    begin * 1000 < now && now < end * 1000 ? { countdown: toEnd(end * 1000) } : {}
  if (market.market_type === 'pre_sell') return during(config.full_pay_begin, config.full_pay_end)
  if (market.market_type !== 'period_discount') return {}
  const begin = (config.trepeat_begin ?? 0) * 1000
  if (config.trepeat_notice && begin > now) return { begin, countdown: toStart(begin) }
  return during(config.trepeat_begin, config.trepeat_end)
}

function getStart(time: number, now: number): string {
  const date = new Date(time)
  const isToday = getFoDate(date) === getFoDate(new Date(now))
  return `${isToday ? '' : `${partsOf(date).day}日 `}${getFoTime(date)}`
}

function getRegularSale({ regular_sale }: GoodsDetail, now: number): RegularSaleDetail {
  const seconds = regular_sale?.tips?.next_count_down_sec ?? 0
  if (!(seconds > 0)) return { showTime: '', onSale: true }
  return {
    showTime: timeFilter(regular_sale?.tips?.next_begin_time, 'yyyy.MM.dd HH:mm'),
    onSale: false,
    until: seconds <= NEAR_SECONDS ? now + seconds * 1000 : undefined,
  }
}

/** As the server's clock may be a little behind, it is asked shortly after. */
function getNext({ crowd, common_market, contents }: GoodsDetail, now: number): number | undefined {
  const { t_start, t_end, market_config } = common_market ?? {}
  const { full_pay_begin, trepeat_begin } = market_config ?? {}
  const seconds = [t_start, t_end, full_pay_begin, trepeat_begin].map((time) => (time ?? 0) * 1000)
  const lessons = (contents ?? []).map(({ un_lock_time }) => un_lock_time ?? 0)
  const left = crowd?.remain ?? 0
  const times = [crowd?.t_begin ?? 0, left > 0 ? now + left * 1000 : 0, ...seconds, ...lessons]
  const ahead = times.map((time) => time + TOLERANCE_MS).filter((time) => time > now)
  return ahead.length ? Math.min(...ahead) : undefined
}

export function getSchedule(goods: GoodsDetail, now: number): Schedule {
  const { begin, countdown } = getBlockTimes(goods, now) ?? getMarketTimes(goods, now)
  const start = goods.crowd?.state === 0 ? goods.crowd.t_begin : begin
  return {
    countdown,
    start: start ? getStart(start, now) : '',
    regularSale: getRegularSale(goods, now),
    next: getNext(goods, now),
  }
}
