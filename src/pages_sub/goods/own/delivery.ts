/*
 * Names the delivery ways of goods, fills in their settings and checks that templates are chosen
 * where needed.
 */
import type { DeliveryWays } from '@/common/api/shelf/own'
import type { Check } from '@/common/method/checks'

export const WAY_NAMES = {
  logisticsExpress: '物流配送',
  logisticsStore: '门店配送',
  logisticsSelfTake: '自提',
} as const

/**
 * Self pick-up is absent, as it has no template.
 */
export const TEMPLATE_WAYS = [
  { way: 'logisticsExpress', template: 'expressTplId', prompt: '请选择运费模板' },
  { way: 'logisticsStore', template: 'shopTplId', prompt: '请选择门店模板' },
] as const
export type TemplateWay = (typeof TEMPLATE_WAYS)[number]

/**
 * Copies only the delivery fields; missing ways become 0, off, and missing templates an empty
 * string.
 */
export const waysOf = (goods: Partial<DeliveryWays>): DeliveryWays => ({
  logisticsExpress: goods.logisticsExpress ?? 0,
  expressTplId: goods.expressTplId ?? '',
  logisticsStore: goods.logisticsStore ?? 0,
  shopTplId: goods.shopTplId ?? '',
  logisticsSelfTake: goods.logisticsSelfTake ?? 0,
})

/**
 * Express and pick-up give "物流配送/自提"; with none on, the text is empty.
 */
export const waysText = (ways: Partial<DeliveryWays>) =>
  Object.entries(WAY_NAMES)
    .flatMap(([way, name]) => (ways[way as keyof typeof WAY_NAMES] ? name : []))
    .join('/')

/**
 * A way that is off passes without a template.
 */
export const templateCheck = (ways: DeliveryWays, { way, template, prompt }: TemplateWay): Check => [
  !ways[way] || ways[template],
  prompt,
]
