import type { CallName, Calls } from '../api'
import { serverDate } from '../clock'
import { getFoDate } from '../method/time'

/**
 * A GET only reads and a POST changes something, but for the calls that declare it otherwise (`changes`).
 * Those stand here once more, as types are gone at run time.
 */
const EXCEPTIONS: {
  [C in CallName as Calls[C] extends { changes: boolean } ? C : never]: Calls[C] extends {
    changes: infer Does
  }
    ? Does
    : never
} = {
  'GET /api/bank/transfer': true,
  'GET /api/coupon/take': true,
  'GET /api/live/playback/liked/:pbId': true,
  'GET /api/notice/station/clearById': true,
  'GET /api/notice/station/clearUnRead': true,
  'GET /api/pay/confirm_bind_bankCard': true,
  'GET /api/pay/open_account': true,
  'GET /api/policy/bank/transfer': true,
  'GET /api/shop/market/enterin': true,
  'GET /api/user/coupon/redeem': true,
  'POST /api/after-sale/preview': false,
  'POST /api/agent/join/check_invitation': false,
  'POST /api/agent/open_preview': false,
  'POST /api/apply/audit/submit/check': false,
  'POST /api/form/Relate/record/list': false,
  'POST /api/form/expression/result': false,
  'POST /api/form/record/list': false,
  'POST /api/invoice/create/check': false,
  'POST /api/logistics/scanning/spec/check': false,
  'POST /api/mot/tasks': false,
  'POST /api/mot/tasks_external': false,
  'POST /api/order/new/preview': false,
  'POST /api/order/preview': false,
  'POST /api/qrcode/generate': false,
  'POST /api/radar/action': false,
  'POST /api/reserve/preview': false,
  'POST /api/shop/manage/guide/permission/list': false,
  'POST /api/shop/manage/manager/info': false,
  'POST /api/shop/manage/qrcode': false,
  'POST /api/shop/pos/collection/records': false,
  'POST /api/stock/transfer/preview': false,
  'POST /api/store/card/redeem_code/query': false,
  'POST /api/v1.0/tracking/endpoint': false,
  'POST /api/user/in_shop': false,
  'POST /api/vip/audit/getFields': false,
}

/** Whether a request may change what the app shows. */
export function mayChange(method: string, declared: string): boolean {
  const call = `${method.toUpperCase()} ${declared}`
  return Object.hasOwn(EXCEPTIONS, call)
    ? EXCEPTIONS[call as keyof typeof EXCEPTIONS]
    : !call.startsWith('GET ')
}

/** What this app may have changed on the server. A lost answer may stand for a change, so it counts too. */
export interface Changes {
  /** How many were refused for want of a login. */
  lapses: number
  /** The mark at which the newest one got no answer: it may have been done. */
  lostAt: number
  /** The mark at which today began: what is named after a day, such as "今日", was another's before. */
  readonly dayAt: number
  /** Something may be changing until the returned function is called. */
  begin(): () => void
  /** Something may have changed outside of this app, as on a web page that it has shown. */
  note(): void
  /** Names the present, for `since`. */
  mark(): number
  /** Whether something may have changed since a mark, if only the day; it waits for what is under way. */
  since(mark: number): Promise<boolean>
}

export function createChanges(): Changes {
  let count = 0
  const underWay = new Set<Promise<void>>()
  const today = () => getFoDate(serverDate())
  let day = today()
  let dayAt = 0

  function followDay() {
    if (day === today()) return
    day = today()
    dayAt = ++count
  }

  return {
    lapses: 0,
    lostAt: 0,
    get dayAt() {
      followDay()
      return dayAt
    },
    note() {
      count++
    },
    begin() {
      let end = () => {}
      const ending = new Promise<void>((resolve) => {
        end = () => {
          count++
          underWay.delete(ending)
          resolve()
        }
      })
      underWay.add(ending)
      return end
    },
    mark() {
      followDay()
      return count
    },
    async since(mark) {
      await Promise.all(underWay)
      followDay()
      return count > mark
    },
  }
}
