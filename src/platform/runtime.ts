import type { PageQuery } from './pages/address'

export interface ShowEvent {
  /** The route of the page on top, without a leading slash. */
  path: string
  query: PageQuery
  scene?: string
}

/** The app's own process on the phone. */
export interface Runtime {
  readonly version: string
  readonly channel: string
  /** Asks the installed package for its name and version. */
  properties(): Promise<{ name: string; version: string }>
  /** The link by which the app was opened, until it is cleared. */
  launchArguments(): string
  clearLaunchArguments(): void
  /** The app came to the front or left it. The first showing is told too. */
  onShow(handler: (event: ShowEvent) => void): void
  onHide(handler: () => void): void
  /** Installs a downloaded package and refuses one older than the installed app. */
  install(path: string): Promise<void>
  restart(): void
  quit(): void
}
