import { isRefusal } from '@/common/ajax/refused'
import type { Failure } from '@/common/api'
import type { Services } from '@/common/services'
import type { CodeEntry } from './entries'

/**
 * Whether the server says that it books these codes under the order. That it has some doesn't tell whose. Undefined:
 * this user isn't told.
 */
export async function areBound(services: Services, codes: CodeEntry[], orderNo?: string) {
  const { $ajax, METHOD } = services
  let areAll: boolean | undefined = codes.length > 0 && !!orderNo
  await METHOD.requestControl(codes, 6, async ({ codeValue }) => {
    if (!areAll) return
    try {
      const path = '/api/securityCode/delivery/record/detail'
      const { data } = await $ajax(path, { codeValue }, { noAlert: true }).promise()
      if (!data) areAll &&= undefined
      else if (!data.circulation?.some((hop) => hop.orderNo === orderNo)) areAll = false
    } catch (failure) {
      if (isRefusal(services, failure as Failure)) areAll &&= undefined
      else areAll = false
    }
  })
  return areAll
}
