import '@/start/fills'
import '@/styles'
import { createApp } from 'vue'
import { createServices } from '@/common/createServices'
import { provideServices } from '@/common/services'
import { platform } from '@/platform'
import App from '@/start/App.vue'
import { routes } from '@/start/routes'
import { examples } from './examples'

/** The shared components, each on a page of its own, beside the app's pages that they lead to. */
const list = { route: 'gallery', window: { title: 'Components' }, load: () => import('./gallery.vue') }
platform.pages.start({ routes: [list, ...examples, ...routes], entry: '/gallery', home: '/gallery' })

await platform.credentials.open()
const app = createApp(App)
provideServices(app, createServices())
app.mount('#app')
