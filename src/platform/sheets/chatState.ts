import { shallowReactive } from 'vue'
import type { ChatGoodsCard, ChatVisitor } from '../chat'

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
