import { expect, it } from 'vitest'
import type { CodeLogisticsRequest } from '@/common/api/code/shipping'
import { HttpFailure } from '@/platform/http'
import { freshServices } from '../../../tests/support/services'
import { bindAllHeldCodes, holdCodes } from './heldCodes'

const BIND = '/api/securityCode/dstribution/logistics'
const waybill: CodeLogisticsRequest = {
  orderId: 7,
  isTransfer: 0,
  compatible: [{ specId: '1', codeId: [11] }],
}

it('binds the codes of a shipment that the phone has ended the app after, until an answer comes', async () => {
  const replies = [new HttpFailure('timeout'), {}]
  const first = freshServices({ token: 't' })
  holdCodes(waybill)
  const { services, sentTo } = freshServices({
    token: 't',
    stored: Object.fromEntries(first.kept),
    answers: { [BIND]: () => replies.shift() ?? {} },
  })
  for (let show = 0; show < 3; show++) await bindAllHeldCodes(services)
  expect(sentTo(BIND)).toEqual([waybill, waybill])
})
