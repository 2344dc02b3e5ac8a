import { computed, nextTick, type Ref, shallowRef, watch } from 'vue'
import { serverPath } from '@/common/ajax'
import type { Failure } from '@/common/api'
import type { PayWayEntry } from '@/common/api/pay'
import { Deferred } from '@/common/deferred'
import { useApp } from '@/common/services'
import { isLoginMissing } from '@/common/store/login'
import { useLoginOffer } from '@/components/action/loginOffer'
import type { ChosenPayment, PayWay, WaysRequest } from '../types'
import { canOpen, isOffline, keyOf } from '../ways'
import { isDisabled, ONLINE, preselect, tap, toChosenPayment, toPayWay } from './choice'

interface Given {
  payNowObj: Ref<ChosenPayment | null | undefined>
  totalPay: Ref<number>
  /** Offline ways stand in the sheet too. */
  withOffline(): boolean | undefined
}

interface Asked {
  request: WaysRequest
  loaded: Deferred<{ hasOfflinePay: boolean }, Failure>
}

/** The ways on offer, and which of them are chosen. */
export function useOffer({ payNowObj, totalPay, withOffline }: Given) {
  const services = useApp()
  const offerLogin = useLoginOffer()

  const loadedWays = shallowRef<PayWay[]>([])
  const isFree = computed(() => !totalPay.value)
  /** What costs nothing is ordered without opening another app. */
  const payChangeList = computed(() => (isFree.value ? loadedWays.value : loadedWays.value.filter(canOpen)))
  const online = computed(() => payChangeList.value.filter((way) => !isOffline(way)))
  const payArray = computed(() => (withOffline() ? payChangeList.value : online.value))
  const chosen = shallowRef<PayWay[]>([])
  let newest: WaysRequest | undefined
  /** The user has chosen: what was preselected counts only until then. Nothing preselects an offline way. */
  let isOwnChoice = isOffline(payNowObj.value)
  /** The newest request and its asker's answer, until the ways have come. */
  let unanswered: Asked | undefined

  function report() {
    const inOrder = payArray.value.filter((way) => chosen.value.includes(way))
    payNowObj.value = toChosenPayment(inOrder, totalPay.value, payChangeList.value.length === 1)
  }

  // Shares are parts of the total: a coupon or another address changes them.
  watch(totalPay, () => chosen.value.length > 1 && report())

  function changeItem(way: PayWay) {
    const after = tap(chosen.value, way, totalPay.value)
    if (after === chosen.value) return
    isOwnChoice = true
    chosen.value = after
    report()
  }

  /** The only way on offer is chosen even if it can't pay: whoever tries to is told why. */
  function chooseOnly(way?: PayWay) {
    const isOnlyWay = payArray.value.length === 1
    chosen.value = way ? (isOnlyWay ? [way] : tap([], way, totalPay.value)) : []
    if (way || payNowObj.value) report()
  }

  /** Finds the user's choice among the ways that have just come; false if it isn't on offer any more. */
  function keepChoice() {
    const findAgain = (way?: Partial<PayWay> | null) =>
      payChangeList.value.find((one) => !!way && keyOf(one) === keyOf(way) && !isDisabled(one))
    const offline = isOffline(payNowObj.value) && findAgain(payNowObj.value)
    chosen.value = chosen.value.flatMap((way) => findAgain(way) ?? [])
    if (chosen.value.length) report()
    else if (offline) payNowObj.value = { ...offline }
    return chosen.value.length > 0 || !!offline
  }

  /** Among other ways than before. */
  function chooseAnew() {
    isOwnChoice &&= keepChoice()
    if (!isOwnChoice) chooseOnly(preselect(payArray.value, totalPay.value, newest?.pt))
  }
  // A coupon can make an order free.
  watch(isFree, () => loadedWays.value.every(canOpen) || chooseAnew())

  function load(asked: Asked) {
    const { request, loaded } = asked
    unanswered = asked
    services
      .$ajax(serverPath(request.url), { ...request.obj }, request.cfg)
      .done(async ({ data }) => {
        if (asked !== unanswered) return
        unanswered = undefined
        loadedWays.value = Array.isArray(data) ? (data as PayWayEntry[]).map(toPayWay) : []
        chooseAnew()
        await nextTick()
        loaded.resolve({ hasOfflinePay: payChangeList.value.some(isOffline) })
      })
      .fail((failure) => isLoginMissing(services, failure) && loaded.reject(failure))
    return loaded
  }

  /**
   * Loads the ways, and preselects one unless the user has chosen. Rejects for want of a login; stays open when it
   * fails otherwise.
   */
  function initChoose(request: WaysRequest) {
    newest = request
    return load({ request, loaded: new Deferred() })
  }

  /** Asks once more for ways that haven't come. Whoever asked first hears of them too. */
  function whenLoaded(then: () => void) {
    if (unanswered && !loadedWays.value.length) load(unanswered).done(then).fail(offerLogin)
    else nextTick(then)
  }

  /** One entry for paying online, then the offline ways. */
  const payOffArray = computed(() => {
    const only = online.value.length === 1 ? online.value[0] : undefined
    const offline = payChangeList.value.filter(isOffline).map((way) => ({ name: way.name, way }))
    return online.value.length ? [{ name: only?.name ?? ONLINE, way: only }, ...offline] : offline
  })

  function pick({ way }: { way?: PayWay }) {
    isOwnChoice = true
    if (way && !isOffline(way)) return chooseOnly(way)
    chosen.value = []
    payNowObj.value = way ? { ...way } : { name: ONLINE }
  }

  return {
    payArray,
    payOffArray,
    chosen,
    /** The selling pool that pays. */
    policyId: () => newest?.obj?.policyId,
    initChoose,
    whenLoaded,
    changeItem,
    chooseOnly,
    pick,
  }
}
