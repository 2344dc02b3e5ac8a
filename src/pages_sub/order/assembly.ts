import { sum } from '@/common/method/number'

/** A way to assemble goods, and how many units get it. */
export interface AssemblyOption {
  text: string
  /** 0: it isn't chosen. */
  count: number
}

/** The methods, with what a remark such as "X*2;Y*1" has chosen of them. */
export function readRemark(methods: readonly string[], remark?: string): AssemblyOption[] {
  const parts = (remark ?? '').split(';').map((part) => part.split('*'))
  return methods.map((text) => {
    const part = parts.find(([name]) => name === text)
    return { text, count: part ? Number(part[1]) || 1 : 0 }
  })
}

export const writeRemark = (options: readonly AssemblyOption[]) =>
  options.flatMap(({ text, count }) => (count ? `${text}*${count}` : [])).join(';')

export const countChosen = (options: readonly AssemblyOption[]) => sum(options, ({ count }) => count)

/** Why the choice can't be saved for a line of `limit` units. */
export function findFault(
  options: readonly AssemblyOption[],
  { limit, isMultiple }: { limit: number; isMultiple: boolean },
) {
  const total = countChosen(options)
  if (total > limit) return 'tooMany'
  if (!total) return 'none'
  const canChooseMore = isMultiple || options.some(({ count }) => !count)
  return total < limit && canChooseMore ? 'tooFew' : undefined
}
