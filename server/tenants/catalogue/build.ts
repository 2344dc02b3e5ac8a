import type { CompanyType } from '@/common/api/home'
import { banner, square } from '../../media'
import type { Category } from '../../model/categories'
import type { Goods, Spec } from '../../model/goods'
import type { Tenant } from '../tenant'
import { labelled, pictureOf } from './looks'
import { SAMPLES, type Sample, TRAITS } from './samples'
import { buildSchedule } from './schedule'

/** The names of the specs, or the options of each property that they are combined of. */
type Specs = string[] | Record<string, string[]>

/**
 * A goods in short. Its look is what its pictures show, as `drawThing` reads it. The prices are in yuan: one for
 * all specs or one for each, begun anew when they run out.
 */
type Row = [name: string, look: string, prices: number | number[], specs: Specs, sample?: Sample]

export interface Catalogue {
  /** Goods by category; a category is written as its name, a blank and its icon. */
  shelves: Record<string, Row[]>
  /** The second and third level, where a company has them. The third is named by a word of its goods' names. */
  branches?: Record<string, Record<string, string[]>>
  /** The categories whose goods are made when they are ordered. */
  fresh?: string[]
  /** The warehouses that categories leave, where that isn't the company's own. */
  warehouses?: Record<string, string>
}

const GRAMS = { kg: 1000, g: 1, 斤: 500, L: 1000, ml: 1 }

/** In grams, as the names tell it; else half a kilo. */
function weigh(names: string) {
  const [, amount, unit, packs = 1] = /([\d.]+)(kg|g|斤|L|ml)(?:×(\d+))?/.exec(names) ?? []
  return unit ? Number(amount) * GRAMS[unit as keyof typeof GRAMS] * Number(packs) : 500
}

const TAGS = [
  { id: 1, code: 'hot', name: '热卖' },
  undefined,
  { id: 3, code: 'own', name: '自营' },
  { id: 2, code: 'new', name: '新品' },
  undefined,
]

function buildSpecs(goodsId: number, [name, , , given]: Row, look: string, prices: number[]): Spec[] {
  const isList = Array.isArray(given)
  const combinations = (isList ? [given] : Object.values(given)).reduce<string[][]>(
    (made, options) => made.flatMap((before) => options.map((option) => [...before, option])),
    [[]],
  )
  return combinations.map((options, at) => {
    const price = Math.round((prices[at % prices.length] ?? 0) * 100)
    return {
      id: goodsId * 10 + at,
      name: options.join(';'),
      price,
      // Not every goods has a list price.
      originPrice: goodsId % 4 === 1 ? 0 : Math.round((price * 1.25) / 100) * 100,
      profit: Math.round(price * 0.08),
      picture: pictureOf(look, options.join(';')),
      weight: weigh(`${options} ${name}`),
      ...(!isList && { options }),
    }
  })
}

function buildGoods(id: number, shopId: number, categoryId: number, row: Row): Goods {
  const [name, shown, given, specs, sample] = row
  const look = labelled(shown, name)
  const prices = [given].flat()
  const tag = sample ? undefined : TAGS[id % TAGS.length]
  const goods: Goods = {
    id,
    shopId,
    categoryId,
    name,
    tag,
    type: tag?.code,
    summary: `${name.split(' ')[0]}，品质保证，七天无理由退换。`,
    pictures: [0, 1, 2].map((view) => square(look, view)),
    detailPictures: [3, 4].map((view) => square(look, view)),
    freight: (prices[0] ?? 0) < 39 ? 600 : 0,
    isOnSale: true,
    soldBefore: ((id * 7919) % 9000) + 36,
    specs: buildSpecs(id, row, look, prices),
    properties: Array.isArray(specs) ? undefined : Object.keys(specs),
  }
  return { ...goods, ...(sample && TRAITS[sample]?.(goods, look)) }
}

/** A category of the first level and those below it; the last is for the goods that no word names. */
function buildBranch(id: number, title: string, rows: Row[], below?: Record<string, string[]>): Category[] {
  const [name = '', icon = ''] = title.split(' ')
  const top = { id, name, parentId: 0, icon: square(icon) }
  if (!below) return [top]
  const iconOf = (word = '') => square(rows.find(([goods]) => goods.includes(word))?.[1] ?? icon)
  const lower = Object.entries(below).flatMap(([name, words], at) => {
    const parentId = id + (at + 1) * 10
    const thirds = words.map((name, at) => ({ id: parentId + at + 1, name, parentId, icon: iconOf(name) }))
    return [{ id: parentId, name, parentId: id, icon: iconOf(words[0]) }, ...thirds]
  })
  const looks = rows.slice(0, 3).map(([, look]) => look)
  const rest = { id: id + 90, name: '更多好物', parentId: id, icon: square(icon, 1) }
  return [{ ...top, banner: banner(looks, name, '当季精选 产地直发') }, ...lower, rest]
}

const isThirdLevel = ({ id }: Category) => id % 10 > 0

/** The goods of the company whose id is `first`. The plain ones are counted from ten times that. */
export function buildCatalogue(
  { shelves, branches, fresh, warehouses }: Catalogue,
  first: number,
  purpose: CompanyType,
): Pick<Tenant, 'categories' | 'goods' | 'stock' | 'schedule'> {
  const hasLevels = purpose === 'commission' || purpose === 'live'
  const categories: Category[] = []
  const goods: Goods[] = []
  let plainId = first * 10
  for (const [at, [title, rows]] of Object.entries(shelves).entries()) {
    const below = hasLevels ? (branches?.[title.split(' ')[0] ?? ''] ?? {}) : undefined
    const branch = buildBranch((at + 1) * 100, title, rows, below)
    categories.push(...branch)
    for (const row of rows) {
      const [name, , , , sample] = row
      const category = branch.find((one) => isThirdLevel(one) && name.includes(one.name)) ?? branch.at(-1)
      const made = buildGoods(
        sample ? first * 10 + SAMPLES[sample] : plainId++,
        first + 1,
        category?.id ?? 0,
        row,
      )
      if (fresh?.includes(branch[0]?.name ?? '')) made.isFresh = true
      made.warehouse = warehouses?.[branch[0]?.name ?? '']
      const isOfOnePool = purpose === 'dealer' && sample === 'otherPool'
      goods.push(isOfOnePool ? { ...made, poolId: 502, stockType: 'cloud' } : made)
    }
  }
  goods.sort((one, other) => one.id - other.id)

  const find = (sample: Sample) => goods.find(({ id }) => id === first * 10 + SAMPLES[sample])
  const gone = [...(find('soldOut')?.specs ?? []), find('properties')?.specs[4]]
  const specs = goods.flatMap(({ specs }) => specs)
  const stock = Object.fromEntries(
    specs.map((spec) => [spec.id, gone.includes(spec) ? 0 : 20 + ((spec.id * 31) % 380)]),
  )
  return { categories, goods, stock, schedule: (start) => buildSchedule({ first, purpose, find }, start) }
}
