/*
 * Turns what pages report into tracking records ready for upload. A record is stamped with the
 * server's time, filled in from the shop, the tenant's settings and its neighbour in the queue,
 * and then picked by the areas that the tenant has switched on. No state is held here: the queue
 * belongs to the caller, and its records are changed in place.
 */
import type { CompanyType, HomeConfig } from '../api/home'
import type { ShopRecord } from '../api/shop'
import { serverDate, serverNow } from '../clock'
import { readInstant } from '../method/instant'
import { getFoDateTime } from '../method/time'

/** What the user looked at or tapped. */
export interface TrackRecord {
  ct?: string
  dt?: string
  et?: string
  action?: string
  i_val?: number | string
  s_val?: string
  goods_id?: number | string
  goods_name?: string
  spec_id?: number | string
  order_id?: number | string
  success?: unknown
  activity?: string
  activity_id?: number | string
  custom_page_id?: number | string
  loc_x?: number
  loc_y?: number
  pos?: number
  out_channel?: string
  out_channel_id?: string
  ext_json?: string
  user_id?: number | string
  user_name?: string
  shop_id?: number | string
  trackDataType?: string
  [key: string]: unknown
}

export interface QueuedRecord extends TrackRecord {
  time: string
  lt: 'c'
}

/** Where the records were made. */
export interface Surroundings {
  shop: ShopRecord | null
  homeConfig: HomeConfig | null
  companyType: CompanyType | ''
}

const ROLES: Partial<Record<CompanyType | '', string>> = {
  social_mall: 'center',
  commission: 'commission',
  dealer: 'sale',
  agent: 'shop',
}

/**
 * For a time string without fractions the result is whole: 10:00:00 read at 10:00:42.9 gives 42.
 */
function secondsSince(time: string): number {
  return Math.floor(serverNow() / 1000) - readInstant(time) / 1000
}

export const stamp = (data: TrackRecord): QueuedRecord => ({
  ...data,
  time: getFoDateTime(serverDate()),
  lt: 'c',
})

/**
 * A falsy word, 0 included, becomes 'null', so the number of parts stays the same.
 */
const join = (...words: unknown[]) => words.map((word) => word || 'null').join('_')

/** Adds to the queued records what only shows later: their surroundings, their dwell time, their order. */
export function enrich(queue: QueuedRecord[], { shop, homeConfig, companyType }: Surroundings) {
  queue.forEach((record, index) => {
    if (!record.shop_id && shop) Object.assign(record, { shop_id: shop.shop_id, shop_name: shop.name })
    if (homeConfig?.templateId) record.shop_template_id ??= homeConfig.templateId
    record.at ||= ROLES[companyType]
    // Zero marks a view whose dwell time is still open. Once a second has passed the value is no
    // longer 0, so a later run over the same queue leaves it as it is.
    if (isView(record) && record.i_val === 0) record.i_val = secondsSince(record.time)
    const { lt, at, ct, dt, et, action } = record
    record.event_id = join(lt, at, ct, dt, et || 'empty', action)
    record.rtm = record.time
    const previous = queue[index - 1]
    // The first record has no neighbour to name; a source that it got in an earlier run stays.
    if (!previous) return
    record.source = join(previous.ct, previous.dt, previous.et)
    if (previous.custom_page_id) {
      record.custom_source = join(previous.ct, previous.custom_page_id, previous.et)
    }
  })
}

const isView = ({ action, custom_page_id }: TrackRecord) =>
  action === 'enter' || action === 'watch' || !!custom_page_id

/** The areas whose records the tenant wants; "*" stands for all. */
function radarKeys(homeConfig: HomeConfig | null): string[] {
  return (homeConfig?.config?.moduleControl ?? [])
    .filter(({ on, config }) => on && config.term === 'client' && config.moduleKey.startsWith('radar'))
    .map(({ config: { moduleKey } }) => moduleKey.slice(moduleKey.indexOf('.') + 1))
}

/** The records that may leave the device; nothing when the tenant collects none at all. */
export function selectWanted(
  queue: QueuedRecord[],
  homeConfig: HomeConfig | null,
): QueuedRecord[] | undefined {
  const keys = radarKeys(homeConfig)
  // Undefined says that no area is collected at all, while an empty array says that no waiting
  // record belongs to a collected one.
  if (!keys.length) return undefined
  return keys.includes('*') ? queue : queue.filter(({ ct }) => keys.includes(ct ?? ''))
}
