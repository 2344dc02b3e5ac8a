/*
 * Lets a shop keep its freight templates: express ones with rules by region, and store ones with
 * bands of distance and weight. Input is first read by the rules at the top, then checkRegions
 * looks at how the regions of an express template fit together, and owned confirms that an
 * existing template is the working shop's. Templates are changed in place in the lists of the
 * freight model, and goods refer to them by id, which is why one in use can't be deleted.
 */
import type { FeeBand, FreightRule } from '@/common/api/freight'
import {
  type Area,
  endpoint,
  flag,
  id,
  json,
  listOf,
  oneOf,
  optional,
  Refusal,
  type Rule,
  text,
} from '../../endpoint'
import {
  boundGoodsIds,
  expressTemplates,
  findExpressTemplate,
  findStoreTemplate,
  storeTemplates,
} from '../../model/freight'
import { nextId } from '../../model/ids'
import type { Shopper } from '../../model/purchases'
import { findShop } from '../../model/shops'
import { regionTree } from '../../regions'
import { workingShop } from '../shelf/records'

/** Fen, grams, metres and pieces are whole and never below 0. */
const whole = id()

/**
 * Builds a new object from the five known fields, so anything else in the sent row is dropped.
 */
const rule: Rule<FreightRule> = {
  read(value) {
    const row = json<Record<string, unknown>>().read(value)
    return {
      region_id: listOf(id()).read(row.region_id),
      num: whole.read(row.num),
      carriage: whole.read(row.carriage),
      num_added: whole.read(row.num_added),
      carriage_added: whole.read(row.carriage_added),
    }
  },
}

const bands: Rule<FeeBand[]> = {
  read(value) {
    const read = listOf(json<Record<string, unknown>>())
      .read(value)
      .map((band) => ({
        rangeMin: whole.read(band.rangeMin),
        rangeMax: whole.read(band.rangeMax),
        fee: whole.read(band.fee),
      }))
    // A band must have some width and start where the one before it ends. The first has no
    // predecessor and is compared with itself, so it may start anywhere. 0–3000 then 3000–10000
    // passes; 0–3000 then 4000–10000 fails. An empty list passes.
    const isSound = ({ rangeMin, rangeMax }: FeeBand, at: number) =>
      rangeMin < rangeMax && rangeMin === (read[at - 1]?.rangeMax ?? rangeMin)
    if (!read.every(isSound)) throw '区间不连贯'
    return read
  },
}

const name = text(/^.{1,30}$/)
/**
 * Shared by create and update, so both accept the same terms.
 */
const expressTerms = {
  name,
  logistics_type: oneOf('EXPRESS'),
  type: oneOf('piece', 'weight'),
  calculate_type: text(),
  non_deliver: listOf(id()),
  special: listOf(rule),
}
const storeTerms = { name, basePrice: whole, distance: bands, weight: bands }

/** No city has two rules, or a rule and no delivery. */
function checkRegions({ non_deliver, special }: { non_deliver: number[]; special: FreightRule[] }) {
  if (special.some(({ region_id }) => !region_id.length)) throw new Refusal(400, '请选择配送区域')
  // Provinces are replaced by their cities, so a province in one place and one of its cities in
  // another show up as duplicates. An id that isn't a province in the tree stands for itself. Ids
  // are compared as texts because the tree and the input may hold them as different types.
  const cities = [...non_deliver, ...special.flatMap(({ region_id }) => region_id)].flatMap((region) => {
    const province = regionTree.find(({ d }) => String(d) === String(region))
    return province?.c?.map(({ d }) => String(d)) ?? String(region)
  })
  if (new Set(cities).size < cities.length) throw new Refusal(400, '配送区域不能重复')
}

/**
 * Hands the template back, so a lookup can be wrapped in it and its result used at once.
 */
export function owned<Template extends { shopId: number }>(call: Shopper, template: Template): Template {
  if (template.shopId !== workingShop(call).shop_id) throw new Refusal(403, '无权操作该运费模板')
  return template
}

export const endpoints: Area = {
  'GET /api/express/template/list': endpoint({
    params: { query_company: optional(flag()) },
    answer(call) {
      // Without query_company the second entry is no shop id and matches no template.
      const owners = [workingShop(call).shop_id, call.params.query_company && findShop(call).shop_id]
      return expressTemplates(call)
        .filter(({ shopId }) => owners.includes(shopId))
        .map(({ id, name, type }) => ({ tpl_id: id, name, type, num: boundGoodsIds(call, id).length }))
    },
  }),
  'GET /api/express/template/detail': endpoint({
    params: { tpl_id: id() },
    answer(call) {
      const { id: tpl_id, shopId: _, ...terms } = owned(call, findExpressTemplate(call, call.params.tpl_id))
      return { tpl_id, ...terms }
    },
  }),
  'POST /api/express/template/create': endpoint({
    params: expressTerms,
    answer(call) {
      checkRegions(call.params)
      expressTemplates(call).push({ ...call.params, shopId: workingShop(call).shop_id, id: nextId(call) })
    },
  }),
  'POST /api/express/template/update': endpoint({
    params: { ...expressTerms, tpl_id: id() },
    answer(call) {
      const { tpl_id, ...terms } = call.params
      const template = owned(call, findExpressTemplate(call, tpl_id))
      // The numbers in the rules mean pieces or grams depending on the type, so a new type would
      // give the stored steps another meaning.
      if (terms.type !== template.type) throw new Refusal(400, '计费方式不能修改')
      checkRegions(terms)
      // Changing the stored object keeps its id and shop, so goods bound to it follow the new
      // terms at once. tpl_id was split off above to keep it from being stored as a term.
      Object.assign(template, terms)
    },
  }),
  'POST /api/express/template/delete': endpoint({
    params: { tpl_id: id() },
    answer(call) {
      const { tpl_id } = call.params
      // One endpoint deletes both kinds, so the list that holds the id decides the kind. An id
      // found in neither goes to the express lookup.
      const isStore = storeTemplates(call).some(({ id }) => id === tpl_id)
      const templates: object[] = isStore ? storeTemplates(call) : expressTemplates(call)
      const template = owned(call, (isStore ? findStoreTemplate : findExpressTemplate)(call, tpl_id))
      if (boundGoodsIds(call, tpl_id).length) throw new Refusal(1, '有关联商品，无法删除')
      // indexOf compares by identity, so this relies on the lookup returning the stored object
      // itself, not a copy.
      templates.splice(templates.indexOf(template), 1)
    },
  }),
  'GET /api/store/template/list': endpoint({
    answer(call) {
      const { shop_id } = workingShop(call)
      return storeTemplates(call)
        .filter(({ shopId }) => shopId === shop_id)
        .map(({ id, name }) => ({ tplId: id, name, num: boundGoodsIds(call, id).length }))
    },
  }),
  'GET /api/store/template/detail': endpoint({
    params: { tplId: id() },
    answer(call) {
      const { id: tplId, shopId: _, ...terms } = owned(call, findStoreTemplate(call, call.params.tplId))
      return { tplId, ...terms }
    },
  }),
  'POST /api/store/template/create': endpoint({
    params: storeTerms,
    answer(call) {
      storeTemplates(call).push({ ...call.params, shopId: workingShop(call).shop_id, id: nextId(call) })
    },
  }),
  'POST /api/store/template/update': endpoint({
    params: { ...storeTerms, tplId: id() },
    answer(call) {
      const { tplId, ...terms } = call.params
      // owned runs before Object.assign, so a template of another shop is refused while still
      // unchanged.
      Object.assign(owned(call, findStoreTemplate(call, tplId)), terms)
    },
  }),
}
