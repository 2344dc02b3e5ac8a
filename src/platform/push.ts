export interface PushMessage {
  type?: string
  title: string
  content: string
  payload: unknown
}

export interface Push {
  clientId(): Promise<string>
  onReceive(handler: (message: PushMessage) => void): void
  /** The user tapped a notification. */
  onClick(handler: (message: PushMessage) => void): void
  notify(message: { title: string; content: string; payload: unknown }): void
}
