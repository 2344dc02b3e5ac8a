import type { ConvertibleSpec, SpecConversionGoods, SpecPriceGroup } from '@/common/api/warehouse'
import { sum } from '@/common/method/number'

export interface DraftSpec extends ConvertibleSpec {
  /** The new quantity. */
  _num: number
}

export interface DraftGroup extends SpecPriceGroup {
  items: DraftSpec[]
  /** It has failed the last check. */
  _warning: boolean
}

export interface DraftGoods extends SpecConversionGoods {
  specs: DraftGroup[]
}

/** `held`: the draft that this one replaces. What was typed in it stays, and the other specs follow the stock. */
export function toDraft(list: SpecConversionGoods[] | null, held: DraftGoods[] = []): DraftGoods[] {
  const typed = held
    .flatMap(({ specs }) => specs.flatMap(({ items }) => items))
    .filter(({ num, _num }) => _num !== Number(num))
  const toSpec = (spec: ConvertibleSpec) => {
    const { _num } = typed.find(({ specId }) => specId === spec.specId) ?? { _num: Number(spec.num) }
    return { ...spec, _num }
  }
  return (list ?? []).map((goods) => ({
    ...goods,
    specs: (goods.specs ?? []).map((group) => ({
      ...group,
      _warning: false,
      items: (group.items ?? []).map(toSpec),
    })),
  }))
}

/** Above 0: the group holds too many. Below: pieces are taken out and not yet put back. */
export const balanceOf = ({ items, total }: DraftGroup) => sum(items, ({ _num }) => _num) - total

export const findUnbalanced = (list: DraftGoods[]) =>
  list.flatMap(({ specs }) => specs).find((group) => group.items.length && balanceOf(group))

/** Every spec with its signed change. */
export const changesOf = (list: DraftGoods[]) =>
  list.flatMap(({ goodsId, specs }) =>
    specs.flatMap(({ items }) =>
      items.map(({ specId, num, _num }) => ({ goodsId, specId, num: _num - num })),
    ),
  )

export const countConverted = (list: DraftGoods[]) =>
  list.filter((goods) => changesOf([goods]).some(({ num }) => num)).length
