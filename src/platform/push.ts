import { keptId } from './keptId'
import { showNotification } from './sheets/notification'
import { toast } from './toast'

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
  /** Whether the user lets the app show notifications. Nothing where the phone can't tell. */
  isAllowed(): Promise<boolean | undefined>
  /** Opens the app's notification settings. */
  openSettings(): Promise<void>
}

/**
 * No push service reaches a browser. Window events stand in for it, each with the message as its detail:
 * "phone:push" when one comes in, "phone:push-click" when the user taps one outside the app.
 */
const listen = (event: string, handler: (message: PushMessage) => void) =>
  window.addEventListener(event, (given) => handler((given as CustomEvent<PushMessage>).detail))

export const push: Push = {
  clientId: async () => keptId('push-client-id'),
  onReceive: (handler) => listen('phone:push', handler),
  onClick: (handler) => listen('phone:push-click', handler),
  async notify(message) {
    if (await showNotification(message)) {
      window.dispatchEvent(new CustomEvent('phone:push-click', { detail: message }))
    }
  },
  isAllowed: async () => undefined,
  openSettings: async () => toast('网页中没有消息推送，请在消息中心查看'),
}
