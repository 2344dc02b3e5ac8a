import type { Id } from '@/common/api'
import type { ScannedCode, SubCode } from '@/common/api/code'
import { sum } from '@/common/method/number'

/** What a page keeps of a code that was accepted. */
export interface CodeEntry extends Pick<ScannedCode, 'sn' | 'unit' | 'scanCount' | 'codeId'> {
  codeValue: string
  /** The code's own, also where it counts for a compatible spec. */
  specId: Id
  subCode: SubCode[]
  /** Its sub-codes are folded away. */
  close: boolean
}

export interface CodeHolder {
  codeList: CodeEntry[]
}

export function toEntry(code: ScannedCode, codeValue: string, subCode: SubCode[] = []): CodeEntry {
  const { sn, unit, codeId, specId } = code
  return { sn, unit, codeId, specId, scanCount: Number(code.scanCount) || 0, codeValue, subCode, close: true }
}

export const entriesOf = (holders: CodeHolder[]) => holders.flatMap(({ codeList }) => codeList)
export const scannedTotal = ({ codeList }: CodeHolder) => sum(codeList, ({ scanCount }) => scanCount)
