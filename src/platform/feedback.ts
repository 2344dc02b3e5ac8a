import './feedback.css'
import { showActions, showModal } from './sheets/dialogs'
import { put, say, toast } from './toast'

export interface ModalOptions {
  title?: string
  content?: string
  confirmText?: string
  /** Empty: no cancel button. */
  cancelText?: string
}

export interface Feedback {
  toast(text: string, options?: { icon?: 'none' | 'success' | 'error'; duration?: number }): void
  /** Has a screen reader tell what everybody else sees on the page, such as a new number. */
  say(text: string): void
  /** Resolves with whether the user confirmed, and with nothing when they went back without an answer. */
  modal(options: ModalOptions): Promise<boolean | undefined>
  /** Resolves with the position of the chosen row, or -1 when the user leaves. */
  actionSheet(rows: string[]): Promise<number>
  /** The phone's own loading layer; pages use the app's. */
  showLoading(title: string): void
  hideLoading(): void
}

let loading: HTMLElement | undefined

export const feedback: Feedback = {
  toast,
  say,
  modal: showModal,
  actionSheet: showActions,
  showLoading(title) {
    loading?.remove()
    loading = put('phone-loading', title)
  },
  hideLoading() {
    loading?.remove()
    loading = undefined
  },
}
