import type { Services } from '@/common/services'
import type { CodeEntry } from './entries'

/**
 * Whether the server books these codes under the order. That it has some doesn't tell whose. Undefined: this user
 * isn't told.
 */
export async function areBound({ $ajax, METHOD }: Services, codes: CodeEntry[], orderNo?: string) {
  let areAll: boolean | undefined = codes.length > 0 && !!orderNo
  await METHOD.requestControl(codes, 6, async ({ codeValue }) => {
    if (!areAll) return
    const record = await $ajax('/api/securityCode/delivery/record/detail', { codeValue }, { noAlert: true })
      .promise()
      .catch(() => undefined)
    if (!record?.data) areAll &&= undefined
    else if (!record.data.circulation?.some((hop) => hop.orderNo === orderNo)) areAll = false
  })
  return areAll
}
