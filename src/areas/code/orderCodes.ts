import { type Ref, ref, shallowReactive } from 'vue'
import { piecesToShip } from '@/areas/order/rules'
import type { Id } from '@/common/api'
import type { ScannedCode } from '@/common/api/code'
import type { OrderLine } from '@/common/api/order'
import { isSameId } from '@/common/method/record'
import { useApp } from '@/common/services'
import { platform } from '@/platform'
import { type CodeEntry, type CodeHolder, entriesOf, scannedTotal, toEntry } from './entries'
import { NO_MATCH, useScanStep } from './scanStep'

type Line = Pick<
  OrderLine,
  'spec_id' | 'goods_name' | 'spec_name' | 'img' | 'num' | 'order_partial_cancel_num' | 'spec_num_name'
>
export type ScanLine<Of extends Line = Line> = Of & CodeHolder

export const isCovered = (line: ScanLine) => scannedTotal(line) >= piecesToShip(line)

const countsFor = ({ specId, compatibleSpecId }: ScannedCode, line: Line) =>
  [specId, ...(compatibleSpecId ?? [])].some((id: Id) => isSameId(id, line.spec_id))

/**
 * The lines of an order while codes are scanned for them. `check` asks the server about a code, beside those that are
 * held: a box and a piece out of it must not both count.
 */
export function useOrderCodes<Of extends Line>(
  check: (
    codeValue: string,
    lines: ScanLine<Of>[],
    held: CodeEntry[],
  ) => Promise<{ data: ScannedCode | null }>,
  { asItComes = false } = {},
) {
  const { $ajax } = useApp()
  const { toast } = platform.feedback
  const lines = ref([]) as Ref<ScanLine<Of>[]>
  /** By code value; also those whose sub-codes are still on their way. */
  const accepted = new Map<string, ScannedCode>()
  const arriving = new Map<ScannedCode, Promise<void>>()

  async function credit(code: ScannedCode, codeValue: string) {
    const isStillWanted = () => accepted.get(codeValue) === code
    try {
      const { data } = await $ajax('/api/securityCode/subSn/get', { sn: code.sn }).promise()
      if (!isStillWanted()) return
      for (const line of lines.value) {
        // A code that was deleted from one of its two lines is still on the other.
        const isThere = line.codeList.some((entry) => entry.codeValue === codeValue)
        if (countsFor(code, line) && !isThere)
          line.codeList.push(toEntry(code, codeValue, data?.snList ?? []))
      }
    } catch {
      if (isStillWanted()) accepted.delete(codeValue)
    }
  }

  const held = () => [
    ...entriesOf(lines.value),
    ...[...accepted].flatMap(([value, code]) => (arriving.has(code) ? toEntry(code, value) : [])),
  ]

  const scan = useScanStep({
    asItComes,
    has: (codeValue) => accepted.has(codeValue),
    async take(codeValue) {
      const { data } = await check(codeValue, lines.value, held())
      if (!data) return toast(NO_MATCH)
      accepted.set(codeValue, data)
      arriving.set(
        data,
        credit(data, codeValue).finally(() => arriving.delete(data)),
      )
    },
  })

  return {
    lines,
    scan,
    /** Resolves once every code that was accepted counts. */
    settled: () => Promise.all(arriving.values()),
    /** Begins anew, without any code. */
    start(given: Of[]) {
      accepted.clear()
      // Shallow, or each scan would watch every field of hundreds of codes anew.
      lines.value = given.map((line) => ({ ...line, codeList: shallowReactive([]) }))
    },
    remove(line: CodeHolder, position: number) {
      for (const { codeValue } of line.codeList.splice(position, 1)) accepted.delete(codeValue)
    },
  }
}
