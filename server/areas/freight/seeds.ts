/*
 * Gives the first two shops of a newly opened place two express templates and one store template
 * each. Near, far and unreachable provinces don't overlap, as checkRegions demands of templates
 * sent by users.
 */
import { expressTemplates, storeTemplates } from '../../model/freight'
import { shops } from '../../model/shops'
import { worldOpened } from '../../model/signal'
import { regionTree } from '../../regions'

const regionsWhere = (test: (name: string) => boolean) =>
  regionTree.filter(({ l }) => test(l)).map(({ d }) => Number(d))

const NEAR = /上海|江苏|浙江|安徽/
const OUT_OF_REACH = /香港|澳门|台湾/

/** The first two shops have templates, numbered from their own id: 300201 by count, 300202 by weight, 300203 a store's. */
worldOpened.listen((place) => {
  // Several templates share these arrays, so a template's regions must be replaced as a whole, as
  // the update endpoint does, and not altered in place.
  const near = regionsWhere((name) => NEAR.test(name))
  const far = regionsWhere((name) => !NEAR.test(name) && !OUT_OF_REACH.test(name))
  for (const { shop_id: shopId } of shops(place).slice(0, 2)) {
    const non_deliver = regionsWhere((name) => OUT_OF_REACH.test(name))
    const usual = { shopId, logistics_type: 'EXPRESS', calculate_type: 'upward', non_deliver } as const
    // The step is 1 piece or 1000 grams. Under the far rule 2500 grams cost 1000 + 2 * 500 = 2000.
    const rules = (step: number) => [
      { region_id: near, num: step, carriage: 600, num_added: step, carriage_added: 200 },
      { region_id: far, num: step, carriage: 1000, num_added: step, carriage_added: 500 },
    ]
    expressTemplates(place).push(
      { ...usual, id: shopId * 100 + 1, name: '普通快递', type: 'piece', special: rules(1) },
      { ...usual, id: shopId * 100 + 2, name: '大件按重量', type: 'weight', special: rules(1000) },
    )
    storeTemplates(place).push({
      id: shopId * 100 + 3,
      shopId,
      name: '同城配送',
      basePrice: 400,
      distance: [
        { rangeMin: 0, rangeMax: 3000, fee: 0 },
        { rangeMin: 3000, rangeMax: 10_000, fee: 300 },
      ],
      weight: [{ rangeMin: 5000, rangeMax: 20_000, fee: 200 }],
    })
  }
})
