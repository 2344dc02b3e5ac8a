import type { Services } from './services'

export type Link = string | { url: string; replace?: boolean }

export interface VisitRecord {
  type: string
  times: number
  shop_id?: number | string
  goods_id?: number | string
  live_id?: number | string
  pre_id?: number | string
}

/** How pages move on, and the small services beside it. */
export interface Navigator {
  /** Opens whatever the link means. Resolves once it has asked for the navigation; never rejects. */
  goPage(link?: Link | null): Promise<void>
  /** A record, such as a tap event, counts as one page. */
  goBack(delta?: number | object): void
  /** Opens customer service with the JSON text of a session record, by default the user's. */
  goKefuForApp(text?: string): void
  sendRecord(visit: VisitRecord): void
  telphone(number: string): void
  sendFormId(value?: unknown): void
}

export function createNavigator(_services: Services): Navigator {
  return {} as Navigator
}
