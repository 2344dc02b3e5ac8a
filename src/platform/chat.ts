import type { Pages } from './pages'
import { chatState, say } from './sheets/chatState'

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
  setup(options: { appId: string; appKey: string; title: string }): void
  setVisitor(visitor: ChatVisitor): void
  setGoods(card: ChatGoodsCard): void
  /** Turns the address of a tapped link into the one that is opened. */
  onLink(handler: (url: string) => string | undefined): void
  /** Puts the chat screen in the place of the current page. */
  open(): void
}

const ROUTE = 'plugin/chat'

export function createChat(pages: Pages): Chat {
  pages.register({ route: ROUTE, window: { title: '客服' }, load: () => import('./sheets/chatPage.vue') })
  return {
    setup({ title }) {
      chatState.title = title
    },
    setVisitor(visitor) {
      if (chatState.visitor?.userId !== visitor.userId) chatState.messages = []
      chatState.visitor = visitor
    },
    setGoods: (goods) => say({ from: 'visitor', goods }),
    onLink(handler) {
      chatState.toAddress = handler
    },
    open: () => pages.redirectTo(`/${ROUTE}`),
  }
}
