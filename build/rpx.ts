import type { Plugin } from 'postcss'

const SIZE = /(^|[\s,(*/+-])(-?\d*\.?\d+)rpx\b/g

/**
 * Turns the design unit into a CSS length: 750rpx make the width of the phone column,
 * whatever the width of the window.
 */
export function rpx(): Plugin {
  return {
    postcssPlugin: 'rpx',
    Declaration(declaration) {
      if (!declaration.value.includes('rpx')) return
      declaration.value = declaration.value.replace(SIZE, '$1calc($2 * var(--rpx))')
    },
  }
}
