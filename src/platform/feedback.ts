import './feedback.css'
import { screen } from './screen'

export interface ModalOptions {
  title?: string
  content?: string
  confirmText?: string
  /** Empty: no cancel button. */
  cancelText?: string
}

export interface Feedback {
  toast(text: string, options?: { icon?: 'none' | 'success' | 'error'; duration?: number }): void
  /** Resolves with whether the user confirmed. */
  modal(options: ModalOptions): Promise<boolean>
  /** Resolves with the position of the chosen row, or -1 when the user leaves. */
  actionSheet(rows: string[]): Promise<number>
  /** The phone's own loading layer; pages use the app's. */
  showLoading(title: string): void
  hideLoading(): void
}

const TOAST_TIME = 2000

function put(className: string, text: string, role: string): HTMLElement {
  const element = document.createElement('div')
  element.className = className
  element.setAttribute('role', role)
  element.textContent = text
  screen().append(element)
  return element
}

let toast: HTMLElement | undefined
let toastTimer: ReturnType<typeof setTimeout> | undefined
let loading: HTMLElement | undefined

export const feedback: Feedback = {
  toast(text, { icon = 'none', duration = TOAST_TIME } = {}) {
    toast?.remove()
    clearTimeout(toastTimer)
    const shown = put(`phone-toast ${icon}`, text, 'status')
    toast = shown
    toastTimer = setTimeout(() => shown.remove(), duration)
  },
  async modal(options) {
    const { showModal } = await import('./sheets/dialogs')
    return showModal(options)
  },
  async actionSheet(rows) {
    const { showActions } = await import('./sheets/dialogs')
    return showActions(rows)
  },
  showLoading(title) {
    loading?.remove()
    loading = put('phone-loading', title, 'status')
  },
  hideLoading() {
    loading?.remove()
    loading = undefined
  },
}
