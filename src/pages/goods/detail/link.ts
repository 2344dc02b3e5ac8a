import type { SpecialOrderContext } from '@/common/api/cart'
import { decode } from '@/common/method/url'
import type { PageQuery } from '@/platform/pages'

/** The live room that a buyer came from, the shop for which it sells, and the coupon that was chosen there. */
export type LiveAttribution = Pick<SpecialOrderContext, 'foreignId' | 'scene' | 'offerId' | 'shop_id'>

const isPlain = (value: unknown) => typeof value === 'string' || typeof value === 'number'

/** Checkout obeys an address, a coupon and more in an order's context, and anybody can write a link. */
function readRoom(text: string): LiveAttribution | undefined {
  try {
    const room = JSON.parse(text)
    if (typeof room !== 'object') return undefined
    const { foreignId, scene, offerId } = room
    return {
      ...(isPlain(foreignId) && { foreignId }),
      ...(isPlain(scene) && { scene: String(scene) }),
      ...(isPlain(offerId) && { offerId }),
    }
  } catch {
    return undefined
  }
}

/** What the page's address asks for. A missing value is the empty text. */
export function readLink(query: PageQuery) {
  const read = (key: string) => decode(query[key] ?? '')
  /** "select": a manager picks goods for the shop; "resale": a listing for resale. */
  const action = read('action') || 'common'
  const review_key = read('review_key')
  const shop_id = read('shop_id')
  const room = readRoom(read('room'))
  const offerId = read('offerId')
  return {
    goods_id: read('goods_id'),
    shop_id,
    company_id: read('company_id'),
    crowd_id: read('crowd_id'),
    group_id: read('group_id'),
    gb_id: read('gb_id'),
    market_id: read('market_id'),
    action,
    /** Opens the preview of a goods that isn't on sale yet. */
    review_key,
    btnDisabled: !!(read('disabled') || action === 'select' || review_key),
    /** The goods is in the manager's shop already. */
    has_sync: read('has_sync') === '1',
    /** Its state there: 1 on sale, 0 or 2 not; -1: not told. */
    manage_state: ['0', '1', '2'].indexOf(read('manage_state')),
    room: room && { ...room, ...(shop_id && { shop_id }) },
    /** The coupon with which the buyer has set out. */
    offer: offerId ? { offerId } : undefined,
  }
}

export type DetailLink = ReturnType<typeof readLink>
