/*
 * Converts freight amounts between the numbers that travel and the text that is typed, and checks
 * the four amounts of one rule. The express and the store form share the conversions, and
 * `CHARGING` gives the factor and the wording for each way of charging.
 */
import type { ChargingType } from '@/common/api/freight'
import { firstFault } from '@/common/method/checks'
import { testMoney, testNumber, testSanwei } from '@/common/method/tests'
import type { FreightAmounts } from '@/common/store/types'

declare module '@/platform/events' {
  interface AppEvents {
    /** The amounts of the rule at this place have been entered. */
    freightAmounts: [at: number, amounts: FreightAmounts]
  }
}

/**
 * Floating point makes 1.005 * 1000 slightly less than 1005; rounding to twelve digits gives 1005
 * again.
 */
const exact = (value: number) => Number(value.toPrecision(12))

export const FEN = 100
/** Grams in a kilogram, metres in a kilometre. */
export const KILO = 1000

/**
 * Zero is an amount and shows as "0"; a missing one leaves the field empty.
 */
export const toScreen = (value: number | null | undefined, factor: number) =>
  value === undefined || value === null ? '' : String(exact(value / factor))
/**
 * Empty text becomes 0 and malformed text NaN, so the checks have to come first.
 */
export const toWire = (typed: string, factor: number) => exact(Number(typed) * factor)

export const CHARGING = {
  piece: { name: '按件数', unit: '件', first: '首件个数', further: '续件个数', factor: 1 },
  weight: { name: '按重量', unit: 'kg', first: '首重重量', further: '续重重量', factor: KILO },
} satisfies Record<ChargingType, object>

export function checkAmounts(
  { num, carriage, num_added, carriage_added }: FreightAmounts,
  type: ChargingType,
) {
  const { first, further } = CHARGING[type]
  // Weights may have decimals, pieces may not.
  const [isMeasure, notMeasure] =
    type === 'weight' ? [testSanwei, '必须是正数，有效小数最多3位'] : [testNumber, '请输入整数']
  return firstFault([
    [num, `请输入${first}`],
    [isMeasure(num), notMeasure],
    [carriage, '请输入运费金额'],
    [testMoney(carriage), '请输入正确的金额格式'],
    [num_added, `请输入${further}`],
    [isMeasure(num_added), notMeasure],
    [carriage_added, '请输入续费金额'],
    [testMoney(carriage_added), '请输入正确的金额格式'],
  ])
}
