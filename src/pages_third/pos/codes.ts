import { holdCodes } from '@/areas/code/heldCodes'
import type { Id } from '@/common/api'
import type { OrderBody } from '@/common/api/checkout'
import { isSameId } from '@/common/method/record'
import { readBill, scannedCodes } from './bill'

/** The ids of the bill's codes by spec, in rising order; none of a line that checkout has dropped. */
function codesToBind(ordered: { spec_id?: Id }[]) {
  const codes = scannedCodes(readBill()).filter(({ specId }) =>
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
  holdCodes({
    orderId,
    isTransfer: 0,
    compatible,
    logisticsType: 'pos',
    buyerUserId: vip_user_id,
    buyerName: vip_user_name,
  })
}
