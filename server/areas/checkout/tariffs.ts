import type { AddressRecord } from '@/common/api/address'
import { sum } from '../../model/amounts'
import {
  carriageIn,
  deliversTo,
  expressFee,
  findExpressTemplate,
  findStoreTemplate,
  storeFee,
} from '../../model/freight'
import { findSpec } from '../../model/goods'
import type { Delivery } from '../../model/orders'
import { regionIds } from '../address'
import type { Line } from './lines'
import type { OrderRequest } from './request'

const METRES_A_DEGREE = 111_000

type Spot = Pick<AddressRecord, 'latitude' | 'longitude'> | null | undefined

/** As the crow flies; nothing where a place isn't on the map. */
function metresBetween(one: Spot, other: Spot) {
  const latitude = Number(one?.latitude)
  const north = latitude - Number(other?.latitude)
  const east = (Number(one?.longitude) - Number(other?.longitude)) * Math.cos((latitude * Math.PI) / 180)
  return Math.hypot(north, east) * METRES_A_DEGREE || 0
}

function regionsOf(address?: AddressRecord) {
  const ids = address && regionIds(address)
  return [ids?.province_id, ids?.city_id]
}

/** The template by which a line travels this way, if it has one. */
export function templateOf({ call, shop }: OrderRequest, { way }: Delivery, { goods }: Line) {
  const { expressTplId, storeTplId } = carriageIn(call, shop.shop_id, goods)
  if (way === 'express') return expressTplId
  if (way === 'store') return storeTplId
}

/** The lines of one template are one load; the templates' fees add up. */
export function freightByTemplates(request: OrderRequest, delivery: Delivery, lines: Line[]) {
  const { call, shop } = request
  const { way, address } = delivery
  const tplIds = new Set(lines.flatMap((line) => templateOf(request, delivery, line) ?? []))
  return sum([...tplIds], (tplId) => {
    const own = lines.filter((line) => templateOf(request, delivery, line) === tplId)
    const load = {
      pieces: sum(own, ({ bought }) => bought),
      grams: sum(own, ({ bought, item }) => bought * (findSpec(call, item.specId).spec.weight ?? 0)),
    }
    return way === 'store'
      ? storeFee(findStoreTemplate(call, tplId), load, metresBetween(shop.address, address))
      : expressFee(findExpressTemplate(call, tplId), load, regionsOf(address))
  })
}

/** The first line whose template doesn't deliver to the address. */
export const findUndelivered = (request: OrderRequest, delivery: Delivery, lines: Line[]) =>
  lines.find((line) => {
    const tplId = delivery.way === 'express' && templateOf(request, delivery, line)
    return tplId && !deliversTo(findExpressTemplate(request.call, tplId), regionsOf(delivery.address))
  })
