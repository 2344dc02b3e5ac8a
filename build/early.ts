import type { Plugin, Rolldown } from 'vite'

const nameIn = (bundle: Rolldown.OutputBundle) =>
  Object.values(bundle).find(({ name }) => name === 'early')?.fileName

/** Has the document load `early.ts` beside the app, as a file of its own that waits for little else. */
export function early(): Plugin {
  return {
    name: 'early',
    apply: (config, { command }) => command === 'build' && !config.build?.lib,
    buildStart() {
      this.emitFile({ type: 'chunk', id: '/src/start/early.ts', name: 'early' })
    },
    /** A single import can bring a whole library into the file for which the first request waits. */
    generateBundle(_, bundle) {
      const needed = new Set([nameIn(bundle) ?? ''])
      for (const name of needed) {
        const chunk = bundle[name]
        if (chunk?.type !== 'chunk') continue
        const packages = chunk.moduleIds.filter((id) => id.includes('/node_modules/'))
        if (packages.length) this.error(`start/early.ts has to wait for ${name}, which holds ${packages[0]}`)
        for (const imported of chunk.imports) needed.add(imported)
      }
    },
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {} }) {
        const file = nameIn(bundle)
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
