import { latePart } from './code'

/** What the phone itself draws inside a page. Another implementation takes the same properties. */
export const views = {
  LivePusher: latePart(() => import('./media/livePusher.vue')),
  MapView: latePart(() => import('./mapView.vue')),
  VideoPlayer: latePart(() => import('./media/videoPlayer.vue')),
  WebView: latePart(() => import('./webView.vue')),
}

export type Views = typeof views
