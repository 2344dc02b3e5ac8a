import './fills'
import '@/styles'
import { createApp } from 'vue'
import { createServices } from '@/common/createServices'
import { provideServices } from '@/common/services'
import { platform } from '@/platform'
import { isAskedAhead } from '@/platform/http'
import App from './App.vue'
import { fetchAhead } from './ahead'
import { startLifecycle } from './lifecycle'
import { routes } from './routes'
import { appWindow } from './windows'

const GUIDE = 'pages/guide/index'

const { credentials, pages, windowSecrets } = platform
pages.start({ routes, entry: `/${GUIDE}`, home: '/pages/index', window: appWindow })
const firstPage = pages.current()
const firstLoad = firstPage?.load().catch(() => {})

// From here on, `unsupported.js` only looks for errors.
document.body.dataset.started = ''

async function start() {
  await Promise.all([credentials.open(), windowSecrets.open()])
  const services = createServices()
  // A reload can find it below an agreement that its question names.
  if (!pages.entries.some(({ route }) => route === GUIDE)) {
    services.hasConsent.resolve()
    services.isGuideReady.resolve()
  }
  startLifecycle(services)
  // These ask for it first of all. But a scanned code may lead to another company.
  const asksConfig = [GUIDE, 'pages/index', 'pages/goods/detail'].includes(firstPage?.route ?? '')
  // With a shop in its link, the home page asks anew in any case. What `early.ts` has asked for is left to it.
  const takesAhead = !!firstPage?.query.shop_id && isAskedAhead()
  if (asksConfig && !firstPage?.query.scene && !takesAhead) services.store.getHomeConfig().catch(() => {})

  // The document's own splash screen stays until the first page can take its place.
  await firstLoad
  // The first requests leave before the work of drawing begins.
  await new Promise((resolve) => setTimeout(resolve))
  const app = createApp(App)
  provideServices(app, services)
  app.mount('#app')
  fetchAhead(routes)
}

start().catch((error) => {
  // For `unsupported.js`, should it come only now.
  delete document.body.dataset.started
  // Safari tells nobody that a module has failed after an `await`, but it does tell of a timer.
  setTimeout(() => {
    throw error
  })
})
