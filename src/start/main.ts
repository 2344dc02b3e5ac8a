import '@/styles/tokens.css'
import '@/styles/base.css'
import '@/styles/look.css'
import { createApp, h } from 'vue'
import { platform } from '@/platform'
import PageStack from '@/platform/pages/PageStack.vue'
import { routes } from './routes'

platform.pages.start({ routes, entry: '/pages/guide/index', home: '/pages/index' })
createApp({ render: () => h(PageStack, { pages: platform.pages }) }).mount('#app')
