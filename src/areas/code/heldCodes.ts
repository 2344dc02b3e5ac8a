import { POST_JSON } from '@/common/ajax/options'
import { isRefusal } from '@/common/ajax/refused'
import type { Failure, Id } from '@/common/api'
import type { CodeLogisticsRequest } from '@/common/api/code/shipping'
import { serverNow } from '@/common/clock'
import { isSameId } from '@/common/method/record'
import { orderSubject } from '@/common/payments'
import type { Services } from '@/common/services'
import { platform } from '@/platform'
import { hasLeft, hasLeftBy, isCancelled, type Transport } from './waybill'

/** What the server is still to learn of an order's codes. It outlasts the app. */
interface HeldCodes {
  /** Binds them to the order. Without codes it frees those of an order that is being cancelled. */
  request: CodeLogisticsRequest | Pick<CodeLogisticsRequest, 'orderId'>
  /** The parcel in which they leave, as long as no answer has told that it has left. */
  waybill?: Transport
  since: number
}

const KEY = 'codes_to_bind'
/** An order that is paid or shipped later still gets its codes. */
const LIFETIME = 7 * 24 * 60 * 60 * 1000

const UNPAID = 1

const isBinding = (request: HeldCodes['request']): request is CodeLogisticsRequest => 'compatible' in request

const read = () =>
  (platform.storage.get<HeldCodes[]>(KEY) ?? []).filter(({ since }) => serverNow() - since < LIFETIME)

function write(held: HeldCodes[]) {
  if (held.length) platform.storage.set(KEY, held)
  else platform.storage.remove(KEY)
}

const isFor = (orderId: Id) => (held: HeldCodes) => isSameId(held.request.orderId, orderId)
const isStillHeld = (held: HeldCodes) => read().find(isFor(held.request.orderId))?.since === held.since

export const dropCodes = (orderId: Id) => write(read().filter((held) => !isFor(orderId)(held)))

export function holdCodes(request: HeldCodes['request'], waybill?: Transport) {
  dropCodes(request.orderId)
  write([...read(), { request, waybill, since: serverNow() }])
}

/** What the server has refused isn't tried again. */
async function send(services: Services, held: HeldCodes) {
  const { request } = held
  const manner = { ...POST_JSON, noAlert: true }
  try {
    await (isBinding(request)
      ? services.$ajax('/api/securityCode/dstribution/logistics', request, manner)
      : services.$ajax('/api/antifake/unbindlogistics', request, manner)
    ).promise()
  } catch (failure) {
    if (!isRefusal(services, failure as Failure)) return
  }
  if (isStillHeld(held)) dropCodes(request.orderId)
}

/** For an order that is surely paid, or cancelled. */
export async function sendHeldCodes(services: Services, orderId: Id) {
  const held = read().find(isFor(orderId))
  if (held) await send(services, held)
}

/** Frees the codes of an order once it is cancelled. If no answer tells that, the order will. */
export async function freeCodes(services: Services, orderId: Id, cancelling: Promise<unknown>) {
  holdCodes({ orderId })
  try {
    await cancelling
  } catch (failure) {
    if (isRefusal(services, failure as Failure)) dropCodes(orderId)
    throw failure
  }
  void sendHeldCodes(services, orderId)
}

/** Whether the order has come to what its codes wait for. False: it never will. Undefined: not yet, or who knows. */
async function isDue({ $ajax, payments }: Services, { request, waybill }: HeldCodes) {
  const order_id = request.orderId
  const isSale = isBinding(request) && request.logisticsType === 'pos'
  if (isSale) {
    const state = await payments.ask(orderSubject(order_id), { order: order_id })
    if (state === 'paid' || state === 'closed') return state === 'paid'
  } else if (isBinding(request) && !waybill) return true
  const answer = await $ajax('/api/order/detail', { order_id }, { noAlert: true })
    .promise()
    .catch(() => undefined)
  const order = answer?.data
  if (!order) return undefined
  // What is sold on credit is handed over unpaid.
  if (isSale) return isCancelled(order) ? false : Number(order.order_state) > UNPAID || undefined
  if (!waybill) return isCancelled(order) || undefined
  if (hasLeftBy(order, waybill)) return Number(order.is_binded) !== 1
  return isCancelled(order) || hasLeft(order) ? false : undefined
}

/** Of what was left before anybody knew how it ended; `orderId` picks one order. */
export async function settleHeldCodes(services: Services, orderId?: Id) {
  for (const held of orderId === undefined ? read() : read().filter(isFor(orderId))) {
    const isItDue = await isDue(services, held)
    if (!isStillHeld(held)) continue
    if (isItDue) await send(services, held)
    else if (isItDue === false) dropCodes(held.request.orderId)
  }
}
