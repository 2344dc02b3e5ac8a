import { defineAsyncComponent } from 'vue'

/** What the phone itself draws inside a page. Another implementation takes the same properties. */
export const views = {
  LivePusher: defineAsyncComponent(() => import('./media/livePusher.vue')),
  MapView: defineAsyncComponent(() => import('./mapView.vue')),
  VideoPlayer: defineAsyncComponent(() => import('./media/videoPlayer.vue')),
  WebView: defineAsyncComponent(() => import('./webView.vue')),
}

export type Views = typeof views
