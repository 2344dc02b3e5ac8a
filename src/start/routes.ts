import type { Component } from 'vue'
import type { PageRoute } from '@/platform/pages'
import { windows } from './windows'

interface PageModule {
  default: Component
}

/**
 * The pages whose code is here. Those of every start come with the app itself, the others when they are opened; asked
 * for once more, the browser would hand them out only after another frame.
 */
const held = import.meta.glob<PageModule>(
  ['../pages/index.vue', '../pages/guide/index.vue', '../pages/home/page.vue'],
  { eager: true },
)

/** Parts of a screen lie in a folder named "component" and are no pages. */
const others = import.meta.glob<PageModule>([
  '../pages/**/*.vue',
  '!../pages/index.vue',
  '!../pages/guide/index.vue',
  '!../pages/home/page.vue',
  '!**/component/**',
])

async function load(route: string): Promise<PageModule> {
  const file = `../${route}.vue`
  if (held[file]) return held[file]
  const loaders = route.startsWith('pages/') ? others : (await import('./outerPages')).outerPages
  const page = await loaders[file]?.()
  if (!page) throw new Error(`The route ${route} has no page`)
  held[file] = page
  return page
}

export const routes: PageRoute[] = Object.entries(windows).map(([route, window]) => ({
  route,
  window,
  quitOnBack: route === 'pages/guide/index' || undefined,
  nativeView: route === 'pages_sub/live/index' || undefined,
  load: () => load(route),
}))
