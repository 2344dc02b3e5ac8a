/*
 * Gives a newly opened dealer place a warehouse history: shifts, a spec conversion and a returned
 * pick-up. The listener runs the ordinary warehouse and after-sale functions inside ago, which
 * dates each event in the past. The steps go from oldest to newest because later ones use stock
 * that earlier ones brought in.
 */
import { ago, DAY } from '../../model/clock'
import { allGoods } from '../../model/goods'
import { worldOpened } from '../../model/signal'
import type { Place } from '../../world'
import { fileAfterSale, worthOfClaims } from '../afterSale/filing'
import { sendBack, takeStep } from '../afterSale/steps'
import { plantOrder } from '../order/seeds'
import { convertSpecs } from './conversions'
import { shiftStock } from './shifts'

const POOL = 501

/** A piece of a pick-up goes back into the cloud warehouse. */
function returnPickUp(place: Place) {
  const order = ago(place, 24 * DAY, () =>
    plantOrder(place, { kind: 'agent', state: 'completed', shop: 1, poolId: POOL }, 99),
  )
  // One piece of the order's last line is claimed.
  const claims = order.lines.slice(-1).map(({ id }) => ({ lineId: id, count: 1 }))
  ago(place, 20 * DAY, () => {
    const sale = fileAfterSale(place, order, {
      id: order.id,
      type: 'returned',
      claims,
      amount: worthOfClaims(order, claims),
      isReceived: true,
      reason: '商品与描述不符合',
      describe: '',
      phone: order.delivery.address?.phone ?? '',
      pictures: [],
    })
    // The request is taken through its steps in order, from approval to repayment, all dated four
    // days after the pick-up.
    takeStep(place, sale, 'approve')
    sendBack(place, sale, { carrier: '中通快递', no: '731020990418' })
    takeStep(place, sale, 'accept')
    takeStep(place, sale, 'payBack')
  })
}

// The main dealer holds shades of one price to convert, and specs with level rules to pick up.
worldOpened.listen((place) => {
  if (place.tenant.config.app?.purpose !== 'dealer') return
  const shades = allGoods(place).find(({ name }) => name === '丝绒哑光口红')?.specs ?? []
  const ruled = allGoods(place).flatMap(({ specs }) => specs.filter(({ levelRules }) => levelRules))
  const [first, second] = shades
  if (!first || !second) return
  // convertSpecs groups by price. With different prices the -4 and 4 below would fall into
  // separate groups, and each would be refused for not adding up to zero.
  for (const shade of shades) shade.price = first.price
  const bring = (days: number, specs: typeof shades, count: number, senderId?: number, receiverId = 2001) => {
    const items = specs.map(({ id }) => ({ specId: id, count }))
    ago(place, days * DAY, () => shiftStock(place, { senderId, receiverId, poolId: POOL, items }))
  }
  // The order keeps every sender in stock: 2004 gets 60 of each shade before giving 36 to 2001,
  // who passes 6 on to 2011. Of those shifts 30 remain, and the conversion makes them 26 of the
  // first shade and 34 of the second.
  bring(80, ruled, 96)
  bring(70, shades, 60, undefined, 2004)
  bring(45, shades, 36, 2004)
  bring(12, shades, 6, 2001, 2011)
  const changes = [
    { specId: first.id, num: -4 },
    { specId: second.id, num: 4 },
  ]
  ago(place, 5 * DAY, () => convertSpecs({ ...place, userId: 2001 }, changes))
  returnPickUp(place)
})
