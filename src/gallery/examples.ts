import type { Component } from 'vue'
import type { PageRoute } from '@/platform/pages'

const files = import.meta.glob<{ default: Component }>('./examples/**/*.vue')

/** An example's folder is that of its component: "components/form", "areas/coupon". */
interface Example extends PageRoute {
  folder: string
}

/** One page a file: "#/gallery/vModal" shows examples/components/dialog/vModal.vue. */
export const examples = Object.entries(files).map(([path, load]): Example => {
  const folders = path.slice('./examples/'.length, -'.vue'.length).split('/')
  const title = folders.pop() ?? ''
  return {
    folder: folders.join('/'),
    route: `gallery/${title}`,
    window: { title, pullDownRefresh: true },
    load,
  }
})

const isOfKit = (folder: string) => Number(folder.startsWith('components/'))

/** The kit's families, then the areas. */
export const groups = [...new Set(examples.map(({ folder }) => folder))]
  .sort((one, other) => isOfKit(other) - isOfKit(one))
  .map((folder) => ({ folder, examples: examples.filter((example) => example.folder === folder) }))
