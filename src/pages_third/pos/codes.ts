import { POST_JSON } from '@/common/ajax/options'
import type { Failure, Id } from '@/common/api'
import type { OrderBody } from '@/common/api/checkout'
import type { CodeLogisticsRequest } from '@/common/api/code/shipping'
import { isSameId } from '@/common/method/record'
import { isUnanswered } from '@/common/payments'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { codesOf, readBill } from './bill'

/** The codes of a sale whose order stands. */
interface SoldCodes {
  request: CodeLogisticsRequest
  since: number
}

const SOLD_CODES = 'pos_sold_codes'
/** An order that is paid later still gets its codes. */
const LIFETIME = 24 * 60 * 60 * 1000
const PAID = 3

const read = () =>
  (platform.storage.get<SoldCodes[]>(SOLD_CODES) ?? []).filter(({ since }) => Date.now() - since < LIFETIME)

function write(sold: SoldCodes[]) {
  if (sold.length) platform.storage.set(SOLD_CODES, sold)
  else platform.storage.remove(SOLD_CODES)
}

const drop = (orderId: Id) => write(read().filter(({ request }) => !isSameId(request.orderId, orderId)))

/** The ids of the bill's codes by spec, in rising order; none of a line that checkout has dropped. */
function codesToBind(ordered: { spec_id?: Id }[]) {
  const codes = codesOf(readBill()).filter(({ specId }) =>
    ordered.some(({ spec_id }) => isSameId(spec_id, specId)),
  )
  return [...new Set(codes.map(({ specId }) => String(specId)))]
    .sort((a, b) => Number(a) - Number(b))
    .map((specId) => ({
      specId,
      codeId: codes.filter((code) => isSameId(code.specId, specId)).map(({ codeId }) => codeId),
    }))
}

/** Takes the codes of what was ordered from the bill, until the order is paid. */
export function keepCodes(orderId: Id, { items, vip_user_id = '', vip_user_name = '' }: OrderBody) {
  const compatible = codesToBind(items)
  if (!compatible.length) return
  const request: CodeLogisticsRequest = {
    orderId,
    isTransfer: 0,
    compatible,
    logisticsType: 'pos',
    buyerUserId: vip_user_id,
    buyerName: vip_user_name,
  }
  write([...read(), { request, since: Date.now() }])
}

/** Binds the codes of the bills to their orders. */
export function useSoldCodes() {
  const { $ajax } = useApp()

  /** Of a paid order. What the server has refused isn't tried again. */
  async function bind(orderId: Id) {
    const sold = read().find(({ request }) => isSameId(request.orderId, orderId))
    if (!sold) return
    try {
      await $ajax('/api/securityCode/dstribution/logistics', sold.request, {
        ...POST_JSON,
        noAlert: true,
      }).promise()
    } catch (failure) {
      if (isUnanswered(failure as Failure)) return
    }
    drop(orderId)
  }

  async function bindIfPaid(order_id: Id) {
    const manner = { type: 'post', noAlert: true } as const
    const answer = await $ajax('/api/order/pay/state', { order_id }, manner)
      .promise()
      .catch(() => undefined)
    if (Number(answer?.data?.pay_state) === PAID) await bind(order_id)
  }

  return {
    bind,
    /** Of the sales that were left before it was known whether they are paid. */
    async bindRest() {
      for (const { request } of read()) await bindIfPaid(request.orderId)
    },
  }
}
