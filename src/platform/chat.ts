import { shallowReactive } from 'vue'
import type { Pages } from './pages'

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

export interface ChatMessage {
  from: 'visitor' | 'staff'
  text?: string
  goods?: ChatGoodsCard
}

/** What the chat screen shows. It lasts as long as the app runs. */
export const chatState = shallowReactive({
  title: '客服',
  visitor: undefined as ChatVisitor | undefined,
  messages: [] as ChatMessage[],
  toAddress: (url: string): string | undefined => url,
})

export const say = (message: ChatMessage) => {
  chatState.messages = [...chatState.messages, message]
}

const ROUTE = 'plugin/chat'

export function createChat(pages: Pages): Chat {
  pages.register({ route: ROUTE, window: { title: '客服' }, load: () => import('./sheets/ChatPage.vue') })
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
