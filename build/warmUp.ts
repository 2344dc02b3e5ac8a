import type { Plugin } from 'vite'

/** The first page with all that it imports, and what that fetches on a home page. */
const FIRST = ['start/main.ts', 'pages/home/page.vue', 'areas/goods/goodsList.vue']

/** Has the development server compile the first page's files while its user opens the browser. */
export function warmUp(): Plugin {
  return {
    name: 'warm-up',
    apply: 'serve',
    configureServer({ httpServer, environments }) {
      httpServer?.once('listening', () => {
        for (const file of FIRST) environments.client.warmupRequest(`/src/${file}`)
      })
    },
  }
}
