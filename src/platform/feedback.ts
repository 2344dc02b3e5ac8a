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
