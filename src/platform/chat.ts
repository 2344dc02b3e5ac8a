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
