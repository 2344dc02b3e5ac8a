/*
 * Collects tracking records in a queue and sends them in batches to a log host. A call first
 * enriches the records that wait, then stamps and queues its own; a batch goes out on "post" or
 * once the queue grows past its limit. Place and user details are merged in only at sending, and
 * those missing then keep their last values. Watching elements stands apart: it calls back and
 * queues nothing itself.
 */
import { platform } from '@/platform'
import { chosenTestLine } from '../config'
import { getUdid } from '../method/text'
import type { Services } from '../services'
import { rememberForUser } from '../store/memory'
import { enrich, type QueuedRecord, selectWanted, stamp, type TrackRecord } from './records'
import { placeRecord } from './trackType'

interface ExposeOptions {
  cssSelector: string
  /** The element that holds the watched ones. */
  self: Element | null | undefined
  observeAll?: boolean
}

type Seen = (trackType: string) => void

export interface Report {
  (type: 'post' | 'session'): void
  /** Returns the function that ends the watch. */
  (type: 'expose', options: ExposeOptions, seen: Seen): (() => void) | undefined
  (type: 'sharePage' | 'other' | 'browse' | 'share', data: TrackRecord): TrackRecord | undefined
}

const BATCH = 30
/** The records kept for a tenant that collects none: its configuration may still change or arrive. */
const KEPT = 100

export function createReport(services: Services): Report {
  let queue: QueuedRecord[] = []
  let session = platform.phoneStorage.get<string>('report_session')
  const userContent: Record<string, unknown> = describeDevice(services)

  function startSession() {
    session = getUdid()
    platform.phoneStorage.set('report_session', session)
  }

  function record(data: TrackRecord): TrackRecord {
    const queued = stamp(data)
    queue.push(queued)
    // The 31st record starts a flush, which nobody waits for, so further records may join while it
    // loads the profile.
    if (queue.length > BATCH) flush()
    return queued
  }

  async function flush() {
    const { store, token } = services
    if (!queue.length) return
    // A falsy result means that the tenant collects nothing, and the records are held back. An
    // empty list is different: none of these was wanted, and they are dropped.
    if (!selectWanted(queue, store.homeConfig)) {
      queue = queue.slice(-KEPT)
      return
    }
    // Without a login there is no profile to load, and asking for one could open the login page.
    if (token.token) await store.getProfile().catch(() => {})
    Object.assign(userContent, describePlace(services), { session_id: session })
    // Object.assign writes into the remembered object itself; that is how a later batch finds
    // these fields again.
    const user = Object.assign(lastUser(services), describeUser(services))
    // Chosen afresh, since the queue may have grown or been sent by another flush during the wait.
    // No await may stand between here and emptying it, or records added meanwhile would be lost.
    const records = selectWanted(queue, store.homeConfig)
    if (!records) return
    queue = []
    // Copied, so that one user's fields never settle in the shared userContent.
    if (records.length) send({ userContent: { ...userContent, ...user }, records })
  }

  function send(batch: { userContent: object; records: QueuedRecord[] }) {
    void services.$ajax('/api/v1.0/tracking/endpoint', batch, {
      type: 'post',
      isJson: true,
      noToken: !services.token.token,
      canNoToken: true,
      noAlert: true,
      base_url: logHost(services),
    })
  }

  function report(type: string, data?: unknown, seen?: unknown) {
    enrich(queue, services.store)
    if (type === 'post') return void flush()
    if (type === 'session') return startSession()
    if (type === 'expose') return watch(data as ExposeOptions, seen as Seen)
    const track = data as TrackRecord
    // Only "sharePage" depends on the page that is open; when it gets no place, nothing is queued
    // and the caller gets undefined.
    const placed = type === 'sharePage' ? placeRecord(track, platform.pages.current()?.route) : track
    return placed && record(placed)
  }
  return report as Report
}

function watch({ cssSelector, self, observeAll }: ExposeOptions, seen: Seen) {
  if (!cssSelector || !self) return undefined
  // Looked up once: elements added later aren't watched.
  const found = [...self.querySelectorAll<HTMLElement>(cssSelector)]
  return platform.viewport.observe(observeAll ? found : found.slice(0, 1), 0.5, (element) =>
    seen((element as HTMLElement).dataset.trackType ?? ''),
  )
}

function logHost({ CONFIG: { isOnline, settings } }: Services): string {
  // A chosen test line of 0 fills the place with 1.
  return isOnline ? settings.logHost : settings.testLogHost.replace('{line}', String(chosenTestLine() + 1))
}

function describeDevice({ CONFIG }: Services) {
  let id = platform.phoneStorage.get<string>('report_unid')
  if (!id) {
    id = getUdid()
    platform.phoneStorage.set('report_unid', id)
  }
  // Renamed because a local "platform" would hide the import that this function has used above.
  const { platform: plat, windowWidth, windowHeight } = platform.device.system()
  return {
    uniq_id: id,
    plat,
    channel: CONFIG.platform,
    header_platform: CONFIG.header_platform,
    wh: `${windowWidth}*${windowHeight}`,
  }
}

/** Without a shop its fields are missing, so that those of the last batch stay. */
function describePlace({ CONFIG, store: { shop } }: Services) {
  return {
    cver: CONFIG.version,
    ...(shop && { shop_id: shop.shop_id, shop_name: shop.name }),
    ...(shop?.company && {
      company_id: shop.company.company_id,
      company_name: shop.company.company_name,
      company_code: shop.company.company_code,
    }),
  }
}

/** A profile that can't be had leaves the fields of the last batch, too. */
const lastUser = rememberForUser((): Record<string, unknown> => ({}))

function describeUser({ store, warehouse }: Services) {
  const info = store.userInfo?.info
  // Its fields are spread last, so for a dealer with an agent the agent's level_name wins over the
  // profile's.
  const agent = store.companyType === 'dealer' ? warehouse.agent : null
  return {
    ...(info && {
      phone: info.phone,
      user_name: info.nickname,
      user_id: info.user_id,
      vip_level: info.vip_level,
      level_name: info.level_name,
      open_id: info.open,
      union_id: info.union,
    }),
    ...(agent && { agent_level: agent.level, level_name: agent.level_name }),
  }
}
