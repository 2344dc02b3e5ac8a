/*
 * Carries an express freight template, with its rules by region, to a form of typed text and back,
 * and checks it. The way of charging decides how the counts are converted and judged, while the
 * fees are converted by the same factor in both ways. `takenRegions` tells the rules apart by
 * identity, so it needs the very row that is in `special`, not a copy.
 */
import type { Id } from '@/common/api'
import type { ExpressTerms } from '@/common/api/freight'
import { firstFault } from '@/common/method/checks'
import type { FreightAmounts } from '@/common/store/types'
import { CHARGING, checkAmounts, FEN, toScreen, toWire } from './amounts'

export interface RuleRow extends FreightAmounts {
  region_id: Id[]
}

export interface ExpressForm extends Omit<ExpressTerms, 'special'> {
  special: RuleRow[]
}

/**
 * Made anew on each call, so that no two rules share a list of regions.
 */
export const newRule = (): RuleRow => ({
  region_id: [],
  num: '',
  carriage: '',
  num_added: '',
  carriage_added: '',
})

/** Without a template, a new one. */
export function toExpressForm(template?: Partial<ExpressTerms>): ExpressForm {
  // An empty type also falls back to pieces, so the lookup in `CHARGING` finds an entry.
  const type = template?.type || 'piece'
  const { factor } = CHARGING[type]
  const rules = template?.special?.map((rule) => ({
    region_id: rule.region_id ?? [],
    num: toScreen(rule.num, factor),
    num_added: toScreen(rule.num_added, factor),
    carriage: toScreen(rule.carriage, FEN),
    carriage_added: toScreen(rule.carriage_added, FEN),
  }))
  // A new template starts with one empty rule to fill in; a given one without rules stays without.
  return {
    name: template?.name ?? '',
    logistics_type: template?.logistics_type ?? 'EXPRESS',
    non_deliver: template?.non_deliver ?? [],
    calculate_type: template?.calculate_type || 'upward',
    type,
    special: template ? (rules ?? []) : [newRule()],
  }
}

/**
 * These are texts, so "0" counts as entered and an empty one doesn't.
 */
export const hasAmounts = ({ num, carriage, num_added, carriage_added }: RuleRow) =>
  [num, carriage, num_added, carriage_added].every(Boolean)

/** A rule was entered for the way of charging that held then. */
export const checkExpress = ({ name, type, special }: ExpressForm) =>
  firstFault([
    [name, '请输入模板名称'],
    [special.every((rule) => hasAmounts(rule) && rule.region_id.length), '请完善配送区域字段'],
  ]) ?? special.map((rule) => checkAmounts(rule, type)).find(Boolean)

/**
 * The factor is that of the type on saving: a typed "1" is sent as 1 by pieces and as 1000 by
 * weight, whichever type held when it was typed.
 */
export function toExpressTerms(form: ExpressForm): ExpressTerms {
  const { factor } = CHARGING[form.type]
  const special = form.special.map((rule) => ({
    region_id: rule.region_id,
    num: toWire(rule.num, factor),
    num_added: toWire(rule.num_added, factor),
    carriage: toWire(rule.carriage, FEN),
    carriage_added: toWire(rule.carriage_added, FEN),
  }))
  return { ...form, special }
}

/** The regions that a rule can't have; without a rule, those that can't go undelivered. */
export const takenRegions = ({ non_deliver, special }: ExpressForm, rule?: RuleRow) => [
  ...(rule ? non_deliver : []),
  ...special.flatMap((other) => (other === rule ? [] : other.region_id)),
]
