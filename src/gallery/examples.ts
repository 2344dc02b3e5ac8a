import type { Component } from 'vue'
import type { PageRoute } from '@/platform/pages'

const files = import.meta.glob<{ default: Component }>('./examples/*.vue')

/** One page a file: "#/gallery/vModal" shows examples/vModal.vue. */
export const examples: PageRoute[] = Object.entries(files).map(([path, load]) => {
  const title = path.slice('./examples/'.length, -'.vue'.length)
  return { route: `gallery/${title}`, window: { title, pullDownRefresh: true }, load }
})
