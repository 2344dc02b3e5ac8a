import { POST_JSON } from '@/common/ajax/options'
import { isUnanswered } from '@/common/ajax/unanswered'
import type { Failure, Id } from '@/common/api'
import type { CodeLogisticsRequest } from '@/common/api/code/shipping'
import { serverNow } from '@/common/clock'
import { isSameId } from '@/common/method/record'
import { orderSubject } from '@/common/payments'
import type { Services } from '@/common/services'
import { platform } from '@/platform'

/** Codes that were scanned for an order, until they are bound to it. They outlast the app. */
interface HeldCodes {
  request: CodeLogisticsRequest
  since: number
}

const KEY = 'codes_to_bind'
/** An order that is paid or shipped later still gets its codes. */
const LIFETIME = 24 * 60 * 60 * 1000

const read = () =>
  (platform.storage.get<HeldCodes[]>(KEY) ?? []).filter(({ since }) => serverNow() - since < LIFETIME)

function write(held: HeldCodes[]) {
  if (held.length) platform.storage.set(KEY, held)
  else platform.storage.remove(KEY)
}

const without = (orderId: Id) => read().filter(({ request }) => !isSameId(request.orderId, orderId))

export const dropCodes = (orderId: Id) => write(without(orderId))

export const holdCodes = (request: CodeLogisticsRequest) =>
  write([...without(request.orderId), { request, since: serverNow() }])

/** Binds the codes of an order that is paid or shipped. What the server has refused isn't tried again. */
export async function bindHeldCodes({ $ajax }: Pick<Services, '$ajax'>, orderId: Id) {
  const held = read().find(({ request }) => isSameId(request.orderId, orderId))
  if (!held) return
  try {
    const manner = { ...POST_JSON, noAlert: true }
    await $ajax('/api/securityCode/dstribution/logistics', held.request, manner).promise()
  } catch (failure) {
    if (isUnanswered(failure as Failure)) return
  }
  dropCodes(orderId)
}

/** Of what was left before anybody knew whether it is paid or shipped. */
export async function bindAllHeldCodes(services: Pick<Services, '$ajax' | 'payments'>) {
  const isPaid = async (order: Id) => (await services.payments.ask(orderSubject(order), { order })) === 'paid'
  for (const { request } of read()) {
    const isDue = request.logisticsType !== 'pos' || (await isPaid(request.orderId))
    if (isDue) await bindHeldCodes(services, request.orderId)
  }
}
