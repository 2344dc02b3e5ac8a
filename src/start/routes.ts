import type { Component } from 'vue'
import type { PageRoute } from '@/platform/pages'
import { windows } from './windows'

/** The pages that are built. Parts of a screen lie in a folder named "component" and are no pages. */
const built = import.meta.glob<{ default: Component }>(['../pages*/**/*.vue', '!**/component/**'])

const notBuilt = () => import('./NotBuilt.vue')

export const routes: PageRoute[] = Object.entries(windows).map(([route, window]) => ({
  route,
  window,
  quitOnBack: route === 'pages/guide/index' || undefined,
  nativeView: route === 'pages_sub/live/index' || undefined,
  load: built[`../${route}.vue`] ?? notBuilt,
}))
