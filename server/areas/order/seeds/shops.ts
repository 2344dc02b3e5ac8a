/*
 * Lists the orders planted for a company whose app isn't a dealer's, each under the number that
 * its id is built from. A seed's state is where the ordinary steps stop; its `also` then takes the
 * order further or adds what those steps can't. Number 6, for instance, is brought to `toShip` and
 * only then cancelled. The helpers before the list are such callbacks: some are made with
 * arguments, such as a place in a team or another order's number, and others are passed as they
 * are.
 */
import { square } from '../../../media'
import { formTeam, placesLeft, teamOfOrder } from '../../../model/groups'
import { cancelOrder, type Order } from '../../../model/orders'
import type { Place } from '../../../world'
import { STRANGERS } from '../../activity/group'
import { assignCourier } from '../couriers'
import { sendParcel } from '../parcels'
import { type Seed, type Seeds, seedId } from './seed'

/** Others fill its team, and it takes this place there: in an over-group, the even ones are drawn. */
const formed =
  (at: number, isOffered = false): Seed['also'] =>
  (place, order) => {
    const team = teamOfOrder(place, order)
    if (!team) return
    // The strangers are doubled to fill larger teams and then cut to the places left. They are
    // cloned because the list is shared.
    const others = structuredClone([...STRANGERS, ...STRANGERS].slice(0, placesLeft(team)))
    // Places count from 0, and the members already there move to `at`: seeds 34 and 35 stand at 0
    // and 2, seed 36 at 1. The team has to be full before it is formed.
    team.members = [...others.slice(0, at), ...team.members, ...others.slice(at)]
    formTeam(place, team)
    // While the order waits, its buyer may resell it only if this is false, but may keep it either
    // way.
    if (order.notes.resale) order.notes.resale.isOffered = isOffered
  }

const relatedTo =
  (number: number): Seed['also'] =>
  (place, { notes }) => {
    // The link goes one way, so 11 and 12 each name the other. The id is computed from the number,
    // so the other order needn't exist yet.
    notes.relatedIds = [seedId(place, number)]
  }

function inParcels(place: Place, order: Order) {
  // Each line goes whole into a parcel of its own: the two plain lines, of one and two pieces,
  // make two parcels.
  for (const { id, count } of order.lines) sendParcel(place, order, { lines: [{ lineId: id, count }] })
}

function useCard(_: Place, { lines: [card] }: Order) {
  const [first] = card?.notes.parts ?? []
  // A part counts as a service with uses only once `used` is set. One of 10 uses would then have 7
  // left on a single standing card.
  if (first) first.used = 3
}

const till = { source: 'till' as const }
/**
 * Last digits, to which the company's id is added when the order is placed.
 */
const GUIDES = [4, 6]

/** What the main user has bought from the shop of user 4, and what the main user's team has. */
export const SHOP_ORDERS: Seeds = {
  1: { state: 'unpaid', discount: 500, remark: '请在工作日送货' },
  2: {
    state: 'toShip',
    discount: 1000,
    lines: [{ shipsInDays: 15, marketType: 'pre_sell' }, { present: 1 }],
  },
  3: { state: 'shipped', remark: '放前台即可' },
  4: { state: 'completed' },
  5: { state: 'completed', fromBalance: 2000, notes: { reviews: 1 } },
  6: { state: 'toShip', also: (place, order) => cancelOrder(place, order) },
  7: { state: 'expired' },
  8: { state: 'toShip', also: inParcels },
  9: { state: 'toShip', also: (place, order) => sendParcel(place, order, { isStuck: true }) },
  10: {
    state: 'toShip',
    sample: 'crossBorder',
    notes: { source: 'live', hasSecurityCodes: true },
  },
  11: { state: 'toShip', also: relatedTo(12) },
  12: { state: 'toShip', lines: [{ present: 2 }], also: relatedTo(11) },
  13: {
    state: 'shipped',
    way: 'offlineDelivery',
    channel: 'offline',
    notes: { vouchers: [square('receipt')] },
  },
  14: { state: 'completed', notes: { source: 'imported' } },
  15: { state: 'completed', sample: 'combined' },

  20: { state: 'toShip', way: 'selfTake', remark: '下班后来取' },
  21: { state: 'completed', way: 'selfTake' },
  22: { state: 'toShip', way: 'store' },
  23: {
    state: 'toShip',
    way: 'store',
    notes: { isDeliveryConfirmed: true },
    // The notes already mark the delivery as confirmed, which the right to assign a courier asks
    // for.
    also: (place, order) => assignCourier(place, order, { uId: 0, type: 'dada' }),
  },
  24: { state: 'shipped', way: 'none', sample: 'virtual' },
  25: { state: 'completed', way: 'none', sample: 'course' },
  26: { state: 'completed', way: 'none', sample: 'virtual', lines: [{ virtualType: 4, contentIds: [1] }] },

  30: { state: 'waiting', kind: 'group', sample: 'group' },
  31: { state: 'waiting', kind: 'group', sample: 'group', also: formed(1) },
  // Its activity is over, so it fails at once.
  32: { state: 'waiting', kind: 'group', sample: 'groupOver' },
  33: { state: 'waiting', kind: 'over_group', sample: 'overGroup' },
  34: { state: 'waiting', kind: 'over_group', sample: 'overGroupOver', also: formed(0) },
  35: { state: 'waiting', kind: 'over_group', sample: 'overGroupOver', also: formed(2, true) },
  36: { state: 'waiting', kind: 'over_group', sample: 'overGroupOver', also: formed(1) },
  37: { state: 'waiting', kind: 'crowd', sample: 'crowd' },
  38: { state: 'shipped', kind: 'crowd', sample: 'crowdWon' },
  39: { state: 'failed', kind: 'crowd', sample: 'crowdLost' },

  40: { state: 'unpaid', way: 'none', notes: till, guides: GUIDES },
  41: { state: 'completed', way: 'none', notes: till, guides: GUIDES, channel: 'zjScanWxPay' },
  42: { state: 'completed', way: 'none', notes: till, guides: GUIDES, isOnCredit: true, remark: '月底结账' },
  43: { state: 'shipped', way: 'none', sample: 'card', notes: till, guides: GUIDES, also: useCard },

  50: { state: 'toShip', buyer: 7 },
  51: { state: 'shipped', buyer: 3 },
  52: { state: 'completed', buyer: 7 },
}
