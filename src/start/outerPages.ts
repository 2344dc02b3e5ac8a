import type { Component } from 'vue'

/** The pages outside `pages`. Their list alone is a tenth of the start's scripts, so it comes with the first of them. */
export const outerPages = import.meta.glob<{ default: Component }>([
  '../pages_*/**/*.vue',
  '!**/component/**',
])
