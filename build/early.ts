import type { Plugin } from 'vite'

/** Has the document load `early.ts` beside the app, as a file of its own that needn't wait for any other. */
export function early(): Plugin {
  return {
    name: 'early',
    apply: (config, { command }) => command === 'build' && !config.build?.lib,
    buildStart() {
      this.emitFile({ type: 'chunk', id: '/src/start/early.ts', name: 'early' })
    },
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {} }) {
        const file = Object.values(bundle).find(({ name }) => name === 'early')?.fileName
        const attrs = {
          type: 'module',
          async: true,
          crossorigin: true,
          fetchpriority: 'high',
          src: `./${file}`,
        }
        return file ? [{ tag: 'script', attrs, injectTo: 'head' }] : []
      },
    },
  }
}
