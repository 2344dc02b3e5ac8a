/*
 * Gives the types of tracking calls and a reporter that takes each of them and does nothing. No
 * record is queued or sent, and the answer is undefined.
 */
import type { Services } from './services'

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
  /**
   * Other keys pass too, but their values are unknown until narrowed.
   */
  [key: string]: unknown
}

export interface ExposeOptions {
  cssSelector: string
  /** The element that holds the watched ones. */
  self: Element | null | undefined
  observeAll?: boolean
}

export interface Report {
  (type: 'post' | 'session'): void
  /** Returns the function that ends the watch. */
  (type: 'expose', options: ExposeOptions, seen: (trackType: string) => void): (() => void) | undefined
  (type: 'sharePage' | 'other' | 'browse' | 'share', data: TrackRecord): TrackRecord | undefined
}

export function createReport(_services: Services): Report {
  // Callers have to bear undefined from each form: "expose" hands back no function to end the
  // watch, and seen is never called.
  return (() => undefined) as Report
}
