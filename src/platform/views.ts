import { latePart } from './code'
import { hasStandIns } from './release'

/** What the phone itself draws inside a page. Another implementation takes the same properties. */
export const views = {
  LivePusher: latePart(() => import('./media/livePusher.vue')),
  /** Whether the pusher's picture reaches anybody. No browser can send to a live address. */
  sendsLive: hasStandIns,
  MapView: latePart(() => import('./mapView.vue')),
  VideoPlayer: latePart(() => import('./media/videoPlayer.vue')),
  WebView: latePart(() => import('./webView.vue')),
}

export type Views = typeof views
