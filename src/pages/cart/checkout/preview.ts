import { onScopeDispose, reactive } from 'vue'
import { isNotSigned } from '@/areas/account/signing'
import type { IsAgreed } from '@/areas/pay/types'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, Id } from '@/common/api'
import type { OrderBody, OrderPreview } from '@/common/api/checkout'
import type { Coupon } from '@/common/api/coupon'
import { Deferred } from '@/common/deferred'
import { isSameId } from '@/common/method/record'
import { policyHeader } from '@/common/policyHeader'
import { useApp } from '@/common/services'
import { useLoginOffer } from '@/components/action/loginOffer'
import { platform } from '@/platform'
import { usePage } from '@/platform/pages'
import { applyPreview, updateGoodsDisabled } from './lines'
import type { Order } from './order'
import { type CheckoutSummary, standingErrorOf, toSummary, withoutAmounts } from './summary'

interface PreviewHost {
  /** The coupon to choose as soon as an answer lists it, by the user's copy, by its offer or by either. */
  wanted: { couponId: string; offerId?: Id }
  getBody(): OrderBody | undefined
  /** The order is being placed: what it costs is settled. */
  isOrdering(): boolean
  /** An answer has become the order's summary, in place of the one `before`. */
  onAnswer(before: CheckoutSummary): void
}

/**
 * Has the server price the order, also anew when the buyer comes back from what may have changed the price, such
 * as the contract to sign. Only the newest request counts.
 */
export function usePreview(order: Order, { wanted, getBody, isOrdering, onAnswer }: PreviewHost) {
  const { $ajax, changes, token } = useApp()
  const offerLogin = useLoginOffer()
  const preview = reactive({
    /** The standing error: while there is one, nothing can be ordered. */
    errMsg: '',
    errorType: '' as '' | 'noSign',
    hasLoaded: false,
    pending: false,
    run,
    offer,
    /** When the first preview has ended, however it went. */
    firstEnded: () => previewDefer.promise(),
    /** When none is under way any more. Tells whether the order has its price. */
    atRest: () => rest.promise(),
  })

  const previewDefer = new Deferred()
  let rest = new Deferred<boolean>().resolve(false)
  let previewAjax: { abort(): void } | undefined
  /** When the newest price was asked for. */
  let mark: number | undefined
  /** Counts the requests that outdate an answer. */
  let turn = 0
  /** The coupon has been priced with since the order was last changed. */
  let wasTried = false
  /** The preview under way only follows the points that the one before has offered. */
  let isFollowing = false

  function abandon() {
    const abandoned = previewAjax
    previewAjax = undefined
    abandoned?.abort()
  }
  onScopeDispose(abandon)

  async function followChanges() {
    const asked = mark
    // Who has turned back at the login isn't led there again.
    if (asked === undefined || !token.token) return
    if (!preview.errMsg && !(await changes.since(asked))) return
    if (asked === mark && !isOrdering()) run()
  }
  usePage({ onShow: () => void followChanges() })

  const ask = (body: OrderBody) =>
    $ajax(order.isReserve ? '/api/reserve/preview' : '/api/order/preview', body, {
      type: 'post',
      isJson: true,
      noAlert: true,
      header: policyHeader(order.policyId),
    })

  function pointsToUse() {
    const { available, score = 0 } = order.result.integral_info ?? {}
    return order.choice.usesPoints && available ? score : 0
  }

  /** The order as it stands. `holds` asks about just that, and the buyer may change it until the ways to pay come. */
  function offer() {
    const body = getBody()
    const chosen = () => JSON.stringify([getBody(), order.choice.stockIn])
    const taken = chosen()
    return body && { body, holds: async (isAgreed: IsAgreed) => chosen() === taken && holds(body, isAgreed) }
  }

  /** Whether the buyer has agreed to its price of now: if not, the page gets that. Rejects without an answer. */
  async function holds(body: OrderBody, isAgreed: IsAgreed) {
    const asked = turn
    const { data } = await ask(body)
      .fail((failure) => {
        if (isUnanswered(failure)) platform.feedback.toast(failure.msg)
        else if (asked === turn) fail(failure)
      })
      .promise()
    // The buyer has changed the order meanwhile, which is being priced anew.
    if (asked !== turn) return false
    // What is sold out by now makes it cheaper, too.
    const mayGo = !!data && !data.unsupported?.length && isAgreed(toSummary(data).total)
    if (!mayGo) run()
    return mayGo
  }

  function run() {
    wasTried = false
    price()
  }

  function price() {
    turn++
    isFollowing = false
    abandon()
    order.choice.points = pointsToUse()
    mark = changes.mark()
    const body = getBody()
    if (!body) return end({ msg: '没有可用配送方式~' })
    if (!body.items.length) return fail({ msg: '没有可用的商品哦，再去逛逛吧~' })
    if (!preview.pending) rest = new Deferred<boolean>()
    preview.pending = true
    const request = ask(body)
    previewAjax = request
    request
      .done(({ data }) => request === previewAjax && take(data))
      .fail((failure) => {
        if (request !== previewAjax) return
        fail(failure)
        offerLogin(failure)
      })
  }

  function end({ msg, code }: Failure) {
    previewAjax = undefined
    preview.errMsg = msg
    preview.errorType = isNotSigned(code) ? 'noSign' : ''
    preview.pending = false
    previewDefer.resolve()
    rest.resolve(!msg)
  }

  function fail(failure: Failure) {
    order.result = withoutAmounts(order.result)
    end(failure)
  }

  function findWanted(coupons: Coupon[]) {
    const { couponId, offerId } = wanted
    const findBy = (key: 'coupon_user_id' | 'coupon_id', id: Id) =>
      coupons.find((coupon) => isSameId(coupon[key], id))
    return findBy('coupon_user_id', couponId) ?? findBy('coupon_id', offerId || couponId)
  }

  /**
   * Drops a coupon that doesn't fit, and takes it back once another address or way of delivery makes it fit: once
   * after each change, as a server may list it as available until it is chosen. Tells whether the choice is another.
   */
  function reviewCoupon() {
    const { choice, result } = order
    const before = choice.coupon
    if (before) {
      wasTried = true
      if (!result.coupon.some((one) => one.available && one.coupon_id === before.coupon_id))
        choice.coupon = null
    } else if (choice.couponId === undefined) {
      choice.coupon = findWanted(result.coupon) ?? null
      choice.couponId = choice.coupon?.coupon_id
    } else if (!wasTried) {
      const isBack = ({ available, coupon_id }: Coupon) => available && coupon_id === choice.couponId
      choice.coupon = result.coupon.find(isBack) ?? null
    }
    return choice.coupon !== before
  }

  function take(answer: OrderPreview | null) {
    if (!answer) return fail({ msg: '请稍后重试' })
    const before = order.result
    order.result = toSummary(answer)
    applyPreview(order.purchase.lines, answer)
    updateGoodsDisabled(order.purchase.lines, answer.unsupported ?? [])
    preview.hasLoaded = true
    onAnswer(before)
    if (reviewCoupon()) return price()
    if (isFollowing || pointsToUse() === order.choice.points) return end({ msg: standingErrorOf(answer) })
    price()
    isFollowing = true
  }

  return preview
}

export type Preview = ReturnType<typeof usePreview>
export type Offer = NonNullable<ReturnType<Preview['offer']>>
