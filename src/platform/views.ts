import { defineAsyncComponent } from 'vue'

/** What the phone itself draws inside a page. Another implementation takes the same properties. */
export const views = {
  LivePusher: defineAsyncComponent(() => import('./media/LivePusher.vue')),
  MapView: defineAsyncComponent(() => import('./MapView.vue')),
  VideoPlayer: defineAsyncComponent(() => import('./media/VideoPlayer.vue')),
  WebView: defineAsyncComponent(() => import('./WebView.vue')),
}

export type Views = typeof views
