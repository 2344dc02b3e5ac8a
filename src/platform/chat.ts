import { h } from 'vue'
import type { Pages } from './pages'
import { windowStorage } from './storage'

export interface ChatVisitor {
  userId: string
  data: { key: string; value: string; index?: number; label?: string; href?: string }[]
}

export interface ChatGoodsCard {
  title: string
  desc: string
  picture: string
  url: string
  note: string
  isShow: 1
  sendByUser: 1
}

/** The customer-service chat. */
export interface Chat {
  /** The phone is the seller's, for when nobody can be reached by the chat. */
  setup(options: { appId: string; appKey: string; title: string; phone?: string }): void
  setVisitor(visitor: ChatVisitor): void
  setGoods(card: ChatGoodsCard): void
  /** Turns the address of a tapped link into the one that is opened. */
  onLink(handler: (url: string) => string | undefined): void
  /** Puts the chat screen in the place of the current page. */
  open(): void
}

const ROUTE = 'plugin/chat'
const PHONE = 'chatPhone'

/** In a browser, a page that names the seller's phone. */
export function createChat(pages: Pages): Chat {
  pages.register({
    route: ROUTE,
    window: { title: '客服' },
    async load() {
      const { default: ChatPage } = await import('./sheets/chatPage.vue')
      return { default: () => h(ChatPage, { phone: windowStorage.get<string>(PHONE) }) }
    },
  })
  return {
    setup({ phone }) {
      windowStorage.set(PHONE, phone)
    },
    setVisitor() {},
    setGoods() {},
    onLink() {},
    open: () => pages.redirectTo(`/${ROUTE}`),
  }
}
